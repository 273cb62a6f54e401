/*
 * Queues events per channel and hands them to subscribers when the hub updates. A channel keeps
 * two lists: new subscribers wait in `pendingSubscribers` until `welcome` has given them the
 * publisher's state, and then move to `subscribers`, which get the queued events. Changing a
 * filter or resetting a subscription sends a subscriber back to the first list. The channel's
 * mutex guards the queue and both lists, and is recursive because handlers run under it and may
 * call the channel again.
 */
#include "core/events/EventHub.h"

#include "core/Failures.h"

namespace Game {

static const ComponentClass<EventHub> eventHubClass("Qorvane.Core.EventHub.EventHub");

void EventHubEvent::markDispatchCompleted() const { dispatchCompletedPromise.resolveIfPending(); }

// Both lists may start as the same empty vector, since a change puts a new vector in place of the
// old one.
EventChannelBase::EventChannelBase(std::string eventName)
    : eventName(std::move(eventName)),
      pendingSubscribers(std::make_shared<const std::vector<Subscriber>>()),
      subscribers(pendingSubscribers) {}
EventChannelBase::~EventChannelBase() = default;

const EventChannelBase::Subscriber* EventChannelBase::find(const Subscribers& list, const Object* subscriber) {
    for (const Subscriber& each : *list)
        if (each.identity == subscriber && each.object) return &each;  // another object may have this address by now
    return nullptr;
}

// Also drops subscribers that are destroyed. As `add` refuses null, passing null removes only
// those.
EventChannelBase::Subscribers EventChannelBase::without(const Subscribers& list, const Object* subscriber) {
    auto changed = std::make_shared<std::vector<Subscriber>>(*list);
    std::erase_if(*changed, [subscriber](auto& each) { return each.identity == subscriber || !each.object; });
    return changed;
}

// Removes an older entry of the same subscriber first, so it stands in the list once, at the end.
EventChannelBase::Subscribers EventChannelBase::with(const Subscribers& list, Subscriber added) {
    auto changed = std::make_shared<std::vector<Subscriber>>(*without(list, added.identity));
    changed->push_back(std::move(added));
    return changed;
}

void EventChannelBase::publish(Event event) {
    std::lock_guard lock(mutex);
    pendingEvents.push_back(std::move(event));
}

void EventChannelBase::publishState() {
    std::lock_guard lock(mutex);
    presentState([this](Event event) { pendingEvents.push_back(std::move(event)); });
}

void EventChannelBase::addPublisher(std::function<void(const Tell&)> state) {
    std::lock_guard lock(mutex);
    if (presentState) throw EventHubError("Attempted to register multiple publishers");
    presentState = std::move(state);
}

// Subscribers go back to pending, so a later publisher welcomes them with its own state. Events
// still queued find no active subscriber.
void EventChannelBase::unregisterPublisher() {
    std::lock_guard lock(mutex);
    presentState = nullptr;
    resetSubscriptions();
}

void EventChannelBase::add(Object* subscriber, Handler handler, Filter filter) {
    std::lock_guard lock(mutex);
    if (!subscriber || !subscriber->isAlive())
        throw EventHubError("Attempted to register null subscriber for EventType=" + eventName);
    if (find(pendingSubscribers, subscriber) || find(subscribers, subscriber))
        throw EventHubError(std::string("Attempted to register duplicate subscription: Subscriber=") +
                            typeid(*subscriber).name() + " for EventType=" + eventName);
    // The subscriber is given twice: as a reference that tells whether it still lives, and as a
    // plain address for comparison.
    pendingSubscribers = with(pendingSubscribers, {subscriber, subscriber, std::move(handler), std::move(filter)});
}

void EventChannelBase::backToPending(const Object* subscriber, const char* refusal, const Filter* newFilter) {
    std::lock_guard lock(mutex);
    const Subscriber* pending = find(pendingSubscribers, subscriber);
    const Subscriber* known = pending ? pending : find(subscribers, subscriber);
    if (!known) throw EventHubError(refusal);
    // A copy, because `known` points into a list that may be released by the replacements below.
    Subscriber changed = *known;
    if (newFilter) changed.eventFilter = *newFilter;
    if (!pending) subscribers = without(subscribers, subscriber);
    pendingSubscribers = with(pendingSubscribers, std::move(changed));
}

// The subscriber becomes pending again, so it gets the current state through the new filter.
void EventChannelBase::changeFilter(const Object* subscriber, Filter filter) {
    backToPending(subscriber, "Attempted to update filter for unknown subscriber", &filter);
}

void EventChannelBase::resetSubscription(const Object* subscriber) {
    backToPending(subscriber, "Attempted to reset subscription for unknown subscriber", nullptr);
}

void EventChannelBase::removeSubscriber(const Object* subscriber) {
    std::lock_guard lock(mutex);
    if (find(pendingSubscribers, subscriber)) pendingSubscribers = without(pendingSubscribers, subscriber);
    if (find(subscribers, subscriber)) subscribers = without(subscribers, subscriber);
}

void EventChannelBase::resetSubscriptions() {
    std::lock_guard lock(mutex);
    Subscribers active = std::exchange(subscribers, std::make_shared<const std::vector<Subscriber>>());
    for (const Subscriber& each : *active)
        if (each.object) pendingSubscribers = with(pendingSubscribers, each);
}

// A subscriber that throws must keep neither the event from the others, nor the publisher waiting.
void EventChannelBase::offer(const Subscriber& subscriber, const EventHubEvent& event) {
    if (!subscriber.object) return;
    try {
        // The filter runs inside the try as well; if it throws, the failure is reported and the
        // handler is not called.
        if (!subscriber.eventFilter || subscriber.eventFilter(event)) subscriber.eventHandler(event);
    } catch (...) {
        reportFailure(Failure::current());
    }
}

bool EventChannelBase::update() {
    std::lock_guard lock(mutex);
    bool didWork = !pendingEvents.empty();
    // Handlers may publish to this channel meanwhile, so the queue is checked anew for each event.
    while (!pendingEvents.empty()) {
        Event event = std::move(pendingEvents.front());
        pendingEvents.pop_front();
        // Holds the list for this one event. A subscriber removed by another's handler may still
        // get this event, but not the next.
        Subscribers present = subscribers;
        for (const Subscriber& subscriber : *present) offer(subscriber, *event);
        event->markDispatchCompleted();
    }
    // `welcome` skips destroyed subscribers without removing them, so a list of nothing else would
    // never empty and would count as work each time.
    if (std::ranges::any_of(*pendingSubscribers, [](auto& each) { return !each.object; }))
        pendingSubscribers = without(pendingSubscribers, nullptr);
    // Without a publisher there is no state to give, so new subscribers keep waiting.
    if (!presentState || pendingSubscribers->empty()) return didWork;
    try {
        welcome();
        return true;
    } catch (...) {  // a publisher failed to give its state: they stay pending, and this counts as no work
        reportFailure(Failure::current());
        return didWork;
    }
}

void EventChannelBase::welcome() {
    Subscribers arriving = pendingSubscribers;
    std::vector<Event> events;
    // Collects the whole state before anyone hears it, so that a publisher that throws halfway
    // leaves no subscriber with a part of it.
    presentState([&events](Event event) { events.push_back(std::move(event)); });
    for (const Subscriber& subscriber : *arriving) {
        for (const Event& event : events) offer(subscriber, *event);
        // The subscriber's own handler may have unsubscribed, or asked for the state anew.
        const Subscriber* still = find(pendingSubscribers, subscriber.identity);
        if (!still) continue;
        // Takes the entry from the current list, which has the new filter if the handler changed
        // it. This must come before the removal below, because `still` points into the pending
        // list.
        subscribers = with(subscribers, *still);
        pendingSubscribers = without(pendingSubscribers, subscriber.identity);
    }
}

// Returns a copy so that the hub's mutex is free again while channels work. It is not recursive,
// and a handler that subscribes needs it.
std::vector<std::shared_ptr<EventChannelBase>> EventHub::currentChannels() {
    std::lock_guard lock(mutex);
    std::vector<std::shared_ptr<EventChannelBase>> all;
    for (auto& [type, channel] : channels) all.push_back(channel);
    return all;
}

void EventHub::unsubscribe(const Object* subscriber) {
    for (auto& channel : currentChannels()) channel->removeSubscriber(subscriber);
}

void EventHub::update() {
    // Further passes deliver in the same frame what handlers publish to channels already walked.
    // If a handler of the second channel publishes to the first, pass two delivers it. A pass
    // without work ends the loop.
    for (int pass = 0, didWork = true; didWork && pass < mostPasses; ++pass) {
        // The flag is cleared before the channels are read, so a publisher that registers in
        // between sets it again and is seen on a later pass.
        if (channelsUpdated.exchange(false)) channelList = currentChannels();
        didWork = false;
        auto walked = channelList;  // a copy, because a handler may register a publisher
        for (auto& channel : walked) didWork |= channel->update();
    }
}

}
