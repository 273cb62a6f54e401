#pragma once
#include "core/events/EventHub.h"

namespace Game {

// An event that a service tells the rest of the game: one line in the service, which is then its only publisher.
//
//     Published<StageClaimedEvent> claimed;                                           // for who listens at that moment
//     Published<StageEvent> changed{[this](auto& tell) { tell({.stage = stage}); }};  // what a new subscriber hears
//
//     claimed.publish({.grants = grants});  // from any thread
//     changed.publishState();               // what a new subscriber hears, now to all
//
// A new subscriber may be told one event, several, or none as long as there is no state. Made after the EventHub, as
// services are; it lets go when the service ends, and is silent once the hub is gone.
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
