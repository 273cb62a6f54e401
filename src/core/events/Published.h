#pragma once
#include "core/events/EventHub.h"

namespace Game {

// An event that a service sends to the rest of the game. It takes one line in the service, which is then the event's
// only publisher.
//
//     Published<StageClaimedEvent> claimed;                                           // only for current subscribers
//     Published<StageEvent> changed{[this](auto& tell) { tell({.stage = stage}); }};  // what a new subscriber hears
//
//     claimed.publish({.grants = grants});  // from any thread
//     changed.publishState();               // what a new subscriber hears, now to all
//
// A new subscriber may get one event or several, or none as long as there is no state. This object must be made after
// the EventHub, as services are. It unregisters when the service ends, and does nothing once the hub is gone.
template <class EventType>
class Published {
public:
    using PresentState = typename EventHubChannel<EventType>::PresentState;

    explicit Published(PresentState presentState = [](auto&) {}) {
        if (!EventHub::instance()) throw EventHubError("Attempted to register a publisher without an EventHub");
        channel = EventHub::instance()->registerPublisher<EventType>(std::move(presentState));
    }
    Published(const Published&) = delete;
    ~Published() { channel->unregisterPublisher(); }

    void publish(EventType event) const { channel->publishEvent(std::move(event)); }
    void publishState() const { channel->publishState(); }

private:
    std::shared_ptr<EventHubChannel<EventType>> channel;
};

}
