#pragma once
#include <gtest/gtest.h>

#include "WaitFor.h"
#include "core/Failures.h"
#include "core/services/SceneBehaviourSingleton.h"

// A game on a clock that only its frames move, with the managers that a test asks for.
struct CoreFixture : testing::Test {
    CoreFixture() {
        world.part<Game::FailureReports>().fatalException = [this](const engine::Failure& failure) {
            reported.push_back(failure.message());
        };
    }

    template <class T>
    T& manager() {
        if (!T::instance()) managers.add<T>();
        return *T::instance();
    }
    void run(double seconds) {
        for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) world.frame();
    }

    // For work on other threads: steps frames until the promise is settled.
    template <class T>
    void settle(const engine::Promise<T>& promise) {
        EXPECT_TRUE(waitFor([&] { return !promise.isPending(); }, [this] { world.frame(); }));
    }

    std::vector<std::string> reported;
    std::shared_ptr<engine::ManualClock> clock = std::make_shared<engine::ManualClock>();
    engine::World world{{.clock = clock, .usesThreads = false}};  // background work: in the next frame
    engine::World::Scope scope{world};
    engine::Node& managers = engine::Node::create("managers");
};
