#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "models/ReplayAction.h"

// What the player does during a shot. All of it goes to the event bus, where recordings listen. Code that publishes in
// every frame keeps one event and reuses it.
namespace Game {

class Ball;
class Golfer;
struct ShotSetupDataModel;

enum class SwingShotType { PERFECT, GREAT, NORMAL };
enum class PuttingShotType { PERFECT, GREAT, NORMAL };
enum class AimSwingSubState { NONE, AIM, SWING };
enum class SwingSubState { NONE, SWING_START, SWING_END };

// Tells which ball was struck, and how well. The world keeps one.
struct SwingEvents {
    Event<Ball&, SwingShotType> onSwing;
    static SwingEvents& current() { return World::current().part<SwingEvents>(); }
};

struct GoToAimEvent final : UserAction<GoToAimEvent, "GoToAim"> {};
struct GoToSwingEvent final : UserAction<GoToSwingEvent, "GoToSwing"> {};
struct GoToPuttingEvent final : UserAction<GoToPuttingEvent, "GoToPutting"> {};

// Steps of the aiming camera.
struct InputZoomEvent final : UserAction<InputZoomEvent, "InputZoomUpdate", Pace::Summed> {
    float delta = 0;
    void operator+=(const InputZoomEvent& before) { delta += before.delta; }
    static void describe(auto& f) { UserAction::describe(f), f("delta", &InputZoomEvent::delta); }
};
struct InputRotationEvent final : UserAction<InputRotationEvent, "InputRotationUpdate", Pace::Summed> {
    float delta = 0;
    void operator+=(const InputRotationEvent& before) { delta += before.delta; }
    static void describe(auto& f) { UserAction::describe(f), f("delta", &InputRotationEvent::delta); }
};
struct InputPanEvent final : UserAction<InputPanEvent, "InputPanUpdate2", Pace::Ongoing> {
    Vec3 delta{NAN};  // despite its name, the place of the camera
    static void describe(auto& f) { UserAction::describe(f), f("delta", &InputPanEvent::delta); }
};

struct TargetPositionUpdate final : UserAction<TargetPositionUpdate, "TargetPositionUpdate", Pace::Ongoing> {
    Vec3 position{0}, fdcPosition{0};  // of the aimed ground, and of the cursor at that moment
    bool isBallDragEnd = false;
    Pace pace() const override { return isBallDragEnd ? Pace::Once : Pace::Ongoing; }
    static void describe(auto& f) {
        UserAction::describe(f), f("pos", &TargetPositionUpdate::position);
        f("fdc", &TargetPositionUpdate::fdcPosition), f("end", &TargetPositionUpdate::isBallDragEnd);
    }
};
struct TargetRadiusUpdate final : UserAction<TargetRadiusUpdate, "TargetRadiusUpdate", Pace::Ongoing> {
    float radius = 0;  // feet
    static void describe(auto& f) { UserAction::describe(f), f("rad", &TargetRadiusUpdate::radius); }
};

// The ball under the finger: units of the canvas from where the ball lies; while aiming, pixels of the screen. NaN where
// there is no place.
struct UpdateBallSwingPosition : EventBase {
    Vec3 position{0};  // in the world
    bool usePlane = false, keepY = false;
};
struct BallDragStartEvent final : UserAction<BallDragStartEvent, "DragBallStart2"> {
    Vec3 position{NAN};
    static void describe(auto& f) { UserAction::describe(f), f("position", &BallDragStartEvent::position); }
};
struct BallDragUpdateEvent final : UserAction<BallDragUpdateEvent, "DragBallUpdate3", Pace::Ongoing> {
    Vec3 position{NAN};
    std::optional<Vec3> mouse2Aimer;  // only of older records: from the grip to the finger, feet
    static void describe(auto& f) { UserAction::describe(f), f("position", &BallDragUpdateEvent::position); }
};
struct BallDragEndEvent final : UserAction<BallDragEndEvent, "DragBallEnd"> {};

struct NeedlePositionUpdateEvent final : UserAction<NeedlePositionUpdateEvent, "NeedlePositionUpdate"> {
    float position = 0;                              // in the present half of the swing, 0 to 1
    float currentMinAngle = 0, currentMaxAngle = 0;  // degrees: from where to where it goes
    bool isActive = false;                           // until the ball is let go

    std::string text() const;
    static void describe(auto& f) {
        using N = NeedlePositionUpdateEvent;
        UserAction::describe(f), f("p", &N::position), f("m", &N::currentMinAngle), f("M", &N::currentMaxAngle);
        f("a", &N::isActive);
    }
};

class NeedleAttributesUpdateEvent final : public UserAction<NeedleAttributesUpdateEvent, "NeedleAttributeUpdate"> {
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
    static void describe(auto& f) {
        using N = NeedleAttributesUpdateEvent;
        UserAction::describe(f), f("ns", &N::needleSpeed), f("os", &N::overShootNeedleSpeedAdditive);
        f("op", &N::overPowerNeedleSpeedPercent);
    }

private:
    void change(float& member, float value) {
        if (member == value) return;
        member = value;
        dirty = true;
    }
    float needleSpeed = 0, overShootNeedleSpeedAdditive = 0, overPowerNeedleSpeedPercent = 0;
    bool dirty = false;
};

// What has happened to any golfer, also to one that the computer plays. Recordings do without it.
struct GolferEvent : EventBase {
    explicit GolferEvent(Golfer* golfer) : golfer(golfer) {}
    Golfer* golfer;
};
struct GolferActiveClubChangedEvent : GolferEvent {
    explicit GolferActiveClubChangedEvent(Golfer* golfer, bool aiming = false) : GolferEvent(golfer), aiming(aiming) {}
    bool aiming;  // the change came from dragging the aim
};
struct GolferTookShotEvent : GolferEvent {
    using GolferEvent::GolferEvent;
};
struct GolfersBallSimCompleteEvent : GolferEvent {
    using GolferEvent::GolferEvent;
};
struct RequestFindShotToSinkBallEvent : EventBase {};

// A launch that carries the ball to the aim. The state in which the player aims takes it over.
struct AimArcUpdatedEvent : EventHubEvent {
    std::shared_ptr<const ShotSetupDataModel> shotSetupData;
};

}
