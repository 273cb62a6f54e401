#include "net/PeriodicPing.h"

namespace Game {

static const ComponentClass<PeriodicPing> periodicPingClass("Qorvane.Core.CoreConnection.PeriodicPing");

void PeriodicPing::created() {
    SceneBehaviourSingleton::created();
    pingChannel = &EventHub::instance()->registerPublisher<PeriodicPingEvent>(*this);
    startRoutine(publishEverySecond());
}

void PeriodicPing::destroyed() {
    if (EventHub::instanceValid()) EventHub::instance()->unregisterPublisher<PeriodicPingEvent>(*this);
    SceneBehaviourSingleton::destroyed();
}

Routine PeriodicPing::publishEverySecond() {
    while (true) {
        pingChannel->publishEvent({});
        co_await wait(1s);
    }
}

}
