#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/object/Event.h"
#include "engine/world/World.h"

using namespace engine;

TEST(Event, OneThatNeverComesKeepsNoListenersThatHaveGone) {
    Event<> never;
    Object screen;
    auto picture = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i) {
        never.subscribe(&screen, [picture] {});
        never.unsubscribe(&screen);
    }
    EXPECT_LE(picture.use_count(), 2);
}

TEST(Event, OneThatThrowsKeepsNothingFromTheOthers) {
    Event<int> scored;
    Object screen;
    int sum = 0;
    for (int i = 0; i < 3; ++i) {
        scored.subscribe(&screen, [](int) { throw std::runtime_error("no such row"); });
        scored.subscribe(&screen, [&sum](int points) { sum += points; });
    }
    LogCapture log;
    scored(2);
    EXPECT_EQ(sum, 6);
    EXPECT_EQ(log.count("no such row"), 3);

    World world;
    World::Scope scope(world);
    int reported = 0;
    world.onException = [&](auto&&...) { ++reported; };
    scored(1);
    EXPECT_EQ(sum, 9);
    EXPECT_EQ(reported, 3);
}
