#include "core/events/EventHub.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/CoreFixture.h"
#include "core/events/EventBus.h"
#include "core/events/SubscriptionList.h"
#include "core/tasks/AutoPromiseTimer.h"

using namespace Game;

namespace {

struct Score : EventHubEvent {
    explicit Score(int strokes) : strokes(strokes) {}
    int strokes;
};
struct Wind : EventHubEvent {
    explicit Wind(int speed) : speed(speed) {}
    int speed;
};

struct Scores : Object, EventHubPublisher<Score>, EventHubPublisher<Wind> {
    std::vector<Score> generateInitialStateEvents(const Score*) override {
        ++questions;
        if (fails) throw std::runtime_error("no state");
        return {Score(strokes)};
    }
    std::vector<Wind> generateInitialStateEvents(const Wind*) override { return {}; }
    int strokes = 3, questions = 0;
    bool fails = false;
};

struct Screen : Object {
    std::vector<int> seen;
    auto note() { return [this](const Score& event) { seen.push_back(event.strokes); }; }
};

struct EventHubTest : CoreFixture {
    EventHub& hub = manager<EventHub>();
    Scores scores;
    Screen screen, other;
};

}

// The way of an event from a worker thread to its subscribers, while game time stands still.
TEST_F(EventHubTest, ASubscriberGetsTheStateThenTheEventsWhateverOthersDo) {
    auto& timer = manager<AutoPromiseTimer>();
    world.time.scale = 0;
    hub.subscribe<Score>(&screen, screen.note());
    hub.subscribe<Score>(&other, [](const Score&) { throw std::runtime_error("a broken screen"); });
    world.frame();
    EXPECT_TRUE(screen.seen.empty());
    auto& channel = hub.registerPublisher<Score>(scores);
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
    Promise<> delivered;
    std::thread([&] {
        Score event(4);
        delivered = event.dispatchCompleted();
        channel.publishEvent(event);
    }).join();
    EXPECT_TRUE(delivered.isPending());
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{3, 4}));
    EXPECT_TRUE(delivered.isResolved());
    EXPECT_EQ(reported.size(), 2u);
    auto second = timer.WaitFor(1);
    run(0.9);
    EXPECT_TRUE(second.isPending());
    run(0.2);
    EXPECT_TRUE(second.isResolved());
}

TEST_F(EventHubTest, HandlersThatAnswerEachOtherStopAfterFivePasses) {
    auto& scoreChannel = hub.registerPublisher<Score>(scores);
    auto& windChannel = hub.registerPublisher<Wind>(scores);
    int answers = 0;
    hub.subscribe<Score>(&screen, [&](const Score&) { windChannel.publishEvent(Wind(++answers)); });
    hub.subscribe<Wind>(&other, [&](const Wind&) { scoreChannel.publishEvent(Score(++answers)); });
    world.frame();
    answers = 0;
    scoreChannel.publishEvent(Score(1));
    world.frame();
    EXPECT_EQ(answers, 10);  // two in each pass
    world.frame();
    EXPECT_EQ(answers, 20);
}

TEST_F(EventHubTest, APublisherWithoutAStateStarvesNobody) {
    scores.fails = true;
    hub.registerPublisher<Score>(scores);
    auto& wind = hub.registerPublisher<Wind>(scores);
    int seen = 0;
    hub.subscribe<Score>(&screen, screen.note());
    hub.subscribe<Wind>(&screen, [&](const Wind&) { ++seen; });
    world.frame();
    wind.publishEvent(Wind(1));
    world.frame();
    EXPECT_EQ(seen, 1);
    scores.fails = false;
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
}

TEST_F(EventHubTest, WhoEndedBeforeTheStateCameCostsNothing) {
    {
        Screen brief;
        hub.subscribe<Score>(&brief, brief.note());
    }
    hub.registerPublisher<Score>(scores);
    world.frame();
    EXPECT_EQ(scores.questions, 0);
}

TEST_F(EventHubTest, FiltersResetsAndRefusals) {
    auto& channel = hub.registerPublisher<Score>(scores);
    hub.subscribe<Score>(&screen, screen.note(), [](const Score& event) { return event.strokes > 3; });
    world.frame();
    hub.updateFilter<Score>(&screen, nullptr);
    world.frame();
    EXPECT_EQ(screen.seen, std::vector{3});
    EXPECT_THROW(hub.subscribe<Score>(&screen, screen.note()), EventHubError);
    EXPECT_THROW(hub.registerPublisher<Score>(scores), EventHubError);
    EXPECT_THROW(hub.resetSubscription<Score>(&other), EventHubError);
    hub.unregisterPublisher<Score>(scores);
    world.frame();
    hub.registerPublisher<Score>(scores);
    world.frame();
    EXPECT_EQ(screen.seen, (std::vector{3, 3}));
    hub.unsubscribe(&screen);
    {
        Screen brief;
        hub.subscribe<Score>(&brief, brief.note());
        world.frame();
    }
    channel.publishEvent(Score(9));
    world.frame();
    EXPECT_EQ(screen.seen.size(), 2u);
}

TEST_F(EventHubTest, TheBusCallsTheNewestFirstAndGoesOnAfterAFailure) {
    struct Shot : EventBase {};
    EventBus& bus = manager<EventBusRef>().eventBus;
    std::string order;
    SubscriptionToken b;
    bus.Subscribe<Shot>(&screen, [&](const Shot&) { order += "a"; });
    b = bus.Subscribe<Shot>(&screen, [&](const Shot&) {
        order += "b";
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
    bus.Publish<EventBase>(Shot());
    EXPECT_EQ(order.size(), 6u);
}

TEST_F(EventHubTest, AQueuedPassReadsTheListWhenItRuns) {
    manager<SubscriptionNotifier>();
    struct Channel : Subscription { int heard = 0; };
    SubscriptionList<Channel> list;
    auto early = std::make_shared<Channel>(), late = std::make_shared<Channel>();
    list.add(early);
    EXPECT_THROW(list.add(early), std::logic_error);
    list.notifySubscribers([](Channel& each) { ++each.heard; });
    list.remove(early);
    list.add(late);
    world.frame();
    EXPECT_EQ(early->heard, 0);
    EXPECT_EQ(late->heard, 1);
}
