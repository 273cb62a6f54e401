#pragma once
#include <deque>
#include <functional>
#include <mutex>
#include <typeindex>
#include <vector>

#include "core/services/SceneBehaviourSingleton.h"

// Carries the state of services to whoever shows or uses it. One publisher for each type of event; publishing queues,
// from any thread, and the main thread delivers once a frame. Who subscribes first gets the publisher's present state.
//
//     class StageService : public EventHubPublisher<StageEvent> {
//         EventHubChannel<StageEvent>& published = EventHub::instance()->registerPublisher<StageEvent>(*this);
//     };
//     EventHub::instance()->subscribe<StageEvent>(this, [this](const StageEvent& event) { show(event.stage); });
namespace Game {

using namespace engine;

struct EventHubEvent {
    virtual ~EventHubEvent() = default;
    // Resolves once every subscriber has been offered the event.
    const Promise<>& dispatchCompleted() const { return dispatchCompletedPromise; }
    void markDispatchCompleted() const { if (dispatchCompletedPromise.isPending()) dispatchCompletedPromise.resolve(); }

private:
    Promise<> dispatchCompletedPromise;
};

template <class EventType>
class EventHubPublisher {
public:
    virtual ~EventHubPublisher() = default;
    // What describes the present state to a new subscriber. The argument is always none: it tells apart the overloads
    // of a class that publishes several types.
    virtual std::vector<EventType> generateInitialStateEvents(const EventType* dummy) = 0;
};

struct EventHubError : std::logic_error { using logic_error::logic_error; };

// What all channels do alike, whatever their type of event.
class EventChannelBase {
public:
    explicit EventChannelBase(std::string eventName) : eventName(std::move(eventName)) {}
    virtual ~EventChannelBase() = default;

    bool update();  // delivers; true when there was something to do
    void removeSubscriber(const Object* subscriber);
    void resetSubscription(const Object* subscriber);  // it gets the initial state again
    void resetSubscriptions();

protected:
    using Event = std::shared_ptr<const EventHubEvent>;
    using Handler = std::function<void(const EventHubEvent&)>;
    using Filter = std::function<bool(const EventHubEvent&)>;
    struct Subscriber {
        Ref<Object> object;
        const Object* identity;
        Handler eventHandler;
        Filter eventFilter;  // none lets everything through
    };
    // Replaced, never changed, so that a delivery may walk the one that it began with.
    using Subscribers = std::shared_ptr<const std::vector<Subscriber>>;

    void publish(Event event);
    void add(Object* subscriber, Handler handler, Filter filter);
    void changeFilter(const Object* subscriber, Filter filter);
    virtual std::vector<Event> initialEvents() = 0;

    std::recursive_mutex mutex;
    bool hasPublisher = false;

private:
    void offer(const Subscriber& subscriber, const EventHubEvent& event);
    void welcome();
    static const Subscriber* find(const Subscribers& list, const Object* subscriber);
    static Subscribers with(const Subscribers& list, Subscriber added);
    static Subscribers without(const Subscribers& list, const Object* subscriber);
    void backToPending(const Object* subscriber, const char* refusal, const Filter* newFilter);

    std::string eventName;
    std::deque<Event> pendingEvents;
    Subscribers pendingSubscribers = std::make_shared<const std::vector<Subscriber>>();
    Subscribers subscribers = pendingSubscribers;
};

template <class EventType>
class EventHubChannel final : public EventChannelBase {
public:
    using EventChannelBase::EventChannelBase;

    void publishEvent(EventType event) { publish(std::make_shared<const EventType>(std::move(event))); }

    void addSubscriber(Object* subscriber, std::function<void(const EventType&)> handler,
                       std::function<bool(const EventType&)> filter) {
        add(
            subscriber,
            [handler = std::move(handler)](const EventHubEvent& event) {
                handler(static_cast<const EventType&>(event));
            },
            erased(std::move(filter)));
    }
    void updateFilter(const Object* subscriber, std::function<bool(const EventType&)> filter) {
        changeFilter(subscriber, erased(std::move(filter)));
    }

    void registerPublisher(EventHubPublisher<EventType>& wanted) {
        std::lock_guard lock(mutex);
        if (publisher) throw EventHubError("Attempted to register multiple publishers");
        publisher = &wanted;
        hasPublisher = true;
    }
    void unregisterPublisher(EventHubPublisher<EventType>& registered) {
        std::lock_guard lock(mutex);
        if (publisher != &registered) throw EventHubError("Attempted to unregister inactive publisher");
        publisher = nullptr;
        hasPublisher = false;
        resetSubscriptions();
    }

private:
    static Filter erased(std::function<bool(const EventType&)> filter) {
        if (!filter) return nullptr;
        return [filter = std::move(filter)](const EventHubEvent& event) {
            return filter(static_cast<const EventType&>(event));
        };
    }
    std::vector<Event> initialEvents() override {
        std::vector<Event> events;
        for (EventType& event : publisher->generateInitialStateEvents(nullptr))
            events.push_back(std::make_shared<const EventType>(std::move(event)));
        return events;
    }
    EventHubPublisher<EventType>* publisher = nullptr;
};

class EventHub : public SceneBehaviourSingleton<EventHub> {
public:
    template <class T>
    EventHubChannel<T>& registerPublisher(EventHubPublisher<T>& publisher) {
        auto& channel = getPubSubChannel<T>();
        channel.registerPublisher(publisher);
        channelsUpdated = true;
        return channel;
    }
    template <class T>
    void unregisterPublisher(EventHubPublisher<T>& publisher) {
        getPubSubChannel<T>().unregisterPublisher(publisher);
        channelsUpdated = true;
    }
    // A destroyed subscriber gets nothing more; to leave earlier, unsubscribe.
    template <class T>
    void subscribe(Object* subscriber, std::type_identity_t<std::function<void(const T&)>> handler,
                   std::type_identity_t<std::function<bool(const T&)>> filter = nullptr) {
        getPubSubChannel<T>().addSubscriber(subscriber, std::move(handler), std::move(filter));
    }
    template <class T>
    void updateFilter(const Object* subscriber, std::type_identity_t<std::function<bool(const T&)>> filter) {
        getPubSubChannel<T>().updateFilter(subscriber, std::move(filter));
    }
    template <class T>
    void resetSubscription(const Object* subscriber) {
        getPubSubChannel<T>().resetSubscription(subscriber);
    }
    template <class T>
    void unsubscribe(const Object* subscriber) {
        getPubSubChannel<T>().removeSubscriber(subscriber);
    }
    void unsubscribe(const Object* subscriber);  // from all types

    void update() override;

private:
    static constexpr int mostPasses = 5;  // handlers that publish to each other go on in the next frame

    template <class T>
    EventHubChannel<T>& getPubSubChannel() {
        std::lock_guard lock(mutex);
        auto& channel = channels[typeid(T)];
        if (!channel) channel = std::make_shared<EventHubChannel<T>>(typeid(T).name());
        return static_cast<EventHubChannel<T>&>(*channel);
    }
    std::vector<std::shared_ptr<EventChannelBase>> currentChannels();

    std::mutex mutex;
    OrderedMap<std::type_index, std::shared_ptr<EventChannelBase>> channels;
    std::vector<std::shared_ptr<EventChannelBase>> channelList;
    std::atomic<bool> channelsUpdated = false;
};

}
