#pragma once
#include "core/events/EventHub.h"

namespace Game {

// Fired once a second of game time, for countdowns and other slow updates.
struct PeriodicPingEvent : EventHubEvent {};

class PeriodicPing : public SceneBehaviourSingleton<PeriodicPing> {
public:
    void created() override;

private:
    Routine publishEverySecond();
    Published<PeriodicPingEvent> ping;
};
}
