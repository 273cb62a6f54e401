/*
 * Runs a SimulationManager through whole frames of a Range's world and checks which shots and
 * iterables have moved on, finished or been dropped. The fixture gives a test its range, manager
 * and log capture, and its helper queues a shot. The frame does the stepping, so expectations
 * stand between frames. The last test builds its own range, because it needs a clock whose time it
 * can count.
 */
#include "physics/simulation/SimulationManager.h"

#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "physics/Range.h"
#include "physics/simulation/ShotRecorder.h"

using namespace Game;

namespace {

// Each look at it takes a tenth of a millisecond.
struct SlowClock final : Clock {
    Instant utc() const override { return {}; }
    // Time depends only on how often it was asked for: after 80 looks 8 ms have passed, on a fast
    // machine as on a slow one.
    double monotonic() const override { return looks++ * 1e-4; }
    mutable int looks = 0;
};

struct Search final : IIterable {
    explicit Search(std::function<void(Search&)> work) : work(std::move(work)) {}
    // The count rises before the work runs, so work sees 1 at its first call and a step that
    // throws is counted too.
    void iterate() override { ++count, work(*this); }
    bool isComplete() const override { return isDone; }
    std::function<void(Search&)> work;
    int count = 0;
    bool isDone = false;
};

struct SimulationManagerTest : testing::Test {
    Range range;
    SimulationManager& manager = Node::create("manager").add<SimulationManager>();
    LogCapture log;
    Object owner;
    SimulationManagerTest() { range.addGround("Green"); }

    std::shared_ptr<BallSimulation> start(ClubType club = ClubType::Wedge, const Vec3& from = {0, 0.0843f, 0}) {
        BallSimConfig config = BallSimConfig::createDefault();
        config.type = club == ClubType::Putter ? BallSimType::Putt : BallSimType::Full;
        return manager.simulate("test", config, range.setup(club), from, range.hole);
    }
};

}

TEST_F(SimulationManagerTest, OneThatThrowsHoldsUpNobody) {
    auto lost = start(ClubType::Putter, {0, 500, 0});  // no ground within reach
    int completed = 0;
    lost->onComplete.subscribe(&owner, [&](BallSimulation&) { ++completed; });
    auto broken = std::make_shared<Search>([](Search&) { throw std::runtime_error("no idea"); });
    manager.addIterable(broken);
    // Done at its fortieth step. One frame has to be enough for that, although the iterable
    // registered before it throws.
    auto other = std::make_shared<Search>([](Search& search) { search.isDone = search.count == 40; });
    manager.addIterable(other);
    auto shot = start();
    range.world.frame();
    EXPECT_TRUE(shot->isSettled());
    EXPECT_TRUE(other->isComplete());
    EXPECT_EQ(broken->count, 1);  // once a frame
    EXPECT_TRUE(log.contains("Couldn't find ground in a putt?!") && log.contains("no idea"));
    // The putt without ground fails in the first frame, but its completion is told only in the
    // second.
    EXPECT_EQ(completed, 0);
    range.world.frame();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(broken->count, 2);
    // What has completed leaves the list, while throwing does not unregister: broken is the one
    // that remains.
    EXPECT_EQ(manager.registeredIterables().size(), 1u);
}

TEST_F(SimulationManagerTest, CallbacksMayStartAndCancelOthers) {
    std::vector<std::shared_ptr<BallSimulation>> shots;
    int completed = 0;
    for (int i = 0; i < 4; ++i) {
        shots.push_back(start());
        shots.back()->onComplete.subscribe(&owner, [&](BallSimulation&) { ++completed; });
    }
    shots[3]->onFinalized.subscribe(&owner, [&](BallSimulation&) {  // the last one is stepped first
        manager.cancelSim(shots[1].get());
        shots.push_back(start());
    });
    shots[2]->onFinalized.subscribe(&owner, [&](BallSimulation&) { manager.cancelAll(); });
    // Shot 3 ends first, cancels 1 and starts the one at index 4. Shot 2 ends next and cancels
    // what is left, 0 and 4. So two complete and three never settle.
    range.world.frame();
    EXPECT_EQ(completed, 2);
    EXPECT_FALSE(shots[0]->isSettled() || shots[1]->isSettled() || shots[4]->isSettled());
    range.world.frame();
    EXPECT_EQ(completed, 2);
    EXPECT_TRUE(manager.registeredSimulations().empty());
}

TEST_F(SimulationManagerTest, ImmediateOnesRunToTheEndAndStayUnregistered) {
    BallSimConfig config = BallSimConfig::createDefault();
    int collisions = 0;
    ShotRecorder recorder(0.1f);
    auto sim =
        manager.simulateImmediately("preview", config, range.setup(ClubType::Wedge), {0, 0.0843f, 0}, range.hole,
                                    &recorder, [&](BallSimulation&, const BallSimulationCollide&) { ++collisions; });
    EXPECT_TRUE(sim->isSettled());
    EXPECT_GT(collisions, 1);
    // The recorder and the callback must have been told of the same collisions.
    EXPECT_EQ(recorder.replay->getCollisionCount(), collisions);
    EXPECT_EQ(config.speed, SimSpeed::Blocking);
    EXPECT_TRUE(manager.registeredSimulations().empty());
}

TEST(SimulationManager, StaysWithinItsMillisecondsAndHoldsAtZero) {
    auto clock = std::make_shared<SlowClock>();
    Range range(clock);
    range.addGround("Green");
    auto& manager = Node::create("manager").add<SimulationManager>();
    // It is never done, so only the time budget can end its turn in a frame.
    auto endless = std::make_shared<Search>([](Search&) {});
    manager.addIterable(endless);
    for (int i = 0; i < 10; ++i)
        manager.simulate("test", BallSimConfig::createDefault(), range.setup(ClubType::Driver), {0, 0.0843f, 0},
                         range.hole);
    for (int frame = 0; frame < 20; ++frame) {
        int before = clock->looks, steps = endless->count;
        range.world.frame();
        // Looks times 0.1 are milliseconds, so a frame must stay below 115 looks.
        EXPECT_LT((clock->looks - before) * 0.1, 8 + 3.5);  // the pass that the budget ends in is finished
        // The ten shots beside it must not starve it: each frame brings at least one more step.
        EXPECT_GT(endless->count, steps);
    }
    manager.setFrameTime(0);
    int steps = endless->count;
    range.world.frame();
    // A budget of zero means no step at all, not one last pass.
    EXPECT_EQ(endless->count, steps);
}
