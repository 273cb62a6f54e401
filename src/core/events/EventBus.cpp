#include "core/events/EventBus.h"

#include "core/Failures.h"

namespace Game {

static const ComponentClass<EventBusRef> eventBusRefClass("Qorvane.Core.EventBusRef");

EventBus& eventBus() { return EventBusRef::instance()->eventBus; }

SubscriptionToken EventBus::add(std::type_index type, Object* owner, Callback action) {
    static std::atomic<std::uint64_t> lastToken = 0;  // shared by all buses, so that a token only fits its own bus
    auto subscription = std::make_shared<Subscription>(Subscription{++lastToken, owner, std::move(action)});
    auto& list = subscriptions[type];
    std::erase_if(list, [](auto& each) { return !each->owner; });
    list.push_back(subscription);
    return {subscription->token, type};
}

void EventBus::Unsubscribe(const SubscriptionToken& token) {
    auto list = subscriptions.find(token.eventItemType);
    if (list == subscriptions.end()) return;
    std::erase_if(list->second, [&token](auto& each) {
        if (each->token != token.token) return false;
        each->token = 0;  // tells a delivery that is still running
        return true;
    });
}

void EventBus::Unsubscribe(const Object* owner) {
    for (auto& [type, list] : subscriptions)
        std::erase_if(list, [owner](auto& each) {
            if (each->owner.get() != owner) return false;
            each->token = 0;
            return true;
        });
}

// Calls each subscription once that was there when the delivery began. A subscription that has ended before its turn is
// left out.
void EventBus::deliver(std::type_index type, const EventBase& event) {
    auto list = subscriptions.find(type);
    if (list == subscriptions.end()) return;
    auto present = list->second;
    for (auto subscription = present.rbegin(); subscription != present.rend(); ++subscription) {
        if (!(*subscription)->token || !(*subscription)->owner) continue;
        try {
            (*subscription)->action(event);
        } catch (...) {
            reportFailure(Failure::current());
        }
    }
}

}
