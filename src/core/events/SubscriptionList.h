#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// The base of a subscriber's record: its callbacks and what it wants to hear about.
struct Subscription {
    virtual ~Subscription() = default;
};

template <class SubscriptionType>
class Publisher {
public:
    virtual ~Publisher() = default;
    virtual void registerSubscription(std::shared_ptr<SubscriptionType> subscription) = 0;
    virtual void unregisterSubscription(const std::shared_ptr<SubscriptionType>& subscription) = 0;
};

// Runs notifications once a frame instead of within the caller. Notifications that come from these run in the same
// frame.
class SubscriptionNotifier : public SceneBehaviourSingleton<SubscriptionNotifier> {
public:
    void queue(std::function<void()> notification) { pendingNotificationActions.push_back(std::move(notification)); }
    void update() override;

private:
    std::deque<std::function<void()>> pendingNotificationActions;
};

// The subscribers to one thing, each with its own record.
template <class SubscriptionType>
class SubscriptionList {
public:
    using Record = std::shared_ptr<SubscriptionType>;
    using Notification = std::function<void(SubscriptionType&)>;
    using SubscriptionFilter = std::function<bool(const SubscriptionType&)>;

    SubscriptionList() = default;
    SubscriptionList& operator=(SubscriptionList&&) = delete;

    void add(Record subscription) {
        if (contains(subscription)) throw std::logic_error("Attempted to reregister an existing subscription");
        auto changed = std::make_shared<std::vector<Record>>(**current);
        changed->push_back(std::move(subscription));
        *current = std::move(changed);
    }
    void remove(const Record& subscription) {
        if (!contains(subscription))
            throw std::logic_error("Attempted to unregister a subscription which was not registered");
        auto changed = std::make_shared<std::vector<Record>>(**current);
        std::erase(*changed, subscription);
        *current = std::move(changed);
    }
    bool isEmpty() const { return (*current)->empty(); }
    bool hasSubscriber(const SubscriptionFilter& filter) const {
        return std::ranges::any_of(**current, [&](auto& each) { return filter(*each); });
    }

    // Notifies the subscribers on the notifier's turn. Only then is the list read, so it includes those who have joined
    // since, and not those who have left.
    void notifySubscribers(Notification notification) {
        SubscriptionNotifier::instance()->queue([held = current, notification = std::move(notification)] {
            auto present = **held;
            for (auto& subscription : present) notification(*subscription);
        });
    }
    void notifySubscriber(Record subscription, Notification notification) {
        SubscriptionNotifier::instance()->queue(
            [subscription = std::move(subscription), notification = std::move(notification)] {
                notification(*subscription);
            });
    }

private:
    using List = std::shared_ptr<const std::vector<Record>>;
    bool contains(const Record& subscription) const {
        return std::ranges::find(**current, subscription) != (*current)->end();
    }

    // The inner list is replaced and never changed in place. Its holder may outlive this object in a queued
    // notification.
    std::shared_ptr<List> current = std::make_shared<List>(std::make_shared<const std::vector<Record>>());
};

}
