#pragma once
#include "core/events/Published.h"

namespace Game {

// Comes once a second of game time: what countdowns and other slow watchers go by.
struct PeriodicPingEvent : EventHubEvent {};

class PeriodicPing : public SceneBehaviourSingleton<PeriodicPing> {
public:
    void created() override;

private:
    Routine publishEverySecond();
    Published<PeriodicPingEvent> ping;
};
}
