/*
 * Counts game time in a routine of the component, then tells the listener; starting again restarts
 * the count.
 */
#include "core/repertoire/TimeOut.h"

namespace Tarnwick {

void TimeOut::StartTimeOut() {
    StopTimeOut();
    running = component->startRoutine(run());
}

void TimeOut::StopTimeOut() {
    if (component && running) component->stopRoutine(running);
    running = 0;
}

Routine TimeOut::run() {
    const FrameTime& time = component->world().time;
    double start = time.game;
    do co_await endOfFrame();
    while (time.game - start < timeoutSeconds);
    // Cleared before the call, or a restart by the listener would lose its new handle.
    running = 0;
    if (listener) listener->OnTimeOut(id);  // it may start or destroy this timer
}

}
