#pragma once
#include "core/events/EventHub.h"

namespace Game {

using namespace engine;

// Comes once a second of game time: what countdowns and other slow watchers go by.
struct PeriodicPingEvent : EventHubEvent {};

class PeriodicPing : public SceneBehaviourSingleton<PeriodicPing>, public EventHubPublisher<PeriodicPingEvent> {
public:
    void created() override;
    void destroyed() override;
    std::vector<PeriodicPingEvent> generateInitialStateEvents(const PeriodicPingEvent*) override { return {}; }

private:
    Routine publishEverySecond();
    EventHubChannel<PeriodicPingEvent>* pingChannel = nullptr;
};

}
