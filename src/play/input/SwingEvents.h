#pragma once
#include "core/events/EventBus.h"

// What the player does during a shot. All of it goes to the event bus, where recordings listen. Code that publishes in
// every frame keeps one event and reuses it.
namespace Game {

class Ball;

enum class SwingShotType { PERFECT, GREAT, NORMAL };
enum class PuttingShotType { PERFECT, GREAT, NORMAL };
enum class AimSwingSubState { NONE, AIM, SWING };
enum class SwingSubState { NONE, SWING_START, SWING_END };

// Tells which ball was struck, and how well. The world keeps one.
struct SwingEvents {
    Event<Ball&, SwingShotType> onSwing;
    static SwingEvents& current() { return World::current().part<SwingEvents>(); }
};

struct GoToAimEvent : EventBase {};
struct GoToSwingEvent : EventBase {};
struct GoToPuttingEvent : EventBase {};

// Steps of the aiming camera.
struct InputZoomEvent : EventBase {
    float delta = 0;
};
struct InputRotationEvent : EventBase {
    float delta = 0;
};
struct InputPanEvent : EventBase {
    Vec3 delta{0};
};

struct TargetPositionUpdate : EventBase {
    Vec3 position{0}, fdcPosition{0};  // of the aimed ground, and of the cursor at that moment
    bool isBallDragEnd = false, isBallDragUpdate = false;
};
struct TargetRadiusUpdate : EventBase {
    float radius = 0;
};  // feet

// The ball under the finger.
struct UpdateBallSwingPosition : EventBase {
    Vec3 position{0};  // in the world
    bool usePlane = false, keepY = false;
};
struct BallDragStartEvent : EventBase {
    Vec3 position{0};
};
struct BallDragUpdateEvent : EventBase {
    Vec3 position{0}, mouse2Aimer{0};
};
struct BallDragEndEvent : EventBase {};

struct NeedlePositionUpdateEvent : EventBase {
    float position = 0;                              // in the present half of the swing, 0 to 1
    float currentMinAngle = 0, currentMaxAngle = 0;  // degrees: from where to where it goes
    bool isActive = false;                           // until the ball is let go

    std::string text() const;
};

class NeedleAttributesUpdateEvent : public EventBase {
public:
    float getNeedleSpeed() const { return needleSpeed; }  // seconds for there and back
    float getOverShootNeedleSpeedAdditive() const { return overShootNeedleSpeedAdditive; }
    float getOverPowerNeedleSpeedPercent() const { return overPowerNeedleSpeedPercent; }
    void setNeedleSpeed(float value) { change(needleSpeed, value); }
    void setOverShootNeedleSpeedAdditive(float value) { change(overShootNeedleSpeedAdditive, value); }
    void setOverPowerNeedleSpeedPercent(float value) { change(overPowerNeedleSpeedPercent, value); }
    void set(const NeedleAttributesUpdateEvent& other);

    bool isDirty() const { return dirty; }  // changed since it was last published
    void setDirty() { dirty = true; }
    void clearDirty() { dirty = false; }
    std::string text() const;

private:
    void change(float& member, float value) {
        if (member == value) return;
        member = value;
        dirty = true;
    }
    float needleSpeed = 0, overShootNeedleSpeedAdditive = 0, overPowerNeedleSpeedPercent = 0;
    bool dirty = false;
};

}
