/*
 * Keeps the three aiming marks on the course and hands them to the shared GroundMarks. Input code
 * moves the marks through their setters; in lateUpdate each one writes its own entry there, and
 * clears it when disabled. The target also announces its changes on the event bus, along with the
 * grip's position. The grip animates itself in update, so its entry is written from the spacing
 * and scale of the same frame.
 */
#include "play/input/AimMarks.h"

#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"
#include "physics/course/CourseManager.h"
#include "play/input/SwingEvents.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<TargetAimer> targetAimerClass("TargetAimer");
static const ComponentClass<TargetRedLine> targetRedLineClass("TargetRedLine");
static const ComponentClass<FDCAimer> fdcAimerClass("FDCAimer");

TargetAimer* TargetAimer::current() { return CourseManager::partOf<TargetAimer>(&CourseManager::targetAimingCursor); }

void TargetAimer::setPosition(const Vec3& position) {
    // The node moves before anyone is told, so that listeners who read Position() get the new
    // place.
    node().setPosition(position);
    onTargetPositionUpdated();
    TargetPositionUpdate event;
    event.position = position;
    if (const auto* cursor = FDCAimer::current()) event.fdcPosition = cursor->Position();
    eventBus().Publish(event);
}

void TargetAimer::setRadius(float radius) {
    ringRadius = radius;
    TargetRadiusUpdate event;
    event.radius = radius;
    eventBus().Publish(event);
}

void TargetAimer::lateUpdate() {
    if (GroundMarks* marks = groundMarks()) marks->aim = GroundMarks::Aim{Position(), ringRadius};
}
void TargetAimer::disabled() {
    // The entry lives outside this component, so the last ring would stay set without this.
    if (GroundMarks* marks = groundMarks()) marks->aim.reset();
}

TargetRedLine* TargetRedLine::current() { return CourseManager::partOf<TargetRedLine>(&CourseManager::targetRedLine); }

void TargetRedLine::setPosition(const Vec3& tgtPosition, const Vec3& ballPosition, float radius) {
    node().setPosition(tgtPosition);
    ball = ballPosition;
    halfLength = radius;
}

void TargetRedLine::lateUpdate() {
    if (GroundMarks* marks = groundMarks()) marks->limit = GroundMarks::Limit{ball, node().position(), halfLength};
}
void TargetRedLine::disabled() {
    if (GroundMarks* marks = groundMarks()) marks->limit.reset();
}

void FDCAimer::describe(Fields<FDCAimer>& f) {
    f("Radius", &FDCAimer::Radius);
    f("MinSizeFactor", &FDCAimer::MinSizeFactor);
    f("RotationSpeed", &FDCAimer::RotationSpeed);
    f("BreathCycle", &FDCAimer::BreathCycle);
    f("BreathCurve", &FDCAimer::BreathCurve);
    f("TransitionStep", &FDCAimer::TransitionStep);
    f("MinSpacing", &FDCAimer::MinSpacing);
    f("MaxSpacing", &FDCAimer::MaxSpacing);
    f("shakeSpeed", &FDCAimer::shakeSpeed);
    f("shakeAmount", &FDCAimer::shakeAmount);
}

FDCAimer* FDCAimer::current() { return CourseManager::partOf<FDCAimer>(&CourseManager::fdcAimingCursor); }

void FDCAimer::setPosition(const Vec3& position) {
    node().setPosition(position);
    // The shake swings around this place. Adding to the node's present position instead would let
    // the grip drift away.
    startingShakePos = position;
    onFDCPositionUpdated();
}

void FDCAimer::SetFDCState(FDCState newState) {
    if (state == newState) return;
    state = newState;
    inTransition = true;
}

// Between the two states the arrows go apart or together by the same step in each frame.
void FDCAimer::step() {
    const bool isActive = state == FDCState::Active;
    spacing = isActive ? std::min(MaxSpacing, spacing + TransitionStep) : std::max(0.0f, spacing - TransitionStep);
    // The clamping in the line above yields the limit itself, so an exact comparison works. With
    // the default values, opening from 0 takes eight frames: seven reach about 0.35, and the
    // eighth is cut from 0.40 to 0.38.
    if (spacing != (isActive ? MaxSpacing : 0)) return;
    // Breathing counts from here, so its curve starts at its beginning whenever the grip has
    // opened.
    transitionFinishedTime = world().time.game;
    inTransition = false;
}

void FDCAimer::update() {
    const FrameTime& time = world().time;
    if (inTransition) {
        step();
    } else if (state == FDCState::Active) {
        // Only the fraction counts: 2.25 seconds after opening, with a cycle of 1, the curve is
        // read at 0.25. A curve value of 0.5 then gives a spacing of 0.34 between 0.3 and 0.38.
        const double cycles = (time.game - transitionFinishedTime) / BreathCycle;
        spacing = MinSpacing + BreathCurve.at(float(cycles - std::floor(cycles))) * (MaxSpacing - MinSpacing);
    }
    if (RotationSpeed != 0) node().setRotation(rotation(RotationSpeed * time.delta, engine::up) * node().rotation());
    // Scale grows with the distance to the camera, which cancels the shrinking by perspective: 30
    // feet away it is 2 by default.
    if (const auto* camera = GolfCameraManager::filming())
        node().setLocalScale(Vec3(glm::distance(camera->node().position(), Position()) / MinSizeFactor));
    if (shake && shakeAmount != 0) {
        const float aside = shakeAmount * sine(float(time.game) * shakeSpeed);
        node().setPosition(startingShakePos + Vec3(aside, 0, aside));
    }
}

void FDCAimer::lateUpdate() {
    GroundMarks* marks = groundMarks();
    if (!marks) return;
    constexpr float unitsOfSpacing = 60;
    // The grip surrounds the target's ring while both are in one place.
    const auto* target = TargetAimer::current();
    // With a ring of 10 feet and the grip 4 feet from its centre, the grip is drawn around the
    // ring, with radius 10. At 12 feet it is drawn at its own place with radius 0.
    const bool isAtTarget = target && glm::distance(target->Position(), Position()) < target->radius();
    marks->grip = GroundMarks::Grip{isAtTarget ? target->Position() : Position(), isAtTarget ? target->radius() : 0,
                                    spacing * unitsOfSpacing, node().localAngles().y};
}

void FDCAimer::disabled() {
    if (GroundMarks* marks = groundMarks()) marks->grip.reset();
}

}
