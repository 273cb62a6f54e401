#pragma once
#include <functional>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "core/services/SceneBehaviourSingleton.h"

// For what happens: a shot, a gesture, a camera cut. Subscribers run inside the publisher's call, the newest first.
namespace Game {

struct EventBase {
    virtual ~EventBase() = default;
};

struct SubscriptionToken {
    std::uint64_t token = 0;  // 0 is none
    std::type_index eventItemType = typeid(void);
    explicit operator bool() const { return token != 0; }
};

// Main thread only.
class EventBus {
public:
    // Ends with the token, or with its owner.
    template <class T>
    SubscriptionToken Subscribe(Object* owner, std::type_identity_t<std::function<void(const T&)>> callback) {
        static_assert(std::is_base_of_v<EventBase, T>);
        if (!callback) throw std::invalid_argument("action");
        return add(typeid(T), owner, [callback = std::move(callback)](const EventBase& event) {
            callback(static_cast<const T&>(event));
        });
    }
    void Unsubscribe(const SubscriptionToken& token);  // an unknown one is ignored
    // Reaches the subscriptions of the type named here, not those of the event's own type below it.
    template <class T>
    void Publish(const T& eventItem) {
        deliver(typeid(T), eventItem);
    }

private:
    using Callback = std::function<void(const EventBase&)>;
    struct Subscription {
        std::uint64_t token;
        Ref<Object> owner;
        Callback action;
    };
    SubscriptionToken add(std::type_index type, Object* owner, Callback action);
    void deliver(std::type_index type, const EventBase& event);

    std::unordered_map<std::type_index, std::vector<std::shared_ptr<Subscription>>> subscriptions;
};

class EventBusRef : public SceneBehaviourSingleton<EventBusRef> {
public:
    EventBus eventBus;
};

// The one bus of this game.
inline EventBus& eventBus() { return EventBusRef::instance()->eventBus; }

}
