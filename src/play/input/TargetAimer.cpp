/*
 * Keeps the two marks of aiming, the ring and the limit line, and hands them to the ground marks
 * in the late update. Setting a mark stores its place in the node and its size in a member;
 * disabling it takes it off the ground again. The ring also publishes its changes on the event
 * bus, the limit line does not.
 */
#include "play/input/TargetAimer.h"

#include "physics/course/CourseManager.h"
#include "play/input/FDCAimer.h"
#include "play/input/SwingEvents.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<TargetAimer> targetAimerClass("TargetAimer");
static const ComponentClass<TargetRedLine> targetRedLineClass("TargetRedLine");

TargetAimer* TargetAimer::current() {
    const auto* courses = CourseManager::instance();
    return courses && courses->targetAimingCursor ? courses->targetAimingCursor->get<TargetAimer>() : nullptr;
}

void TargetAimer::setPosition(const Vec3& position) {
    node().setPosition(position);
    // The node has moved by now, so a listener that asks for Position() gets the new place.
    onTargetPositionUpdated();
    TargetPositionUpdate event;
    event.position = position;
    // Without a cursor, fdcPosition stays at zero.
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
    if (GroundMarks* marks = groundMarks()) marks->aim.reset();
}

TargetRedLine* TargetRedLine::current() {
    const auto* courses = CourseManager::instance();
    return courses && courses->targetRedLine ? courses->targetRedLine->get<TargetRedLine>() : nullptr;
}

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

}
