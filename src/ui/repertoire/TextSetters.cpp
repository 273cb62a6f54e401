/*
 * Carries changes of texts, toggles and pictures over to other elements, or reports them as
 * events. The components that poll keep the value they last handled and compare it in update() or
 * lateUpdate(), so that setters and events run only after a change. Their public methods do the
 * work at once and can also be called directly. The toggle components rely on a subscription or a
 * delayed check instead where the moment of the change matters. Colours for text states are
 * computed through hue, saturation and value by the two helpers at the top.
 */
#include "ui/repertoire/TextSetters.h"

#include "core/Log.h"
#include "engine/world/World.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"

namespace Game {

namespace {
const ComponentClass<TextValueRelay> textRelayClass("TextValueRelay");
const ComponentClass<MatchTypesetValue> matchTypesetClass("MatchTypesetValue");
const ComponentClass<TypesetValueChangedParameterSetter> typesetChangedClass("TypesetValueChangedParameterSetter");
const ComponentClass<TypesetValueSizeFitter> typesetFitterClass("TypesetValueSizeFitter");
const ComponentClass<NewTypesetColorSetter> typesetColorSetterClass("NewTypesetColorSetter");
const ComponentClass<ToggleGroupEventMessenger> toggleGroupMessengerClass("ToggleGroupEventMessenger");
const ComponentClass<ToggleRectSize> toggleRectSizeClass("ToggleRectSize");
const ComponentClass<ToggleStateParameterSetter> toggleStateSetterClass("ToggleStateParameterSetter");
const ComponentClass<SimpleImageColorSetter> simpleColorSetterClass("SimpleImageColorSetter");
const ComponentClass<ImageBinder> imageBinderClass("ImageBinder");
const ComponentClass<ImageFillToAnchor> fillToAnchorClass("ImageFillToAnchor");
const ComponentClass<ImageSwapper> imageSwapperClass("ImageSwapper");
const ComponentClass<PillImage> pillImageClass("PillImage");
const ComponentClass<RawImageUVAnimator> uvAnimatorClass("RawImageUVAnimator");
const ComponentClass<RawImageUVScroller> uvScrollerClass("RawImageUVScroller");

// Hue, saturation and value, each 0 to 1.
Vec3 hsvOf(const Color& color) {
    const float most = std::max({color.r, color.g, color.b}), range = most - std::min({color.r, color.g, color.b});
    // Greys have no hue, and the divisions below would divide by zero. Black ends here too.
    if (range <= 0) return {0, 0, most};
    // Hue is counted in sixths of the colour circle, starting from the strongest part. For (1,
    // 0.5, 0) it is 0.5, which returns as 0.083; for (1, 0, 0.5) it is -0.5, which the last line
    // wraps round to 0.917.
    const float hue = most == color.r   ? (color.g - color.b) / range
                      : most == color.g ? (color.b - color.r) / range + 2
                                        : (color.r - color.g) / range + 4;
    return {hue < 0 ? hue / 6 + 1 : hue / 6, range / most, most};
}
Color fromHsv(float hue, float saturation, float value) {
    // Each part follows the same curve, shifted along the colour circle. At hue 0 the red part
    // gets place 2, clamped to 1, and so the full value; green and blue get place 0 and so value *
    // (1 - saturation).
    auto part = [&](float shift) {
        const float place = std::abs(std::fmod(hue * 6 + shift, 6.0f) - 3) - 1;
        return value * (1 - saturation + saturation * std::clamp(place, 0.0f, 1.0f));
    };
    return {part(0), part(4), part(2), 1};
}
}

// --- texts

void TextValueRelay::describe(Fields<TextValueRelay>& f) {
    f.optional("sourceText", &TextValueRelay::sourceText);
    f.optional("targetTexts", &TextValueRelay::targetTexts);
    f("runConstantly", &TextValueRelay::runConstantly);
    f.event("onTextUpdate", &TextValueRelay::onTextUpdate);
    f.method("UpdateTextValues", &TextValueRelay::UpdateTextValues);
}
void TextValueRelay::UpdateTextValues() {
    if (!sourceText) {
        sourceText = node().get<Label>();
        if (!sourceText) LOG_ERROR("No SourceText found on TextValueRelay on " + name() + "!");
        return;
    }
    // Remembered before the event fires, so that update() does not take the same text for a new
    // one.
    previousSourceTextValue = sourceText->text();
    for (auto& target : targetTexts)
        if (target) target->setText(previousSourceTextValue);
    onTextUpdate();
}
void TextValueRelay::update() {
    if (runConstantly && sourceText && sourceText->text() != previousSourceTextValue) UpdateTextValues();
}

// The remembered text starts out empty, so the targets keep their own text until the source has
// one.
void MatchTypesetValue::update() {
    if (!source || source->text() == previousValue) return;
    previousValue = source->text();
    for (auto& target : targets)
        if (target) target->setText(previousValue);
}

void TypesetValueChangedParameterSetter::describe(Fields<TypesetValueChangedParameterSetter>& f) {
    f.optional("typesetText", &TypesetValueChangedParameterSetter::typesetText);
    f.event("eventMessages", &TypesetValueChangedParameterSetter::eventMessages);
    f("minIntervalMilliseconds", &TypesetValueChangedParameterSetter::minIntervalMilliseconds);
}
// The text that is there at the start does not count as a change.
void TypesetValueChangedParameterSetter::started() {
    if (typesetText) lastValue = typesetText->text();
}
void TypesetValueChangedParameterSetter::update() {
    const double now = world().time.real;
    if (!typesetText || now <= lastUpdateTime + double(minIntervalMilliseconds) / 1000) return;
    // The time is noted at each look, not only at each report. With an interval of 500 the text is
    // compared at most twice a second, and a change that is undone between two looks goes
    // unnoticed.
    lastUpdateTime = now;
    // std::exchange returns the old text and stores the new one. The strings are compared by
    // reference, so lastValue is read after it has been replaced.
    if (std::exchange(lastValue, typesetText->text()) != lastValue) eventMessages();
}

void TypesetValueSizeFitter::describe(Fields<TypesetValueSizeFitter>& f) {
    f.optional("text", &TypesetValueSizeFitter::text);
    f.optional("rectTransform", &TypesetValueSizeFitter::rectTransform);
    f("padding", &TypesetValueSizeFitter::padding);
    f("offset", &TypesetValueSizeFitter::offset);
    f("updateConstantly", &TypesetValueSizeFitter::updateConstantly);
    f.method("OnUpdate", &TypesetValueSizeFitter::OnUpdate);
}
void TypesetValueSizeFitter::OnUpdate() {
    if (!text) return;
    previousTextValue = text->text(), previousPadding = padding, previousOffset = offset;
    Element& element = rectTransform ? *rectTransform : Element::on(node());
    Vec2 size = text->textRect().size();
    if (!text->setting.wraps) size.x = text->preferredWidth();  // because its own element may still have to grow
    // Padding is added once to each dimension, not once per side: letters of 120 by 30 with a
    // padding of 16 and 8 give 136 by 38.
    element.setSizeDelta(size + padding);
    element.setAnchoredPosition(offset);
}
// Padding and offset are watched as well as the text, so a state that animates them also leads to
// a new fit.
void TypesetValueSizeFitter::lateUpdate() {
    if (updateConstantly && text &&
        (text->text() != previousTextValue || padding != previousPadding || offset != previousOffset))
        OnUpdate();
}

void NewTypesetColorSetter::started() {
    if (!typesetLabel) typesetLabel = node().get<Label>();
    if (!typesetLabel) return;
    const Color own = typesetLabel->color();
    const Vec3 hsv = hsvOf(own);
    // The order must match the States enum, whose value is the index in update(). A text of (0.2,
    // 0.4, 0.8) has saturation 0.75 and value 0.8, so disabled becomes a grey of 0.4, press has
    // saturation 0.15 and hover 0.6, both at value 1. All this is computed once, so a later change
    // of the label's colour does not alter the set.
    colors[0] = own;
    colors[1] = fromHsv(hsv.x, 0, hsv.z * 0.5f);
    colors[2] = fromHsv(hsv.x, hsv.y * 0.2f, 1);
    colors[3] = fromHsv(hsv.x, hsv.y * 0.8f, 1);
}
void NewTypesetColorSetter::update() {
    // Both states start as idle, so the label's colour is left alone until another state is
    // chosen.
    if (std::exchange(previousState, currentState) != currentState && typesetLabel)
        typesetLabel->setColor(colors[int(currentState)]);
}

// --- toggles

void ToggleGroupEventMessenger::describe(Fields<ToggleGroupEventMessenger>& f) {
    f.optional("toggleGroup", &ToggleGroupEventMessenger::toggleGroup);
    f.event("onAnyToggleSelected", &ToggleGroupEventMessenger::onAnyToggleSelected);
    f.event("onNoToggleSelected", &ToggleGroupEventMessenger::onNoToggleSelected);
    f.method("CheckForSelectedToggles", &ToggleGroupEventMessenger::CheckForSelectedToggles);
    f.method("CheckToggles", &ToggleGroupEventMessenger::CheckToggles);
    f.method("CancelDelay", &ToggleGroupEventMessenger::CancelDelay);
}
void ToggleGroupEventMessenger::CheckForSelectedToggles() {
    // Drops a check that is still waiting, so that several calls in one frame lead to a single
    // event.
    CancelDelay();
    if (toggleGroup)
        DelayedActionDispatcher::start(
            this, [this] { CheckToggles(); }, 1);
}
void ToggleGroupEventMessenger::CheckToggles() {
    // A negative selection means that no toggle is on. Exactly one of the two events fires per
    // check.
    if (toggleGroup) (toggleGroup->selected() >= 0 ? onAnyToggleSelected : onNoToggleSelected)();
}
void ToggleGroupEventMessenger::CancelDelay() { DelayedActionDispatcher::cancel(this); }

void ToggleRectSize::describe(Fields<ToggleRectSize>& f) {
    f.optional("rectTransform", &ToggleRectSize::rectTransform);
    f("toggledSize", &ToggleRectSize::toggledSize);
    f("toggle", &ToggleRectSize::toggle);
    f.method("Toggle", &ToggleRectSize::Toggle);
}
// When the toggle starts off, the element is not touched and its original size is not measured
// yet.
void ToggleRectSize::started() {
    if (toggle) Toggle(true);
}
void ToggleRectSize::Toggle(bool newState) {
    // Setting both keeps update() from repeating a change that was made by a direct call.
    toggle = lastToggle = newState;
    Element& element = rectTransform ? *rectTransform : Element::on(node());
    // Measured on the first call only and before the size is set; later on, the toggled size could
    // be taken for the original.
    if (!originalSize) originalSize = element.extent();
    const Vec2 size = newState ? toggledSize : *originalSize;
    element.setSizeAlong(Element::X, size.x);
    element.setSizeAlong(Element::Y, size.y);
}
// Catches a change that was written straight to the field instead of going through Toggle().
void ToggleRectSize::update() {
    if (toggle != lastToggle) Toggle(toggle);
}

void ToggleStateParameterSetter::describe(Fields<ToggleStateParameterSetter>& f) {
    f.optional("toggle", &ToggleStateParameterSetter::toggle);
    f.event("toggleOnMessages", &ToggleStateParameterSetter::toggleOnMessages);
    f.event("toggleOffMessages", &ToggleStateParameterSetter::toggleOffMessages);
    f.method("OnToggleStateChanged", &ToggleStateParameterSetter::OnToggleStateChanged);
}
void ToggleStateParameterSetter::started() {
    if (!toggle) return;
    // The toggle leaves its old group before it joins the one above, so that it does not belong to
    // both. This comes before the subscription, so joining itself fires no events here.
    if (auto* group = node().findAbove<ToggleGroup>(); group && toggle->group != group) {
        if (toggle->group) toggle->group->remove(*toggle);
        group->add(*toggle);
    }
    toggle->valueShown.subscribe(this, [this](bool isOn) {
        // A value that was already reported is not reported again.
        if (isOn != lastIsOnState) OnToggleStateChanged(isOn);
    });
    // Called directly because the comparison above would swallow the first report of a toggle that
    // is off, as lastIsOnState starts as false.
    OnToggleStateChanged(toggle->isOn());
}
void ToggleStateParameterSetter::OnToggleStateChanged(bool newState) {
    lastIsOnState = newState;
    (newState ? toggleOnMessages : toggleOffMessages)();
}

void SimpleImageColorSetter::describe(Fields<SimpleImageColorSetter>& f) {
    f.optional("image", &SimpleImageColorSetter::image);
    f("activeColor", &SimpleImageColorSetter::activeColor);
    f("color1", &SimpleImageColorSetter::color1);
    f("color2", &SimpleImageColorSetter::color2);
    f("color3", &SimpleImageColorSetter::color3);
    f("color4", &SimpleImageColorSetter::color4);
    f("color5", &SimpleImageColorSetter::color5);
    f.method("changeToColor", &SimpleImageColorSetter::changeToColor);
}
void SimpleImageColorSetter::changeToColor(int colorNumber) {
    // Kept even when no image is there yet, because enabled() applies this number again.
    activeColor = colorNumber;
    if (!image) return LOG_ERROR("There is no target Image referenced on SimpleImageColorSetter on " + name() + "!");
    const Color* colors[] = {&color1, &color2, &color3, &color4, &color5};
    // Has to come before the array is read. Numbers count from 1, so 3 picks colors[2], which is
    // color3.
    if (colorNumber < 1 || colorNumber > 5)
        return LOG_ERROR("You must set a color value between 1 - 5 on SimpleImageColorSetter on " + name() + "!");
    image->setColor(*colors[colorNumber - 1]);
}

// --- pictures

void ImageBinder::started() {
    if (!sourceImage) sourceImage = node().get<Picture>();
}
// Only a new picture in the source is passed on. A target that gets another picture by other means
// keeps it until the source changes.
void ImageBinder::update() {
    if (!sourceImage || sourceImage->sprite() == lastImage) return;
    lastImage = sourceImage->sprite();
    for (auto& target : targetImages)
        if (target) target->setSprite(lastImage);
}

void ImageFillToAnchor::update() {
    // The last fill starts at -1, so the call from created() sets the anchor for any fill from 0
    // up. Differences are measured from the last fill applied, so very small steps add up until
    // they count.
    if (!filledImage || !rectTransform || std::abs(lastFill - filledImage->fillAmount()) <= 1e-6f) return;
    lastFill = filledImage->fillAmount();
    // Only the right anchor moves: a fill of 0.25 puts it at a quarter of the parent's width.
    rectTransform->setAnchors(rectTransform->anchorMin(), {lastFill, rectTransform->anchorMax().y});
}

void PillImage::describe(Fields<PillImage>& f) {
    f.inherit<Picture>();
    f("isShadow", &PillImage::isShadow);
    f.optional("heightRect", &PillImage::heightRect);
}
void PillImage::reachBeyond() {
    reachedFor = (heightRect ? *heightRect : element()).height();
    // For a pill 40 high the reach is 60, giving offsets of -60 and 60 in both directions.
    const Vec2 reach(1.5f * reachedFor);
    if (isShadow) element().setOffsets(-reach, reach);
}
void PillImage::lateUpdate() {  // its own height would make it grow without end
    // Changes of less than half a unit since the last fit are ignored.
    if (isShadow && heightRect && std::abs(heightRect->height() - reachedFor) >= 0.5f) reachBeyond();
}

void ImageSwapper::describe(Fields<ImageSwapper>& f) {
    f("swap", &ImageSwapper::swap);
    f("sprite2", &ImageSwapper::sprite2);
    f.method("SwapImage", &ImageSwapper::SwapImage);
}
void ImageSwapper::update() {
    // checkSwap starts as false, so a blueprint that sets swap to true gets its second picture in
    // the first update.
    if (std::exchange(checkSwap, swap) != swap) SwapImage(swap);
}
void ImageSwapper::SwapImage(bool swapIt) {
    auto* image = node().get<Picture>();
    if (!image) return;
    // The first picture must be remembered before it is replaced below, or there would be nothing
    // to go back to.
    if (!sprite1) sprite1 = image->sprite();
    if (swapIt)
        image->setSpriteName(sprite2);
    else
        image->setSprite(sprite1);
}

void RawImageUVAnimator::lateUpdate() {
    // The offset goes on growing while the picture is hidden, so the movement has not stood still
    // when it appears again.
    uvOffset += uvAnimationRate * world().time.delta;
    // The window moves but keeps its size: at an offset of (0.25, 0), a window of 1 by 1 spans
    // 0.25 to 1.25 across.
    if (auto* image = node().get<Picture>(); image && image->isActive())
        image->setWindow({uvOffset, uvOffset + image->window().size()});
}

void RawImageUVScroller::describe(Fields<RawImageUVScroller>& f) {
    f.optional("rawImage", &RawImageUVScroller::rawImage);
    f("xScrollAmount", &RawImageUVScroller::xScrollAmount);
    f("yScrollAmount", &RawImageUVScroller::yScrollAmount);
    f("tileWidth", &RawImageUVScroller::tileWidth);
    f("tileHeight", &RawImageUVScroller::tileHeight);
}
void RawImageUVScroller::update() {
    const Vec2 corner(xScrollAmount, yScrollAmount), size(tileWidth, tileHeight);
    const Vec4 wanted(corner, size);
    // Scroll amounts of 0.5 and 0 with a tile of 0.25 by 1 show the part from (0.5, 0) to (0.75,
    // 1). The window is written only when one of the four numbers changes.
    if (std::exchange(last, wanted) != wanted && rawImage) rawImage->setWindow({corner, corner + size});
}

}
