#pragma once
#include "core/publisher/SingletonSceneBehaviour.h"
#include "engine/describe/Json.h"
#include "engine/log/Log.h"
#include "engine/object/Object.h"
#include "engine/world/Node.h"
#include "engine/world/World.h"

namespace Tarnwick {

// A part of the publisher's library, which its telemetry and advertising code uses. The game has its own events and
// services.
using namespace engine;

// Calls subscribers by key. A subscriber listens to single keys, or to all keys with one callback. It may be used from
// any thread, and callbacks run on the publishing thread. Subscriptions that change during a publication count from the
// next one on.
template <class E, class... Args>
class EventDispatcher {
public:
    using Callback = std::function<void(const E& evt, const Args&... args)>;

    // Subscribes to every event. This ends the subscriber's subscriptions to single events. A second callback is
    // ignored.
    void AddSubscriber(Object* subscriber, Callback callback) {
        std::lock_guard lock(mutex);
        if (place(subscriber, std::nullopt)) return;
        change([&](List& list) {
            std::erase_if(list, [=](auto& each) { return each.identity == subscriber; });
            list.push_back({std::nullopt, subscriber, checked(subscriber), std::move(callback)});
        });
    }
    // Subscribes to one event. A second callback replaces the first.
    void AddSubscriber(const E& evt, Object* subscriber, Callback callback) {
        std::lock_guard lock(mutex);
        if (place(subscriber, std::nullopt))
            return logInfo(
                "Unable to subscribe a subscriber for a specific event because it is subscribing all events!");
        change([&](List& list) {
            if (auto at = place(subscriber, evt))
                list[*at].callback = std::move(callback);
            else
                list.push_back({evt, subscriber, checked(subscriber), std::move(callback)});
        });
    }
    void RemoveSubscriber(const Object* subscriber) {
        std::lock_guard lock(mutex);
        change([=](List& list) { std::erase_if(list, [=](auto& each) { return each.identity == subscriber; }); });
    }
    void RemoveSubscriber(const E& evt, const Object* subscriber) {
        std::lock_guard lock(mutex);
        if (place(subscriber, std::nullopt))
            return logWarning(
                "Unable to unsubscribe a subscriber from a specific event because it is subscribing all events!");
        change([&](List& list) {
            std::erase_if(list, [&](auto& each) { return each.identity == subscriber && each.evt == evt; });
        });
    }
    void RemoveAllSubscribers() {
        std::lock_guard lock(mutex);
        subscriptions = std::make_shared<const List>();
    }

    // Calls the event's own subscribers first, then those of every event. If one throws, this is logged and the others
    // are still called.
    void Publish(const E& evt, const Args&... args) {
        std::unique_lock lock(mutex);
        auto present = subscriptions;
        lock.unlock();
        for (bool isForAll : {false, true})
            for (const Subscription& each : *present) {
                if (each.evt.has_value() == isForAll || (each.evt && *each.evt != evt) || !each.subscriber) continue;
                try {
                    each.callback(evt, args...);
                } catch (...) {
                    logError("exception in an event's callback: " + Failure::current().message());
                }
            }
    }

private:
    struct Subscription {
        std::optional<E> evt;  // none: subscribed to every event
        const Object* identity;
        Ref<Object> subscriber;
        Callback callback;
    };
    using List = std::vector<Subscription>;

    static Object* checked(Object* subscriber) {
        if (!subscriber) throw std::invalid_argument("subscriber");
        return subscriber;
    }
    std::optional<std::size_t> place(const Object* subscriber, const std::optional<E>& evt) const {
        for (std::size_t i = 0; i < subscriptions->size(); ++i) {
            const Subscription& each = (*subscriptions)[i];
            if (each.identity == subscriber && each.subscriber && each.evt == evt) return i;
        }
        return std::nullopt;
    }
    // The list is replaced and never changed, so that a running publication can finish with the old one.
    void change(auto edit) {
        auto changed = std::make_shared<List>(*subscriptions);
        edit(*changed);
        std::erase_if(*changed, [](auto& each) { return !each.subscriber; });
        subscriptions = std::move(changed);
    }

    std::mutex mutex;
    std::shared_ptr<const List> subscriptions = std::make_shared<const List>();
};

// The dispatcher that all parts of the publisher's library share. Its events have a name and one record.
using GlobalEventDispatcher = EventDispatcher<std::string, Json>;
inline GlobalEventDispatcher& GlobalInstance() { return World::current().part<GlobalEventDispatcher>(); }

// Calls methods by name on the components of other nodes. Targets that are added or removed during a call count from
// the next call on.
class Signal {
public:
    void AddTarget(Node& sceneNode, std::string method) { targets.push_back({&sceneNode, std::move(method)}); }
    void RemoveTarget(const Node& sceneNode) {
        std::erase_if(targets, [&](auto& each) { return each.sceneNode == &sceneNode; });
    }
    void RemoveTarget(const Node& sceneNode, std::string_view method) {
        std::erase_if(targets, [&](auto& each) { return each.sceneNode == &sceneNode && each.method == method; });
    }
    void RemoveAllTargets() { targets.clear(); }

    void Invoke(const auto&... value) const {  // takes one value at most
        for (auto& [sceneNode, method] : std::vector(targets))
            if (sceneNode) sceneNode->send(method, value...);
    }

private:
    struct SignalTarget {
        Ref<Node> sceneNode;
        std::string method;
    };
    std::vector<SignalTarget> targets;
};

class ApplicationEvents : public SingletonSceneBehaviour<ApplicationEvents> {
public:
    Event<bool> Focused;  // true if the application has the focus now
    Event<bool> Paused;
    Event<> Quitting;
    bool isQuitting = false;

    void applicationFocused(bool hasFocus) override { Focused(hasFocus); }
    void applicationPaused(bool isPaused) override { Paused(isPaused); }
    void applicationQuits() override {
        isQuitting = true;
        Quitting();
    }
};

}
