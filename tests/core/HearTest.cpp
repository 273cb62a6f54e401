/*
 * Checks that a listener can sign up through hear for hub events and bus events alike, with or
 * without the managers behind them.
 */
#include "core/events/Hear.h"

#include "core/CoreFixture.h"
#include "core/events/EventHub.h"

using namespace Game;

namespace {

struct Tee : EventHubEvent {
    int hole = 0;
};
struct Putt : EventBase {
    int feet = 0;
};

struct Listener : Object {
    std::vector<int> heard;
    SubscriptionToken token;
    void listen() {
        hear<Tee>(
            this, [this](const Tee& tee) { heard.push_back(tee.hole); }, [](const Tee& tee) { return tee.hole < 10; });
        token = hear<Putt>(this, [this](const Putt& putt) { heard.push_back(putt.feet); });
    }
};

using HearTest = CoreFixture;

}

TEST_F(HearTest, WorksAlsoWhereNobodyTellsAnything) {
    Listener preview, screen;
    preview.listen();
    // Without a bus the token is empty, and the preview isn't signed up later when the managers
    // appear.
    EXPECT_FALSE(preview.token);

    manager<EventHub>();
    manager<EventBusRef>();
    screen.listen();
    Published<Tee> tees;
    world.frame();  // the hub takes in new subscribers
    Putt putt;
    putt.feet = 45;
    eventBus().Publish(putt);
    for (int hole : {9, 10}) tees.publish({.hole = hole});
    world.frame();
    // The putt is heard inside Publish, the tee only in the frame, so 45 comes first. The filter
    // holds back hole 10.
    EXPECT_EQ(screen.heard, (std::vector{45, 9}));
    EXPECT_TRUE(preview.heard.empty());

    eventBus().Unsubscribe(screen.token);
    eventBus().Publish(putt);
    EXPECT_EQ(screen.heard.size(), 2u);
}
