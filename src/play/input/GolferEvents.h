#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"

namespace Game {

class Golfer;
struct ShotSetupDataModel;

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
