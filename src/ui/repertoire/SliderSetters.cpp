/*
 * Carries the state of sliders, scroll views and animated shares over to pictures, rotations,
 * animator parameters, events and text. Some components subscribe to the slider's change event;
 * the others compare the current value with a remembered one in each frame and act when it
 * differs. The remembered value is set together with the first output, so that the next frame
 * doesn't repeat it. References to sliders, views and targets may be unset, and the component then
 * skips the work that needs them.
 */
#include "ui/repertoire/SliderSetters.h"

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

// The position has the horizontal share at index 0 and the vertical one at index 1.
float positionOf(const ScrollView& view, ScrollAxis direction) {
    return view.normalizedPosition()[direction == ScrollAxis::horizontal ? 0 : 1];
}
// Also notices a slider that was moved without an event.
bool hasMoved(const Ref<Slider>& slider, float& lastValue) {
    // `exchange` puts the current value into `lastValue` and compares the one from the call
    // before. Callers can therefore use `lastValue` as the current value afterwards. An unset
    // slider counts as not moved and leaves `lastValue` alone.
    return slider &&
           std::abs(std::exchange(lastValue, slider->value()) - slider->value()) > AnimatorParameterBase::EPSILON;
}
// Both corners move together, so the window keeps its size: one of size (1, 1) moved to (0.3, 0)
// ends at (1.3, 1).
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
    const float value = positionOf(*scrollRect, scrollDirection) * multiplier;
    // The empty optional equals no number, so the first call gets past this line even when the
    // value is 0.
    if (std::exchange(lastCalculatedUVValue, value) == value) return;
    // Starts from the picture's present corner, so the other axis keeps whatever was set there.
    Vec2 corner = rawImage->window().min;
    corner[uvAxis] = value;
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
    // The stored angle is replaced only when a new one is applied. Small steps are thus measured
    // from the last applied angle and add up until they pass EPSILON.
    if (lastCalculatedRotation && std::abs(*lastCalculatedRotation - angle) <= AnimatorParameterBase::EPSILON) return;
    lastCalculatedRotation = angle;
    Vec3 angles = eulerAngles(rotateTransform->rotation());
    // The order of `Axis` has to match the components of the vector. Around x the angle runs the
    // other way: a position of 0.25 with a `maxRotation` of 360 gives 90 degrees, written as 270
    // for x and as 90 for y or z.
    angles[int(rotateAxis)] = rotateAxis == Axis::x ? 360 - angle : angle;
    rotateTransform->setRotation(eulerRotation(angles));
}

void ScrollRawImageUVNormalized::describe(Fields<ScrollRawImageUVNormalized>& f) {
    f.optional("rawImage", &ScrollRawImageUVNormalized::rawImage);
    f("startingUVCoordinates", &ScrollRawImageUVNormalized::startingUVCoordinates);
    f("endingUVCoordinates", &ScrollRawImageUVNormalized::endingUVCoordinates);
    f("animateXPercentage", &ScrollRawImageUVNormalized::animateXPercentage);
    f("animateYPercentage", &ScrollRawImageUVNormalized::animateYPercentage);
    f.method("initialize", &ScrollRawImageUVNormalized::initialize);
    f.method("setXPercentageAnimation", &ScrollRawImageUVNormalized::setXPercentageAnimation);
    f.method("setYPercentageAnimation", &ScrollRawImageUVNormalized::setYPercentageAnimation);
    f.method("setUV", &ScrollRawImageUVNormalized::setUV);
}
// Resets the remembered shares to 0 to match the starting corner. If the animated fields already
// hold other shares, the next `update` sees the difference and moves the window there.
void ScrollRawImageUVNormalized::initialize() {
    previous = Vec2(0);
    corner = startingUVCoordinates;
    setUV();
}
void ScrollRawImageUVNormalized::place(Element::Axis axis, float percentage) {
    previous[axis] = percentage;
    corner[axis] = mix(startingUVCoordinates[axis], endingUVCoordinates[axis], std::clamp(percentage, 0.0f, 1.0f));
}
void ScrollRawImageUVNormalized::setUV() {
    if (rawImage) moveWindow(*rawImage, corner);
}
// Checks the axes separately but moves the window once, after both corners are up to date.
void ScrollRawImageUVNormalized::update() {
    const Vec2 now(animateXPercentage, animateYPercentage);
    bool hasChanged = false;
    for (Element::Axis axis : {Element::X, Element::Y})
        if (std::abs(now[axis] - previous[axis]) > AnimatorParameterBase::EPSILON)
            place(axis, now[axis]), hasChanged = true;
    if (hasChanged) setUV();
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
    f.method("DEBUG_SetTo0", &SliderThresholdImageSetter::DEBUG_SetTo0);
    f.method("DEBUG_SetTo50", &SliderThresholdImageSetter::DEBUG_SetTo50);
    f.method("DEBUG_SetTo100", &SliderThresholdImageSetter::DEBUG_SetTo100);
}
// Takes a share of the highest value, so 0.5 on a slider up to 200 sets 100. The direct refresh
// updates the images whether or not `setValue` raises the change event.
void SliderThresholdImageSetter::setTo(float share) {
    if (slider) slider->setValue(share * slider->most);
    ForceUpdateOnSliderValues();
}
void SliderThresholdImageSetter::started() {
    if (!slider) return;
    slider->onValueChanged.subscribe(this, [this](float) { ForceUpdateOnSliderValues(); });
    // The event reports later changes only, so the value the slider already has is applied here.
    ForceUpdateOnSliderValues();
}
void SliderThresholdImageSetter::ForceUpdateOnSliderValues() {
    // A highest value of 0 would make the share a division by zero; the images then keep their
    // look.
    if (!slider || slider->most == 0) return;
    const float share = slider->value() / slider->most;
    // The full range is tested first and wins even with a threshold of 1. The threshold itself
    // belongs to the lower range: with a highest value of 200 and a threshold of 0.5, 100 is
    // below, 120 is above and 200 is full.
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
    // Read once and written over the configured threshold, so a later change of the slider's
    // highest value isn't followed.
    if (useSliderMaxAsThreshold) threshold = slider->most;
    lastSliderValue = slider->value();
    apply();
}
void SliderThresholdParameterSetter::update() {
    if (hasMoved(slider, lastSliderValue)) apply();
}
// Needs a slider, which both callers have checked. A value equal to the threshold counts as above
// here, unlike in `SliderThresholdImageSetter`. The message goes out before the animator's
// parameter is set, so its listeners run first.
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
    // Must come before the subscription below. If the node has no slider either, the component
    // stays idle.
    if (!slider) slider = node().get<Slider>();
    if (slider) slider->onValueChanged.subscribe(this, [this](float) { changed(); });
}
void SliderValueChangedEvent::changed() {
    // Dividing by `whole` brings the value and the end of the slider to the same scale. At 50 of
    // 200 this gives 0.25 against an end of 1 when normalized, and 50 against 200 otherwise. A
    // highest value of 0 is not divided by.
    const float whole = normalize && slider->most != 0 ? slider->most : 1, value = slider->value() / whole;
    if (filledImage) filledImage->setFillAmount(value);
    // Starts from 0, so the first change is compared with 0 and not with the slider's value at
    // creation. Reaching the end reports `maxedEvent` alone, without `increaseEvent`.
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
    lastValue = slider->value();
    setFloat(floatName, lastValue);
}
void SliderValueToAnimatorFloat::update() {
    // `hasMoved` has just stored the current value in `lastValue`, so that is what gets sent: 50
    // of 200 goes out as 0.25 when normalized. With a highest value of 0 the plain value is sent.
    if (hasMoved(slider, lastValue))
        setFloat(floatName, normalize && slider->most != 0 ? lastValue / slider->most : lastValue);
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
void SliderValueToTypeset::show() {
    if (typesetLabel)
        typesetLabel->setText(std::to_string(int(std::nearbyint(slider->value() * (x100 ? 100.0f : 1.0f)))));
}

}
