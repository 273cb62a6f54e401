/*
 * Gives the tweens their targets, their blueprint fields and the steps that differ from the
 * general animation. created() runs findTarget(), and target() then tells QorDoTween whether there
 * is anything to change. Tweens of a single value leave the animation to QorDoValue, though fade
 * and scale set a first value before it. The layout and panel tweens build their own: a begin
 * function stores the size after the delay, and the drawing function mixes from there.
 */
#include "ui/widgets/tweens/QorDoTweens.h"

#include "core/Log.h"

namespace Game {

const ComponentClass<QorDoFade> fadeClass("QorDoFade");
const ComponentClass<QorDoImageColor> imageColorClass("QorDoImageColor");
const ComponentClass<QorDoTypesetColor> typesetColorClass("QorDoTypesetColor");
const ComponentClass<QorDoLayoutElement> layoutClass("QorDoLayoutElement");
const ComponentClass<QorDoMoveTransform> moveClass("QorDoMoveTransform");
const ComponentClass<QorDoPivot> pivotClass("QorDoPivot");
const ComponentClass<QorDoRotate> rotateClass("QorDoRotate");
const ComponentClass<QorDoRotateWorldSpace> rotateWorldClass("QorDoRotateWorldSpace");
const ComponentClass<QorDoScale> scaleClass("QorDoScale");
const ComponentClass<QorDoVariableExpandCollapse> expandClass("QorDoVariableExpandCollapse");

// --- opacity and colour

void QorDoFade::describe(Fields<QorDoFade>& f) {
    describeParameters(f);
    f.optional("canvasGroup", &QorDoFade::canvasGroup);
    f.optional("targetGraphic", &QorDoFade::targetGraphic);
}
// A canvas group wins over a graphic: afterwards at most one of the two is set, and a graphic on
// the node is looked for when there is no group.
void QorDoFade::findTarget() {
    if (!canvasGroup && !targetGraphic) canvasGroup = node().get<CanvasGroup>();
    if (canvasGroup)
        targetGraphic = nullptr;
    else if (!targetGraphic)
        targetGraphic = node().get<Graphic>();
}
const Node* QorDoFade::target() const {
    return canvasGroup ? &canvasGroup->node() : targetGraphic ? &targetGraphic->node() : nullptr;
}
void QorDoFade::setValue(const float& alpha) {
    if (canvasGroup)
        canvasGroup->setAlpha(alpha);
    else if (auto* label = dynamic_cast<Label*>(targetGraphic.get()))
        label->setColor(label->color().withAlpha(alpha));
    else
        targetGraphic->setAlpha(alpha);
}
void QorDoFade::animateTo(State state) {
    // Set at once, so the piece has its start opacity during a delay too.
    if (state == State::On) setValue(onParameters.start);
    // QorDoValue would begin with jumpTo(State::Off), which here sets the end value of hiding.
    // With startAlpha 0.3 and a hiding end of 0 it would begin from 0, so the flag is off for this
    // call and restored afterwards.
    const bool begins = std::exchange(onParameters.useStartValues, false);
    QorDoValue::animateTo(state);
    onParameters.useStartValues = begins;
}

void QorDoImageColor::describe(Fields<QorDoImageColor>& f) {
    describeParameters(f);
    f.optional("targetImage", &QorDoImageColor::targetImage);
}
void QorDoImageColor::findTarget() {
    if (!targetImage) targetImage = node().get<Graphic>();
}

void QorDoTypesetColor::describe(Fields<QorDoTypesetColor>& f) {
    describeParameters(f);
    f.optional("targetTypeset", &QorDoTypesetColor::targetTypeset);
}
void QorDoTypesetColor::findTarget() {
    if (!targetTypeset) targetTypeset = node().get<Label>();
}

// --- size in a layout

void QorDoLayoutElement::OnParameters::describe(Fields<OnParameters>& f) {
    f("useStartValues", &OnParameters::useStartValues);
    f("startDelay", &OnParameters::startDelay);
    f("duration", &OnParameters::duration);
    f("initialMinHeight", &OnParameters::initialMinHeight);
    f("initialMinWidth", &OnParameters::initialMinWidth);
    f("toggledMinHeight", &OnParameters::toggledMinHeight);
    f("toggledMinWidth", &OnParameters::toggledMinWidth);
    f("easeMethod", &OnParameters::easeMethod);
    f("easeCurve", &OnParameters::easeCurve);
}
void QorDoLayoutElement::OffParameters::describe(Fields<OffParameters>& f) {
    f("startDelay", &OffParameters::startDelay);
    f("duration", &OffParameters::duration);
    f("easeMethod", &OffParameters::easeMethod);
    f("easeCurve", &OffParameters::easeCurve);
}
void QorDoLayoutElement::describe(Fields<QorDoLayoutElement>& f) {
    f.inherit<QorDoTween>();
    f.optional("onParameters", &QorDoLayoutElement::onParameters);
    f.optional("offParameters", &QorDoLayoutElement::offParameters);
    f.optional("layoutElement", &QorDoLayoutElement::layoutElement);
}
void QorDoLayoutElement::findTarget() {
    if (!layoutElement) layoutElement = node().get<LayoutElement>();
}
// Off means the initial size, also as the goal of hiding, since offParameters holds no sizes.
Vec2 QorDoLayoutElement::sizeOf(State state) const {
    return state == State::On ? Vec2(onParameters.toggledMinWidth, onParameters.toggledMinHeight)
                              : Vec2(onParameters.initialMinWidth, onParameters.initialMinHeight);
}
void QorDoLayoutElement::setSize(Vec2 size) {
    layoutElement->minWidth = size.x, layoutElement->minHeight = size.y;
    layoutElement->changed();
}
void QorDoLayoutElement::animateTo(State state) {
    // Takes effect before the delay, so the element waits at its initial size.
    if (state == State::On && onParameters.useStartValues) jumpTo(State::Off);
    // Shared, because one function fills it and the other reads it after animateTo() has returned.
    auto from = std::make_shared<Vec2>();
    const Vec2 to = sizeOf(state);
    const QorTweenWay& way = state == State::On ? static_cast<QorTweenWay&>(onParameters) : offParameters;
    // A negative least size counts as 0: from -1 to 100, a share of 0.5 gives 50 and not 49.5.
    animate(
        state, way,
        [this, from] { *from = glm::max(Vec2(layoutElement->minWidth, layoutElement->minHeight), Vec2(0)); },
        [this, from, to](float share) { setSize(mix(*from, to, share)); });
}

// --- place, angle and size

void QorDoMoveTransform::describe(Fields<QorDoMoveTransform>& f) {
    describeParameters(f);
    f.optional("targetTransform", &QorDoMoveTransform::targetTransform);
    f.optional("isLocal", &QorDoMoveTransform::isLocal);
}
void QorDoMoveTransform::setValue(const Vec3& position) {
    isLocal ? targetTransform->setLocalPosition(position) : targetTransform->setPosition(position);
}

// Its two groups have other names in a blueprint than those of the other value tweens.
void QorDoPivot::describe(Fields<QorDoPivot>& f) {
    describeParameters(f, "ONTweenParameters", "OFFTweenParameters");
    f.optional("targetRectTransform", &QorDoPivot::targetRectTransform);
}
void QorDoPivot::findTarget() {
    if (!targetRectTransform) targetRectTransform = Element::of(node());
}

void QorDoRotate::describe(Fields<QorDoRotate>& f) {
    describeParameters(f);
    f.optional("targetTransform", &QorDoRotate::targetTransform);
}

// Does not fall back on its own node as QorDoRotate does. With none named, target() stays null and
// takesPart() turns the calls away.
void QorDoRotateWorldSpace::findTarget() {
    if (!targetTransform) LOG_ERROR("No transform assigned for QorDoRotate");
}

void QorDoScale::describe(Fields<QorDoScale>& f) {
    describeParameters(f);
    f.optional("targetTransform", &QorDoScale::targetTransform);
}
void QorDoScale::animateTo(State state) {
    // Comes before the general animation reads its start: a piece hidden at scale 0.8 on its way
    // to 1 first goes to 1.
    if (state == State::Off) setValue(onParameters.end);
    QorDoValue::animateTo(state);
}

// --- a panel that opens

void QorDoVariableExpandCollapse::describe(Fields<QorDoVariableExpandCollapse>& f) {
    f.inherit<QorDoTween>();
    f.optional("collapsedHeight", &QorDoVariableExpandCollapse::collapsedHeight);
    f.optional("duration", &QorDoVariableExpandCollapse::duration);
    f.optional("rect", &QorDoVariableExpandCollapse::rect);
    f.optional("heightItems", &QorDoVariableExpandCollapse::heightItems);
}
void QorDoVariableExpandCollapse::findTarget() {
    if (!rect) rect = Element::of(node());
}
// With collapsedHeight 40 and items of 30 and 50, of which the second is inactive, the result is
// 70. Empty references are skipped, and gaps between items are not added.
float QorDoVariableExpandCollapse::ExpandedHeight() const {
    if (rect) rect->layOutNow();  // needed in the frame in which a screen opens, when its items have no sizes yet
    float height = collapsedHeight;
    for (auto& item : heightItems)
        if (item && item->node().isActive()) height += item->height();
    return height;
}
void QorDoVariableExpandCollapse::jumpTo(State state) {
    rect->setSizeAlong(Element::Y, state == State::On ? ExpandedHeight() : collapsedHeight);
}
void QorDoVariableExpandCollapse::animateTo(State state) {
    // Measured once, before the tween runs; items that change later do not alter this run.
    const float to = state == State::On ? ExpandedHeight() : collapsedHeight;
    auto from = std::make_shared<float>();
    // The panel goes on from its present height: closing at 55 on the way to 100 begins at 55.
    animate(
        state, {.duration = duration, .easeMethod = Ease::inOutQuint}, [this, from] { *from = rect->height(); },
        [this, from, to](float share) { rect->setSizeAlong(Element::Y, mix(*from, to, share)); });
}

}
