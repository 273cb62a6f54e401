#pragma once
#include "core/events/EventHub.h"

namespace Game {

struct ShotSetupDataModel;

// A launch that carries the ball to the aim. The state in which the player aims takes it over.
struct AimArcUpdatedEvent : EventHubEvent {
    std::shared_ptr<const ShotSetupDataModel> shotSetupData;
};

}
