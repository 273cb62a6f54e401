#pragma once
#include "core/services/SceneBehaviourSingleton.h"

namespace Game {

// Carries the state of services to the code that shows or uses it. Each type of event has one publisher, a member
// `Published`. Events may be published from any thread; they are queued, and the main thread delivers them once a
// frame. A new subscriber first gets the publisher's current state.
//
//     EventHub::instance()->subscribe<StageEvent>(this, [this](const StageEvent& event) { show(event.stage); });

// The base of all events here. Events need no constructor: `StageEvent{.stage = stage}`.
struct EventHubEvent {
    // Resolves once the event has been delivered to every subscriber.
    const Promise<>& dispatchCompleted() const { return dispatchCompletedPromise; }
    void markDispatchCompleted() const;

private:
    Promise<> dispatchCompletedPromise;
};

struct EventHubError : std::logic_error {
    using logic_error::logic_error;
};

// The part of a channel that does not depend on the type of its events.
class EventChannelBase {
public:
    explicit EventChannelBase(std::string eventName);
    virtual ~EventChannelBase();

    bool update();  // delivers waiting events; true if there were any
    void removeSubscriber(const Object* subscriber);
    void resetSubscription(const Object* subscriber);  // gives it the initial state again
    void resetSubscriptions();

    void publishState();  // sends the current state to all subscribers
    void unregisterPublisher();

protected:
    using Event = std::shared_ptr<const EventHubEvent>;
    using Tell = std::function<void(Event)>;
    using Handler = std::function<void(const EventHubEvent&)>;
    using Filter = std::function<bool(const EventHubEvent&)>;
    struct Subscriber {
        Ref<Object> object;
        const Object* identity;
        Handler eventHandler;
        Filter eventFilter;  // without a filter it gets everything
    };
    // The list is replaced and never changed, so that a running delivery can finish with the old one.
    using Subscribers = std::shared_ptr<const std::vector<Subscriber>>;

    void publish(Event event);
    void add(Object* subscriber, Handler handler, Filter filter);
    void changeFilter(const Object* subscriber, Filter filter);
    void addPublisher(std::function<void(const Tell&)> state);

private:
    void offer(const Subscriber& subscriber, const EventHubEvent& event);
    void welcome();
    static const Subscriber* find(const Subscribers& list, const Object* subscriber);
    static Subscribers with(const Subscribers& list, Subscriber added);
    static Subscribers without(const Subscribers& list, const Object* subscriber);
    void backToPending(const Object* subscriber, const char* refusal, const Filter* newFilter);

    std::recursive_mutex mutex;
    std::string eventName;
    std::function<void(const Tell&)> presentState;  // set by the publisher; empty without one
    std::deque<Event> pendingEvents;
    Subscribers pendingSubscribers, subscribers;  // never none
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

    // A publisher's function that describes its current state. It calls `tell` with any number of events.
    using PresentState = std::function<void(const std::function<void(EventType)>& tell)>;
    void registerPublisher(PresentState state) {
        addPublisher([state = std::move(state)](const Tell& tell) {
            state([&tell](EventType event) { tell(std::make_shared<const EventType>(std::move(event))); });
        });
    }

private:
    static Filter erased(std::function<bool(const EventType&)> filter) {
        if (!filter) return nullptr;
        return [filter = std::move(filter)](const EventHubEvent& event) {
            return filter(static_cast<const EventType&>(event));
        };
    }
};

class EventHub : public SceneBehaviourSingleton<EventHub> {
public:
    // Registers the publisher of T. A member Published<T> does this by itself, and also unregisters.
    template <class T>
    std::shared_ptr<EventHubChannel<T>> registerPublisher(typename EventHubChannel<T>::PresentState presentState) {
        auto channel = getPubSubChannel<T>();
        channel->registerPublisher(std::move(presentState));
        channelsUpdated = true;
        return channel;
    }
    // A destroyed subscriber gets no more events. To stop earlier, call `unsubscribe`.
    template <class T>
    void subscribe(Object* subscriber, std::type_identity_t<std::function<void(const T&)>> handler,
                   std::type_identity_t<std::function<bool(const T&)>> filter = nullptr) {
        getPubSubChannel<T>()->addSubscriber(subscriber, std::move(handler), std::move(filter));
    }
    template <class T>
    void updateFilter(const Object* subscriber, std::type_identity_t<std::function<bool(const T&)>> filter) {
        getPubSubChannel<T>()->updateFilter(subscriber, std::move(filter));
    }
    template <class T>
    void resetSubscription(const Object* subscriber) {
        getPubSubChannel<T>()->resetSubscription(subscriber);
    }
    template <class T>
    void unsubscribe(const Object* subscriber) {
        getPubSubChannel<T>()->removeSubscriber(subscriber);
    }
    void unsubscribe(const Object* subscriber);  // ends its subscriptions to all types

    void update() override;

private:
    static constexpr int mostPasses = 5;  // handlers that keep publishing to each other go on in the next frame

    template <class T>
    std::shared_ptr<EventHubChannel<T>> getPubSubChannel() {
        std::lock_guard lock(mutex);
        auto& channel = channels[typeid(T)];
        if (!channel) channel = std::make_shared<EventHubChannel<T>>(typeid(T).name());
        return std::static_pointer_cast<EventHubChannel<T>>(channel);
    }
    std::vector<std::shared_ptr<EventChannelBase>> currentChannels();

    std::mutex mutex;
    OrderedMap<std::type_index, std::shared_ptr<EventChannelBase>> channels;
    std::vector<std::shared_ptr<EventChannelBase>> channelList;
    std::atomic<bool> channelsUpdated = false;
};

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
    Published& operator=(Published&&) = delete;
    ~Published() { channel->unregisterPublisher(); }

    void publish(EventType event) const { channel->publishEvent(std::move(event)); }
    void publishState() const { channel->publishState(); }

private:
    std::shared_ptr<EventHubChannel<EventType>> channel;
};

}
