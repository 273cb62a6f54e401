/*
 * Moves an element between placement poses written in a blueprint. jumpTo puts a pose on it at
 * once, while animateTo gives the tween base two callbacks: one reads the pose the element has,
 * the other blends from it to the end pose. The table poseFields serves both the blueprint names
 * and the blending, so a value missing from it would be written with its default during a tween.
 */
#include "ui/repertoire/QorDoRectTransform.h"

namespace Game {

namespace {

const ComponentClass<QorDoRectTransform> rectTransformClass("QorDoRectTransform");

// The names of the values in blueprints: startPivot, endSizeDelta and so on.
constexpr struct {
    std::string_view start, end;
    Vec2 RectPose::*value;
} poseFields[] = {
    {"startAnchoredPosition", "endAnchoredPosition", &RectPose::anchoredPosition},
    {"startPivot", "endPivot", &RectPose::pivot},
    {"startAnchorMax", "endAnchorMax", &RectPose::anchorMax},
    {"startAnchorMin", "endAnchorMin", &RectPose::anchorMin},
    {"startOffsetMax", "endOffsetMax", &RectPose::offsetMax},
    {"startOffsetMin", "endOffsetMin", &RectPose::offsetMin},
    {"startSizeDelta", "endSizeDelta", &RectPose::sizeDelta},
};

template <class Parameters>
void describeWay(Fields<Parameters>& f) {
    f("startDelay", &Parameters::startDelay);
    f("duration", &Parameters::duration);
    f("easeMethod", &Parameters::easeMethod);
    f("easeCurve", &Parameters::easeCurve);
}

}

// The values stand in the order in which RectPose declares them; all are Vec2, so a swapped pair
// would still compile.
RectPose RectPose::of(const Element& element) {
    return {element.anchoredPosition(), element.pivot(),     element.anchorMax(), element.anchorMin(),
            element.offsetMax(),        element.offsetMin(), element.sizeDelta()};
}

void RectPose::applyTo(Element& element) const {
    element.setPivot(pivot);
    element.setAnchoredPosition(anchoredPosition);
    element.setAnchors(anchorMin, anchorMax);
    element.setOffsets(offsetMin, offsetMax);
    element.setSizeDelta(sizeDelta);
}

void QorDoRectTransform::OnParameters::describe(Fields<OnParameters>& f) {
    describeWay(f);
    f("useStartValues", &OnParameters::useStartValues);
    // OnParameters holds two RectPose parts, so the cast to a member of Start or End says which
    // copy the name fills.
    for (auto& [start, end, value] : poseFields)
        f(start, static_cast<Vec2 Start::*>(value)), f(end, static_cast<Vec2 End::*>(value));
}
void QorDoRectTransform::OffParameters::describe(Fields<OffParameters>& f) {
    describeWay(f);
    for (auto& [start, end, value] : poseFields) f(end, static_cast<Vec2 End::*>(value));
}
void QorDoRectTransform::describe(Fields<QorDoRectTransform>& f) {
    f.inherit<QorDoTween>();
    f.optional("ONTweenParameters", &QorDoRectTransform::onParameters);
    f.optional("OFFTweenParameters", &QorDoRectTransform::offParameters);
    f.optional("targetRectTransform", &QorDoRectTransform::targetRectTransform);
}

void QorDoRectTransform::findTarget() {
    if (!targetRectTransform) targetRectTransform = Element::of(node());
}

void QorDoRectTransform::jumpTo(State state) {
    // Off means the start pose of onParameters here, whereas animateTo runs to the end pose of
    // offParameters.
    const RectPose& pose = state == State::On ? static_cast<const RectPose&>(static_cast<End&>(onParameters))
                                              : static_cast<const RectPose&>(static_cast<Start&>(onParameters));
    pose.applyTo(*targetRectTransform);
}

void QorDoRectTransform::animateTo(State state) {
    const bool isOn = state == State::On;
    // Comes before animate, so that the first callback finds the start pose; without the flag the
    // element sets out from where it stands.
    if (isOn && onParameters.useStartValues) jumpTo(State::Off);
    // Both callbacks share this pose, which outlives the call. The end pose is copied, so later
    // changes to the parameters don't reach a running tween.
    auto from = std::make_shared<RectPose>();
    const RectPose to = isOn ? static_cast<End&>(onParameters) : static_cast<End&>(offParameters);
    const QorTweenWay& way = isOn ? static_cast<QorTweenWay&>(onParameters) : offParameters;
    animate(
        state, way, [this, from] { *from = RectPose::of(*targetRectTransform); },
        [this, from, to](float share) {
            RectPose now;
            // A width of 100 going to 200 is 125 at a share of 0.25.
            for (auto& each : poseFields) now.*each.value = mix((*from).*each.value, to.*each.value, share);
            now.applyTo(*targetRectTransform);
        });
}

}
