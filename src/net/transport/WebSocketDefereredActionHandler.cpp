/*
 * Collects socket events under a lock and runs them in update. Once destroyed closes the queue,
 * add ignores further actions, so sockets may keep holding it.
 */
#include "net/transport/WebSocketDefereredActionHandler.h"

namespace Game {

static const ComponentClass<WebSocketDefereredActionHandler> deferredActionHandlerClass(
    "Qorvane.Core.CoreConnection.Transport.WebSocketDefereredActionHandler");

void WebSocketDefereredActionHandler::Queue::add(std::function<void()> action) {
    std::lock_guard lock(mutex);
    if (!isClosed) actions.push_back(std::move(action));
}
std::vector<std::function<void()>> WebSocketDefereredActionHandler::Queue::take() {
    std::lock_guard lock(mutex);
    return std::exchange(actions, {});
}
void WebSocketDefereredActionHandler::Queue::close() {
    take();
    std::lock_guard lock(mutex);
    isClosed = true;
}

void WebSocketDefereredActionHandler::update() {
    // The lock is held only while the list is taken, so an action can add another without a
    // deadlock; the loop then picks that up.
    for (auto actions = pendingWebSocketActions->take(); !actions.empty(); actions = pendingWebSocketActions->take())
        for (auto& action : actions) try {
                // A failing action is reported and the ones behind it still run.
                action();
            } catch (...) {
                world().report(Failure::current(), "a socket's event");
            }
}

void WebSocketDefereredActionHandler::destroyed() {
    pendingWebSocketActions->close();
    SceneBehaviourSingleton::destroyed();
}

}
