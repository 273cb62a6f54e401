#include "core/time/TimingManager.h"

#include "core/CoreFixture.h"

using namespace Game;

// A player who puts the game aside while it starts does not make the start longer.
TEST_F(CoreFixture, LoadTimesLeaveOutThePauses) {
    TimingManager::split("before anybody measures");
    TimingManager::reset();
    clock->advance(1.5);
    TimingManager::split("configuration");
    TimingManager::pause();
    clock->advance(40);
    TimingManager::resume();
    clock->advance(0.25);
    auto times = TimingManager::stop("stop");
    ASSERT_TRUE(times);
    std::vector<std::string> told;
    for (auto& each : times->results)
        told.push_back(each.what + " " + std::to_string(each.miliseconds) + " " + std::to_string(each.split));
    EXPECT_EQ(told, (std::vector<std::string>{"configuration 1500 1500", "stop 1750 250"}));
    EXPECT_FALSE(TimingManager::stop("stop"));
}
