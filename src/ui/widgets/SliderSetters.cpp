/*
 * Carries the state of scroll views and sliders into pictures, rotations, animator parameters,
 * events and text. The components in the scroll part poll: they work out their result again on
 * each update. Those in the slider part subscribe to onValueChanged instead and, apart from
 * SliderValueChangedEvent, also write once at start, because a subscription alone tells nothing
 * about the value the slider already has. Where a component needs a slider or scroll view and has
 * none, it stays idle. They share no state, only the two helpers that read a position and move a
 * picture's window.
 */
#include "ui/widgets/SliderSetters.h"

namespace Game {

namespace {
const ComponentClass<ScrollPositionToRawImageUV> scrollToUvClass("ScrollPositionToRawImageUV");
const ComponentClass<ScrollPositionToTransformRotation> scrollToRotationClass("ScrollPositionToTransformRotation");
const ComponentClass<ScrollRawImageUVNormalized> scrollUvNormalizedClass("ScrollRawImageUVNormalized");
const ComponentClass<SliderThresholdImageSetter> thresholdImageClass("SliderThresholdImageSetter");
const ComponentClass<SliderThresholdParameterSetter> thresholdParameterClass("SliderThresholdParameterSetter");
const ComponentClass<SliderValueChangedEvent> sliderChangedClass("SliderValueChangedEvent");
const ComponentClass<SliderValueToAnimatorFloat> sliderToAnimatorClass("SliderValueToAnimatorFloat");
const ComponentClass<SliderValueToTypeset> sliderToTypesetClass("SliderValueToTypeset");

// The direction picks a component of the position: horizontal reads x, and any other value reads
// y.
float positionOf(const ScrollView& view, ScrollDirection direction) {
    return view.normalizedPosition()[direction == ScrollDirection::horizontal ? 0 : 1];
}
// Both corners move by the same amount, so the visible part keeps its size: a window from (0, 0)
// to (1, 0.5) that is moved to (0.25, 0) ends at (1.25, 0.5).
void moveWindow(Picture& picture, Vec2 to) { picture.setWindow({to, to + picture.window().size()}); }
}

// --- scroll views

void ScrollPositionToRawImageUV::describe(Fields<ScrollPositionToRawImageUV>& f) {
    f.optional("scrollRect", &ScrollPositionToRawImageUV::scrollRect);
    f("scrollDirection", &ScrollPositionToRawImageUV::scrollDirection);
    f.optional("rawImage", &ScrollPositionToRawImageUV::rawImage);
    f("uvAxis", &ScrollPositionToRawImageUV::uvAxis);
    f("multiplier", &ScrollPositionToRawImageUV::multiplier);
}
void ScrollPositionToRawImageUV::lateUpdate() {
    if (!scrollRect || !rawImage) return;
    // Starts from the present corner, so that the axis not named by uvAxis keeps its place. uvAxis
    // serves as an index and has to be 0 or 1. A position of 0.5 with a multiplier of 3 puts the
    // corner at 1.5 on that axis.
    Vec2 corner = rawImage->window().min;
    corner[uvAxis] = positionOf(*scrollRect, scrollDirection) * multiplier;
    moveWindow(*rawImage, corner);
}

void ScrollPositionToTransformRotation::describe(Fields<ScrollPositionToTransformRotation>& f) {
    f.optional("scrollRect", &ScrollPositionToTransformRotation::scrollRect);
    f("scrollDirection", &ScrollPositionToTransformRotation::scrollDirection);
    f.optional("rotateTransform", &ScrollPositionToTransformRotation::rotateTransform);
    f("rotateAxis", &ScrollPositionToTransformRotation::rotateAxis);
    f("maxRotation", &ScrollPositionToTransformRotation::maxRotation);
}
void ScrollPositionToTransformRotation::lateUpdate() {
    if (!scrollRect || !rotateTransform) return;
    const float angle = positionOf(*scrollRect, scrollDirection) * maxRotation;
    // The rotation is written only when the angle has moved by more than EPSILON. The first call
    // finds no earlier angle and so gets past this check. While the scroll view rests, a rotation
    // set by other code stays.
    if (lastCalculatedRotation && std::abs(*lastCalculatedRotation - angle) <= AnimatorParameterBase::EPSILON) return;
    lastCalculatedRotation = angle;
    Vec3 angles = eulerAngles(rotateTransform->rotation());
    // Replaces one angle and keeps the other two. The x axis turns the other way: at position 0.25
    // with a maxRotation of 90 the angle is 22.5, and x gets 337.5.
    angles[int(rotateAxis)] = rotateAxis == Axis::x ? 360 - angle : angle;
    rotateTransform->setRotation(eulerRotation(angles));
}

void ScrollRawImageUVNormalized::describe(Fields<ScrollRawImageUVNormalized>& f) {
    f.optional("rawImage", &ScrollRawImageUVNormalized::rawImage);
    f("startingUVCoordinates", &ScrollRawImageUVNormalized::startingUVCoordinates);
    f("endingUVCoordinates", &ScrollRawImageUVNormalized::endingUVCoordinates);
    f("animateXPercentage", &ScrollRawImageUVNormalized::animateXPercentage);
    f("animateYPercentage", &ScrollRawImageUVNormalized::animateYPercentage);
}
void ScrollRawImageUVNormalized::update() {
    if (!rawImage) return;
    // Despite their names, the percentages are shares from 0 to 1, one for each axis, and values
    // beyond that are held at the ends. From (0, 0) to (1, 0.5), shares of 0.5 and 2 give the
    // corner (0.5, 0.5).
    const Vec2 share = glm::clamp(Vec2(animateXPercentage, animateYPercentage), Vec2(0), Vec2(1));
    moveWindow(*rawImage, startingUVCoordinates + share * (endingUVCoordinates - startingUVCoordinates));
}

// --- sliders

void SliderThresholdImageSetter::describe(Fields<SliderThresholdImageSetter>& f) {
    f.optional("slider", &SliderThresholdImageSetter::slider);
    f("threshold", &SliderThresholdImageSetter::threshold);
    f("aboveThresholdColor", &SliderThresholdImageSetter::aboveThresholdColor);
    f("belowThresholdColor", &SliderThresholdImageSetter::belowThresholdColor);
    f("sliderMaxColor", &SliderThresholdImageSetter::sliderMaxColor);
    f("aboveThresholdSprite", &SliderThresholdImageSetter::aboveThresholdSprite);
    f("belowThresholdSprite", &SliderThresholdImageSetter::belowThresholdSprite);
    f("sliderMaxSprite", &SliderThresholdImageSetter::sliderMaxSprite);
    f.optional("imagesToGetColors", &SliderThresholdImageSetter::imagesToGetColors);
    f.optional("imagesToGetSprites", &SliderThresholdImageSetter::imagesToGetSprites);
    f.method("ForceUpdateOnSliderValues", &SliderThresholdImageSetter::ForceUpdateOnSliderValues);
}
void SliderThresholdImageSetter::started() {
    if (!slider) return;
    slider->onValueChanged.subscribe(this, [this](float) { ForceUpdateOnSliderValues(); });
    ForceUpdateOnSliderValues();
}
void SliderThresholdImageSetter::ForceUpdateOnSliderValues() {
    // A maximum of 0 would make the division below meaningless, so the images then keep their
    // look.
    if (!slider || slider->most == 0) return;
    const float share = slider->value() / slider->most;
    // The threshold is a share of the maximum, not a slider value. A full slider wins over both
    // other cases, and a share equal to the threshold counts as below. With a maximum of 10 and a
    // threshold of 0.5, 5 is below, 6 is above and 10 is full.
    const bool isFull = share >= 1, isBelow = share <= threshold;
    for (auto& image : imagesToGetSprites)
        if (image)
            image->setSpriteName(isFull ? sliderMaxSprite : isBelow ? belowThresholdSprite : aboveThresholdSprite);
    for (auto& image : imagesToGetColors)
        if (image) image->setColor(isFull ? sliderMaxColor : isBelow ? belowThresholdColor : aboveThresholdColor);
}

void SliderThresholdParameterSetter::describe(Fields<SliderThresholdParameterSetter>& f) {
    f.inherit<AnimatorParameterBase>();
    f.optional("slider", &SliderThresholdParameterSetter::slider);
    f("floatName", &SliderThresholdParameterSetter::floatName);
    f.event("aboveThresholdMessage", &SliderThresholdParameterSetter::aboveThresholdMessage);
    f.event("belowThresholdMessage", &SliderThresholdParameterSetter::belowThresholdMessage);
    f("threshold", &SliderThresholdParameterSetter::threshold);
    f("aboveThresholdSetValueTo", &SliderThresholdParameterSetter::aboveThresholdSetValueTo);
    f("belowThresholdSetValueTo", &SliderThresholdParameterSetter::belowThresholdSetValueTo);
    f("useSliderMaxAsThreshold", &SliderThresholdParameterSetter::useSliderMaxAsThreshold);
}
void SliderThresholdParameterSetter::started() {
    if (!slider) return;
    // The maximum is read once, before the first apply; a range set later does not move the
    // threshold.
    if (useSliderMaxAsThreshold) threshold = slider->most;
    slider->onValueChanged.subscribe(this, [this](float) { apply(); });
    apply();
}
// Here the threshold is in the slider's own units, and a value equal to it counts as above. The
// message is sent on each change, not just on a crossing: with a threshold of 3, going from 3 to 4
// sends aboveThresholdMessage again. It goes out before the animator parameter is set. There is no
// check for a slider, as started() calls and subscribes this only when there is one.
void SliderThresholdParameterSetter::apply() {
    const bool isAbove = slider->value() >= threshold;
    (isAbove ? aboveThresholdMessage : belowThresholdMessage)();
    setFloat(floatName, isAbove ? aboveThresholdSetValueTo : belowThresholdSetValueTo);
}

void SliderValueChangedEvent::describe(Fields<SliderValueChangedEvent>& f) {
    f.optional("slider", &SliderValueChangedEvent::slider);
    f.event("increaseEvent", &SliderValueChangedEvent::increaseEvent);
    f.event("decreaseEvent", &SliderValueChangedEvent::decreaseEvent);
    f.event("maxedEvent", &SliderValueChangedEvent::maxedEvent);
    f.optional("filledImage", &SliderValueChangedEvent::filledImage);
    f("normalize", &SliderValueChangedEvent::normalize);
}
void SliderValueChangedEvent::created() {
    if (!slider) slider = node().get<Slider>();
    if (slider) slider->onValueChanged.subscribe(this, [this](float) { changed(); });
}
void SliderValueChangedEvent::changed() {
    // Dividing by 1 leaves the value as it is, which also covers a maximum of 0. With normalize,
    // 50 of 200 becomes 0.25.
    const float whole = normalize && slider->most != 0 ? slider->most : 1, value = slider->value() / whole;
    if (filledImage) filledImage->setFillAmount(value);
    // The new value is stored before an event fires, so a handler that moves the slider is
    // compared with the latest value. The maximum is divided by the same number as the value, so
    // the two stay comparable: 1 when normalized, otherwise the maximum itself. Reaching it fires
    // maxedEvent in place of increaseEvent.
    const float before = std::exchange(previousValue, value);
    (value >= slider->most / whole ? maxedEvent : value > before ? increaseEvent : decreaseEvent)();
}

void SliderValueToAnimatorFloat::describe(Fields<SliderValueToAnimatorFloat>& f) {
    f.inherit<AnimatorParameterBase>();
    f.optional("slider", &SliderValueToAnimatorFloat::slider);
    f("floatName", &SliderValueToAnimatorFloat::floatName);
    f("normalize", &SliderValueToAnimatorFloat::normalize);
}
void SliderValueToAnimatorFloat::started() {
    if (!slider) return;
    setFloat(floatName, slider->value());
    slider->onValueChanged.subscribe(this, [this](float value) {
        // With normalize, a change to 30 on a slider that goes to 120 sends 0.25. A maximum of 0
        // sends the plain value rather than dividing by it.
        setFloat(floatName, normalize && slider->most != 0 ? value / slider->most : value);
    });
}

void SliderValueToTypeset::describe(Fields<SliderValueToTypeset>& f) {
    f.optional("slider", &SliderValueToTypeset::slider);
    f.optional("typesetLabel", &SliderValueToTypeset::typesetLabel);
    f("x100", &SliderValueToTypeset::x100);
}
void SliderValueToTypeset::started() {
    if (!slider) return;
    slider->onValueChanged.subscribe(this, [this](float) { show(); });
    show();
}
// Rounds before the cast, which would otherwise cut off the fraction: with x100, 0.996 shows as
// 100 and not 99.
void SliderValueToTypeset::show() {
    if (typesetLabel)
        typesetLabel->setText(std::to_string(int(std::nearbyint(slider->value() * (x100 ? 100.0f : 1.0f)))));
}

}
