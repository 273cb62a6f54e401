/*
 * Moves values over time or by distance: a camera's field of view, a layout element's least size,
 * a number on a label, the place and angle of a node, and the look of things near a target. The
 * tweening components start from the value that is there now, so a new start goes on from wherever
 * the last one stopped. The proximity components hold no tween; they measure a distance on each
 * update and write their outputs only if it has changed enough since the previous one. Movement
 * and size changes take their time from wayTime, while the field of view and the counted number
 * use their plain durations.
 */
#include "ui/repertoire/TweenOnEnable.h"

#include "core/text/NumberExtensions.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<TweenCameraFOVOnEnable> tweenFovClass("TweenCameraFOVOnEnable");
const ComponentClass<TweenLayoutElement> tweenLayoutClass("TweenLayoutElement");
const ComponentClass<TweenTypesetNumericalValue> tweenNumberClass("TweenTypesetNumericalValue");
const ComponentClass<TweenTransformOnEnable> tweenTransformClass("TweenTransformOnEnable");
const ComponentClass<TweenTransformOnUpdate> tweenOnUpdateClass("TweenTransformOnUpdate");
const ComponentClass<TransformProximityAction> proximityActionClass("TransformProximityAction");
const ComponentClass<TransformProximityScaleTarget> proximityTargetClass("TransformProximityScaleTarget");
const ComponentClass<TransformProximityScale> proximityScaleClass("TransformProximityScale");
// It is compared with a difference multiplied by itself, which saves the square root, so it stands
// for a length of 1e-5.
constexpr float samePlace = 1e-10f;  // squared

// With reduced motion it arrives at once.
Seconds wayTime(const Component& mover, float seconds) {
    return mover.world().part<MotionSetting>().ofMove(Seconds(seconds));
}

// Turns a node to an angle by the shortest way.
Tween turnTo(Object* owner, Node& node, const Vec3& angles, Seconds duration) {
    // The setter holds the node by reference, so the node has to outlive the running tween.
    return tween(owner, node.rotation(), eulerRotation(angles), duration,
                 [&node](const Quat& rotation) { node.setRotation(rotation); });
}
}

void TweenCameraFOVOnEnable::describe(Fields<TweenCameraFOVOnEnable>& f) {
    f.optional("camera", &TweenCameraFOVOnEnable::camera);
    f("fov", &TweenCameraFOVOnEnable::fov);
    f("startDelay", &TweenCameraFOVOnEnable::startDelay);
    f("duration", &TweenCameraFOVOnEnable::duration);
    f("animationCurve", &TweenCameraFOVOnEnable::animationCurve);
    f.method("TweenIt", &TweenCameraFOVOnEnable::TweenIt);
}
// The old tween is killed first, as two of them would write the same field in turn. A call made
// midway, at 75 degrees with a newFov of 60, runs from 75 to 60.
void TweenCameraFOVOnEnable::TweenIt(float newFov) {
    if (!camera) return;
    fovTween.kill();
    // The start angle is read here, before startDelay has passed, and not when the motion begins.
    fovTween = tween(&*camera, camera->field, newFov, Seconds(duration),
                     [camera = camera.get()](float angle) { camera->field = angle; })
                   .delay(Seconds(startDelay))
                   .ease(animationCurve);
}

void TweenLayoutElement::describe(Fields<TweenLayoutElement>& f) {
    f.optional("layoutElement", &TweenLayoutElement::layoutElement);
    f("initialOnState", &TweenLayoutElement::initialOnState);
    f("fireOnce", &TweenLayoutElement::fireOnce);
    f("duration", &TweenLayoutElement::duration);
    f("animationCurve", &TweenLayoutElement::animationCurve);
    f.method("TweenNow", &TweenLayoutElement::TweenNow);
}
void TweenLayoutElement::created() {
    if (!layoutElement) return;
    // The full size has to be read before the next line closes the element, or TweenNow(true)
    // would open it to zero. A negative minimum counts as 0.
    whole = glm::max(Vec2(layoutElement->minWidth, layoutElement->minHeight), Vec2(0));
    if (!initialOnState) layoutElement->minWidth = layoutElement->minHeight = 0, layoutElement->changed();
}
void TweenLayoutElement::TweenNow(bool value) {
    // With fireOnce the first call uses up the only run, whichever way it goes: after
    // TweenNow(false) a later TweenNow(true) does nothing. A call without a layoutElement leaves
    // hasFired alone, because the test stops before the exchange.
    if (!layoutElement || (fireOnce && std::exchange(hasFired, true))) return;
    const Vec2 from = glm::max(Vec2(layoutElement->minWidth, layoutElement->minHeight), Vec2(0));
    tween(&*layoutElement, from, value ? whole : Vec2(0), wayTime(*this, duration),
          [element = layoutElement.get()](Vec2 size) {
              // Sizes in between are rounded to whole units: halfway from (100, 41) to zero is
              // (50, 20.5), which is written as 50 and 21.
              element->minWidth = std::round(size.x), element->minHeight = std::round(size.y);
              element->changed();
          })
        .ease(animationCurve);
}

void TweenTypesetNumericalValue::describe(Fields<TweenTypesetNumericalValue>& f) {
    f("TargetValue", &TweenTypesetNumericalValue::TargetValue);
    f.optional("typesetLabel", &TweenTypesetNumericalValue::typesetLabel);
    f("tweenDuration", &TweenTypesetNumericalValue::tweenDuration);
    f("easeCurve", &TweenTypesetNumericalValue::easeCurve);
    f.method("OnTweenValue", &TweenTypesetNumericalValue::OnTweenValue);
    f.method("SetDuration", &TweenTypesetNumericalValue::SetDuration);
}
// TargetValue is read once, at the call, so a later change of it needs another call to show.
void TweenTypesetNumericalValue::OnTweenValue() {
    if (!typesetLabel) return;
    std::string figures;
    // Keeps the digits 0 to 9, and a minus sign only in front of them, so separators and words
    // drop out: "-1,250 pts" is read as -1250. Text that gives no number counts from 0.
    for (char letter : typesetLabel->text())
        if ((letter >= '0' && letter <= '9') || (letter == '-' && figures.empty())) figures += letter;
    const double from = double(readNumber<std::int64_t>(figures).value_or(0)), to = double(TargetValue);
    counting.kill();
    // The tween itself is linear because easeCurve is applied inside the step. Easing here as well
    // would bend the motion twice.
    counting = startTween(this, Seconds(tweenDuration), nullptr, [this, from, to](float share) {
                   // The last step takes the target itself, so the count ends exactly there even
                   // if the curve does not end at 1. The clamp keeps a curve that overshoots from
                   // counting past either end. From 200 to 1000, a curve value of 0.25 gives 400.
                   const double now =
                       share >= 1 ? to : from + double(std::clamp(easeCurve.at(share), 0.0f, 1.0f)) * (to - from);
                   // The label is tested again on each step, since it may be gone before the count
                   // ends.
                   if (typesetLabel)
                       typesetLabel->setText(toText(std::int64_t(std::nearbyint(now)), NumberFormat::Thousands));
               }).ease(Ease::linear);
}

void TweenTransformOnEnable::describe(Fields<TweenTransformOnEnable>& f) {
    f.optional("tweenTarget", &TweenTransformOnEnable::tweenTarget);
    f.optional("chainTween", &TweenTransformOnEnable::chainTween);
    f("position", &TweenTransformOnEnable::position);
    f("rotation", &TweenTransformOnEnable::rotation);
    f("positionCurve", &TweenTransformOnEnable::positionCurve);
    f("rotationCurve", &TweenTransformOnEnable::rotationCurve);
    f("positionDuration", &TweenTransformOnEnable::positionDuration);
    f("rotationDuration", &TweenTransformOnEnable::rotationDuration);
    f("tweenPosition", &TweenTransformOnEnable::tweenPosition);
    f("tweenRotation", &TweenTransformOnEnable::tweenRotation);
    f.method("EnableChainTween", &TweenTransformOnEnable::EnableChainTween);
}
// The chained node waits switched off, so that the end of a movement can switch it on.
void TweenTransformOnEnable::created() {
    if (chainTween) chainTween->setActive(false);
}
// Both tweens call this when they complete. If both run, the shorter one switches the node on and
// the longer one only repeats the call.
void TweenTransformOnEnable::EnableChainTween() {
    if (chainTween) chainTween->setActive(true);
}
// With both flags off no tween runs, so chainTween stays off unless EnableChainTween is called
// from elsewhere.
void TweenTransformOnEnable::enabled() {
    if (!tweenTarget) return;
    Node& target = *tweenTarget;
    if (tweenPosition)
        posTween = tween(this, target.position(), position, wayTime(*this, positionDuration),
                         [&target](const Vec3& place) { target.setPosition(place); })
                       .ease(positionCurve)
                       .onComplete([this] { EnableChainTween(); });
    if (tweenRotation)
        rotTween =
            turnTo(this, target, rotation, wayTime(*this, rotationDuration)).ease(rotationCurve).onComplete([this] {
                EnableChainTween();
            });
}
// The tweens are killed first, so that neither can complete and switch the chained node on again.
// The reference is then dropped: a later enabling still moves the target but chains nothing.
void TweenTransformOnEnable::disabled() {
    posTween.kill(), rotTween.kill();
    if (chainTween) chainTween->setActive(false);
    chainTween = nullptr;
}

void TweenTransformOnUpdate::describe(Fields<TweenTransformOnUpdate>& f) {
    f("position", &TweenTransformOnUpdate::position);
    f("rotation", &TweenTransformOnUpdate::rotation);
    f("curve", &TweenTransformOnUpdate::curve);
    f("duration", &TweenTransformOnUpdate::duration);
}
// Takes the node's present place and angles as the last goal, so the update that follows starts a
// movement only if the fields ask for something else.
void TweenTransformOnUpdate::started() {
    lastPosition = node().position(), lastRotation = node().localAngles();
    update();
}
// Compares the goal with the last goal and not with the node, so a running movement is not
// restarted on each update. Small changes are not lost: a step of 0.000006 is ignored, but a
// second one makes 0.000012 and starts a movement.
void TweenTransformOnUpdate::update() {
    const Vec3 way = position - lastPosition, turn = rotation - lastRotation;
    if (glm::dot(way, way) >= samePlace || glm::dot(turn, turn) >= samePlace) go();
}
// The goal is stored at once, or the next update would see the same difference and start over.
void TweenTransformOnUpdate::go() {
    lastPosition = position, lastRotation = rotation;
    moving.kill();
    const Vec3 from = node().position();
    const Quat begin = node().rotation(), end = eulerRotation(rotation);
    // One tween carries both place and angle, so they arrive together, and a new goal for one
    // restarts both. The ends are copied, so changing the fields does not bend a tween that is
    // under way.
    moving = startTween(this, wayTime(*this, duration), nullptr, [this, from, to = position, begin, end](float share) {
                 node().setPosition(mix(from, to, share));
                 node().setRotation(mix(begin, end, share));
             }).ease(curve);
}

// --- how near something is

void TransformProximityAction::describe(Fields<TransformProximityAction>& f) {
    f.inherit<AnimatorParameterBase>();
    f.optional("targetTransform", &TransformProximityAction::targetTransform);
    f.optional("enableDisableMessenger", &TransformProximityAction::enableDisableMessenger);
    f("actionThreshold", &TransformProximityAction::actionThreshold);
    f("actionOptions", &TransformProximityAction::actionOptions);
    f("animatorFloatName", &TransformProximityAction::animatorFloatName);
    f("animatorBoolName", &TransformProximityAction::animatorBoolName);
    f("animatorTriggerName", &TransformProximityAction::animatorTriggerName);
    f.optional("canvasGroup", &TransformProximityAction::canvasGroup);
    f("blocksRaycastsThreshold", &TransformProximityAction::blocksRaycastsThreshold);
}
void TransformProximityAction::act() {
    if (!targetTransform) return;
    const float distance = glm::distance(node().position(), targetTransform->position());
    // The new distance is stored even if the method returns here, so each call compares with the
    // one before. The start value of -1 is no possible distance, which lets the first measurement
    // through as long as EPSILON is below 1.
    if (std::abs(std::exchange(lastDistance, distance) - distance) <= EPSILON) return;
    const bool isNear = distance <= actionThreshold;
    // Nearness rises from 0 at the threshold to 1 at the target. With a threshold of 20, a
    // distance of 15 gives 0.25: the alpha is 0.5, and raycasts are blocked because 0.25 is above
    // the default 0.2. At 17 it is 0.15, so the alpha is 0.3 and nothing is blocked.
    const float nearness = isNear ? 1 - distance / actionThreshold : 0;
    if (enableDisableMessenger) enableDisableMessenger->setActive(isNear);
    if (canvasGroup) canvasGroup->setAlpha(std::min(2 * nearness, 1.0f));
    if (canvasGroup) canvasGroup->blocksRaycasts = nearness > blocksRaycastsThreshold;
    using enum AnimatorOptions;
    // The state is remembered under every option, and it starts as false, so a target that begins
    // out of reach sends no bool. The trigger is set on coming near but not on leaving, and
    // SetBoth means the bool and the float without the trigger.
    const bool hasTurned = std::exchange(lastBoolValue, isNear) != isNear;
    if (hasTurned && (actionOptions == SetBool || actionOptions == SetBoth)) setBool(animatorBoolName, isNear);
    if (hasTurned && isNear && actionOptions == SetTrigger) setTrigger(animatorTriggerName);
    // Beyond the threshold nearness stays 0, so a target that moves about out there sends no more
    // floats.
    const bool hasMoved = std::abs(std::exchange(lastFloatValue, nearness) - nearness) > EPSILON;
    if (hasMoved && (actionOptions == SetFloat || actionOptions == SetBoth)) setFloat(animatorFloatName, nearness);
}

void TransformProximityScale::describe(Fields<TransformProximityScale>& f) {
    f.optional("scaleTarget", &TransformProximityScale::scaleTarget);
    f.optional("canvasGroup", &TransformProximityScale::canvasGroup);
    f("scaleThresholdDistance", &TransformProximityScale::scaleThresholdDistance);
    f("scaleAtThreshold", &TransformProximityScale::scaleAtThreshold);
    f("minimumAlpha", &TransformProximityScale::minimumAlpha);
    f("setBlocksRaycasts", &TransformProximityScale::setBlocksRaycasts);
    f("blocksRaycastsDistance", &TransformProximityScale::blocksRaycastsDistance);
}
// The search runs once. If it finds no target, update does nothing from then on.
void TransformProximityScale::started() { proximityTarget = world().find<TransformProximityScaleTarget>(); }
void TransformProximityScale::update() {
    if (!proximityTarget || !scaleTarget) return;
    // Only x and y count, so a difference in depth changes neither size nor alpha.
    const float distance =
        glm::distance(Vec2(scaleTarget->node().position()), Vec2(proximityTarget->node().position()));
    if (std::abs(std::exchange(lastDistance, distance) - distance) <= AnimatorParameterBase::EPSILON) return;
    // The cap at 1 stops the shrinking at scaleAtThreshold. With the defaults of 20 and 0.8, a
    // distance of 5 gives far 0.25, scale 0.95 and alpha 0.75; at 30, far is 1, the scale is 0.8
    // and the alpha is minimumAlpha.
    const float far = std::min(distance / scaleThresholdDistance, 1.0f), scale = 1 - far * (1 - scaleAtThreshold);
    scaleTarget->node().setLocalScale({scale, scale, 1});
    if (canvasGroup) canvasGroup->setAlpha(std::clamp(1 - far, minimumAlpha, 1.0f));
    // This limit is a distance, unlike blocksRaycastsThreshold in TransformProximityAction, which
    // is a share of nearness.
    if (canvasGroup && setBlocksRaycasts) canvasGroup->blocksRaycasts = distance <= blocksRaycastsDistance;
}

}
