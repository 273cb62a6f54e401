/*
 * Follows events from publishers to subscribers by two ways. The hub collects what is published,
 * from any thread, and delivers it in the frames of the world: a new subscriber is first told the
 * state of the publisher, then the events. The bus calls its subscribers inside Publish. The
 * fixture makes the hub first, because a Published can't be constructed in a world without one.
 * The last test covers the list that queues a pass over its subscribers.
 */
#include "core/events/EventHub.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/CoreFixture.h"
#include "core/events/EventBus.h"
#include "core/events/SubscriptionList.h"
#include "core/tasks/TaskManager.h"

using namespace Game;

namespace {

struct Score : EventHubEvent {
    int strokes = 0;
};
struct Wind : EventHubEvent {
    int speed = 0;
};

struct PublishingService {
    // The hub calls this when a subscriber needs the state. It reads strokes and questions, which
    // are initialised after changed, so it must not be called before construction is complete.
    Published<Score> changed{[this](auto& tell) { ++questions, tell({.strokes = strokes}); }};
    Published<Wind> wind;
    int strokes = 3, questions = 0;
};

// An Object can own subscriptions. They end with it, so a handler that holds this is not called on
// a screen that is gone.
struct Screen : Object {
    std::vector<int> seen;
    auto note() {
        return [this](const Score& event) { seen.push_back(event.strokes); };
    }
};

struct EventHubTest : CoreFixture {
    EventHub& hub = manager<EventHub>();
    Screen screen, other;
};

}

// The way of an event from a worker thread to its subscribers, while game time stands still.
TEST_F(EventHubTest, ASubscriberGetsTheStateThenTheEventsWhateverOthersDo) {
    auto& timer = manager<AutoPromiseTimer>();
    world.time.scale = 0;
    hub.subscribe<Score>(&screen, screen.note());
    // Throws for the state and again for the event, which makes the two entries in reported. The
    // other screen still gets both.
    hub.subscribe<Score>(&other, [](const Score&) { throw std::runtime_error("a broken screen"); });
    // Nobody publishes a Score yet. The subscriber goes on waiting and gets its state in the first
    // frame after the service appears.
    world.frame();
    EXPECT_TRUE(screen.seen.empty());
    PublishingService scores;
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
    Promise<> delivered;
    std::thread([&] {
        Score event{.strokes = 4};
        // Taken before publishing, so that the test can see when the event has been delivered. The
        // worker only hands it over; the handlers run in the next frame.
        delivered = event.dispatchCompleted();
        scores.changed.publish(event);
    }).join();
    EXPECT_TRUE(delivered.isPending());
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{3, 4}));
    EXPECT_TRUE(delivered.isResolved());
    EXPECT_EQ(reported.size(), 2u);
    // With a time scale of 0 the wait can only end by real time: still pending after 0.9 seconds,
    // over after 1.1.
    auto second = timer.WaitFor(1);
    run(0.9);
    EXPECT_TRUE(second.isPending());
    run(0.2);
    EXPECT_TRUE(second.isResolved());
}

TEST_F(EventHubTest, HandlersThatAnswerEachOtherStopAfterFivePasses) {
    Published<Score> score;
    Published<Wind> wind;
    int answers = 0;
    // Each handler causes the event that the other one waits for, which would never end inside one
    // frame. After five passes, with two answers each, the rest is left for the next frame, so the
    // count goes on to 20 without a new event from the test.
    hub.subscribe<Score>(&screen, [&](const Score&) { wind.publish({.speed = ++answers}); });
    hub.subscribe<Wind>(&other, [&](const Wind&) { score.publish({.strokes = ++answers}); });
    world.frame();
    score.publish({});
    world.frame();
    EXPECT_EQ(answers, 10);  // two in each pass
    world.frame();
    EXPECT_EQ(answers, 20);
}

TEST_F(EventHubTest, APublisherWithoutAStateStarvesNobody) {
    bool fails = true;
    // While this throws, the screen remains without a state and is tried again in later frames.
    // Wind must arrive all the same.
    Published<Score> scores{[&](auto& tell) { fails ? throw std::runtime_error("no state") : tell({.strokes = 3}); }};
    Published<Wind> wind;
    int seen = 0;
    hub.subscribe<Score>(&screen, screen.note());
    hub.subscribe<Wind>(&screen, [&](const Wind&) { ++seen; });
    world.frame();
    wind.publish({});
    world.frame();
    EXPECT_EQ(seen, 1);
    fails = false;
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
}

TEST_F(EventHubTest, WhoEndedBeforeTheStateCameCostsNothing) {
    {
        Screen brief;
        hub.subscribe<Score>(&brief, brief.note());
    }
    PublishingService scores;
    world.frame();
    // The publisher isn't even asked when its only subscriber has gone.
    EXPECT_EQ(scores.questions, 0);
}

TEST_F(EventHubTest, FiltersResetsAndRefusals) {
    std::optional<PublishingService> scores(std::in_place);
    hub.subscribe<Score>(&screen, screen.note(), [](const Score& event) { return event.strokes > 3; });
    world.frame();
    // The filter held back the state of 3. A new filter, here none, has the state told again, so
    // the screen gets it now.
    hub.updateFilter<Score>(&screen, nullptr);
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
    // Refused are a second subscription of one owner to the same event, a second publisher of an
    // event in the same hub, and a reset for an owner that has no subscription.
    EXPECT_THROW(hub.subscribe<Score>(&screen, screen.note()), EventHubError);
    EXPECT_THROW(Published<Score>(), EventHubError);
    EXPECT_THROW(hub.resetSubscription<Score>(&other), EventHubError);
    scores.reset();
    world.frame();
    // A new publisher tells its state to subscribers that had already heard the former one, hence
    // the second 3.
    scores.emplace();
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{3, 3}));
    hub.unsubscribe(&screen);
    {
        Screen brief;
        hub.subscribe<Score>(&brief, brief.note());
        // This frame completes the subscription before its owner ends, unlike in the test above
        // where it was still waiting.
        world.frame();
    }
    scores->changed.publish({.strokes = 9});
    world.frame();
    EXPECT_EQ(screen.seen.size(), 2u);
}

// A new subscriber is told one state, several or none. Publishing tells all of them again to everybody.
TEST_F(EventHubTest, AServiceTellsAsMuchStateAsItHas) {
    std::vector<int> holes;
    Published<Score> card{[&](auto& tell) {
        for (int strokes : holes) tell({.strokes = strokes});
    }};
    hub.subscribe<Score>(&screen, screen.note());
    // With no holes the screen is told nothing, yet it counts as informed: the state that other
    // gets later isn't repeated to it.
    world.frame();
    holes = {4, 3};
    hub.subscribe<Score>(&other, other.note());
    world.frame();
    EXPECT_EQ(screen.seen, std::vector<int>());
    EXPECT_EQ(other.seen, (std::vector{4, 3}));
    card.publishState();
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{4, 3}));
}

// After a soft restart the game has a new hub, while somebody may still hold a service of the old one; another game of
// the same process has its own.
TEST_F(EventHubTest, AServiceSpeaksInItsOwnGameOnly) {
    auto old = std::make_unique<PublishingService>();
    // The hub goes with its node, while old still refers to it. The frame lets the destruction
    // take place.
    hub.node().destroy();
    world.frame();
    EventHub& newHub = Node::create("managers").add<EventHub>();
    // A second publisher of Score is allowed although old still lives, as the rule of one
    // publisher holds for each hub.
    auto present = std::make_unique<PublishingService>();
    World elsewhere;
    {
        World::Scope there(elsewhere);
        EXPECT_THROW(PublishingService(), EventHubError);
        Node::create("managers").add<EventHub>();
        PublishingService visitor;
        // The 8 has no hub left to go to and must not slip into the hub of the current world. The
        // 9 stays elsewhere.
        old->changed.publish({.strokes = 8});
        visitor.changed.publish({.strokes = 9});
        // Ending the old service must not sign off the present one, whose 4 still arrives below.
        old.reset();
    }
    newHub.subscribe<Score>(&screen, screen.note());
    world.frame();
    present->changed.publish({.strokes = 4});
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{3, 4}));
}

TEST_F(EventHubTest, TheBusCallsTheNewestFirstAndGoesOnAfterAFailure) {
    struct Shot : EventBase {};
    EventBus& bus = manager<EventBusRef>().eventBus;
    std::string order;
    SubscriptionToken b;
    bus.Subscribe<Shot>(&screen, [&](const Shot&) { order += "a"; });
    b = bus.Subscribe<Shot>(&screen, [&](const Shot&) {
        order += "b";
        // The list changes during the pass: b takes itself out, adds d and fails. The pass still
        // reaches a, and d is first called by the next Publish, as the newest.
        bus.Unsubscribe(b);
        bus.Subscribe<Shot>(&screen, [&](const Shot&) { order += "d"; });
        throw std::runtime_error("b");
    });
    bus.Subscribe<Shot>(&screen, [&](const Shot&) { order += "c"; });
    bus.Publish(Shot());
    EXPECT_EQ(order, "cba");
    bus.Publish(Shot());
    EXPECT_EQ(order, "cbadca");
    EXPECT_EQ(reported.size(), 1u);
    // The type named in the call chooses the subscribers, not the type of the object, so those of
    // Shot hear nothing.
    bus.Publish<EventBase>(Shot());
    EXPECT_EQ(order.size(), 6u);
}

TEST_F(EventHubTest, AQueuedPassReadsTheListWhenItRuns) {
    manager<SubscriptionNotifier>();
    struct Channel : Subscription {
        int heard = 0;
    };
    SubscriptionList<Channel> list;
    auto early = std::make_shared<Channel>(), late = std::make_shared<Channel>();
    list.add(early);
    EXPECT_THROW(list.add(early), std::logic_error);
    // Only queues the pass. By the time the frame runs it, early has left the list and late has
    // joined.
    list.notifySubscribers([](Channel& each) { ++each.heard; });
    list.remove(early);
    list.add(late);
    world.frame();
    EXPECT_EQ(early->heard, 0);
    EXPECT_EQ(late->heard, 1);
}
