/*
 * Publishes an event, waits a second and repeats, in a routine that creation starts and that never
 * returns.
 */
#include "net/PeriodicPing.h"

namespace Game {

static const ComponentClass<PeriodicPing> periodicPingClass("Qorvane.Core.CoreConnection.PeriodicPing");

void PeriodicPing::created() {
    SceneBehaviourSingleton::created();
    startRoutine(publishEverySecond());
}

Routine PeriodicPing::publishEverySecond() {
    while (true) {
        ping.publish({});
        co_await wait(1s);
    }
}

}
