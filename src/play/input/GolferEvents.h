#pragma once
#include "core/events/EventBus.h"
#include "core/events/EventHub.h"

namespace Game {

class Golfer;

struct GolferActiveClubChangedEvent : EventBase {
    Golfer* golfer = nullptr;
    bool aiming = false;  // the change came from dragging the aim
};
struct GolferTookShotEvent : EventBase {
    Golfer* golfer = nullptr;
};
struct GolfersBallSimCompleteEvent : EventBase {
    Golfer* golfer = nullptr;
};
struct RequestFindShotToSinkBallEvent : EventBase {};

struct ShotSetupDataModel;

// A launch that carries the ball to the aim. The state in which the player aims takes it over.
struct AimArcUpdatedEvent : EventHubEvent {
    std::shared_ptr<const ShotSetupDataModel> shotSetupData;
};

}
