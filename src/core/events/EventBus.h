#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// A bus for things that happen, such as a shot, a gesture or a camera cut. Subscribers run within the publisher's call,
// the newest first.
struct EventBase {
    virtual ~EventBase() = default;
};

struct SubscriptionToken {
    std::uint64_t token = 0;  // 0: no subscription
    std::type_index eventItemType = typeid(void);
    explicit operator bool() const { return token != 0; }
};

// Main thread only.
class EventBus {
public:
    // The subscription ends with its token, or with its owner.
    template <class T>
    SubscriptionToken Subscribe(Object* owner, std::type_identity_t<std::function<void(const T&)>> callback) {
        static_assert(std::is_base_of_v<EventBase, T>);
        if (!callback) throw std::invalid_argument("action");
        return add(typeid(T), owner, [callback = std::move(callback)](const EventBase& event) {
            callback(static_cast<const T&>(event));
        });
    }
    void Unsubscribe(const SubscriptionToken& token);  // an unknown token is ignored
    void Unsubscribe(const Object* owner);             // ends all that it hears
    // Reaches subscribers of exactly the type T, even if the event's own type is derived from it.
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
EventBus& eventBus();

// Fired when the player has left the application, or is back.
struct ApplicationPauseEvent : EventBase {
    std::optional<Duration> durationPaused;  // none when the player leaves; counts until the connection is back
    bool isPaused() const { return !durationPaused; }
};

}
