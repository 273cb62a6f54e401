/*
 * Putts on the four lanes of a blueprint course and checks cups, rings, grass and brook. playTo
 * opens one cup and puts the ball on a tee; putt then simulates a single shot to its end without
 * playing it back and returns the ball to where it lay, so putts can be repeated from one tee. The
 * last test compares the course with the positions kept in the game's event data.
 */
#include <gtest/gtest.h>

#include "../../features/minigames/MiniGameDays.h"
#include "engine/blueprint/Blueprint.h"
#include "physics/Range.h"
#include "physics/ball/Ball.h"
#include "physics/ball/BallLoomPhysics.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ball/MiniGolfLane.h"
#include "physics/simulation/SimulationManager.h"

using namespace Game;

namespace {

// The lanes that players play, and a ball on them.
struct MiniGolfLaneTest : testing::Test {
    Range range;
    SimulationManager& manager = Node::create("manager").add<SimulationManager>();
    // Built in the range's world, so it must come after range, and holes, which refers into it,
    // after it.
    Node& course = Blueprint::load(range.world, "Courses/MG_Autumn/Hole01")->instantiate();
    MiniGameHoleManager& holes = *course.findBelow<MiniGameHoleManager>();
    Ball* ball = nullptr;
    BallLoomPhysics* physics = nullptr;

    MiniGolfLaneTest() {
        Node& node = Node::create("ball");
        node.layer = layerNamed("Ball");
        node.add<SphereCollider>().radius = 0.07f;
        ball = &node.add<Ball>();
        ball->initialize();
        physics = &node.add<BallLoomPhysics>();
        physics->setup(*ball, "MGGreen", nullptr);
        range.world.frame();
    }
    void playTo(MiniGameHoleManager::Hole& hole, std::size_t tee, std::size_t pin) {
        // An active lid closes its cup, so all are closed but the one played to.
        for (std::size_t i = 0; i < hole.cupLids.size(); ++i) hole.cupLids[i]->setActive(i != pin);
        ball->holePosition = hole.pins[pin]->position();
        ball->placeBallAtPosition(hole.tees[tee]->position());
    }
    struct Result {
        bool isSunk;
        float time;
        Vec3 place;
    };
    // To the right of straight ahead, from where the ball lies, and it is put back there.
    Result putt(float speed, float angle) {
        const Vec3 from = ball->position();
        auto setup = range.setup(ClubType::Putter);
        // The angle turns forward about the vertical, and the speed is divided by 0.52 for the
        // shot: 13 gives 25.
        setup->shot = std::make_shared<ShotImpulseSpin>(rotation(angle, up) * forward * (speed / 0.52f), Vec3(0));
        ball->lockInShot(setup, SimType::SimRecord);
        ball->setBallLoomPhysics(*physics);
        ball->launchBallSim();
        auto simulation = ball->ballSimulation;
        while (!simulation->isSettled()) simulation->advanceStep(false);
        // Read before the lines below, which cancel the shot and move the ball back.
        const Result result{simulation->isSunk(), simulation->elapsed, ball->position()};
        manager.cancelAll();
        ball->node().setPosition(from);
        return result;
    }
};

}

// As somebody does who tries it, a little to the left and to the right, with more and less power. The putter that
// players are lent reaches 13.5 feet a second.
TEST_F(MiniGolfLaneTest, EachCupIsHoledInOneAndEachRingReached) {
    constexpr float radii[] = {0.8f, 1.7f, 2.8f};
    ASSERT_EQ(holes.holes.size(), 4u);
    for (std::size_t lane = 0; lane < holes.holes.size(); ++lane)
        for (std::size_t pin = 0; pin < 3; ++pin) {
            // The first and third pins are played from the first tee, the second pin from the
            // second tee.
            playTo(holes.holes[lane], pin % 2, pin);
            bool isHoled = false, isReached[3]{};
            auto isDone = [&] { return isHoled && isReached[0] && isReached[1] && isReached[2]; };
            // Angles alternate sides and widen by a quarter degree: 0, -0.25, 0.5, -0.75, up to 8.
            // With ten speeds each, 13 down to 8.5, that is at most 330 putts; the search ends as
            // soon as all is reached.
            for (int i = 0; i < 33 && !isDone(); ++i)
                for (float speed = 13; speed > 8 && !isDone(); speed -= 0.5f) {
                    const auto result = putt(speed, float(i % 2 ? -i : i) / 4);
                    const Vec3 way = result.place - ball->holePosition;
                    const float far = glm::length(Vec2(way.x, way.z));
                    isHoled |= result.isSunk;
                    // Each ring excludes the one inside it: a ball at 1.2 counts for the second
                    // only. Testing ring == 0 first keeps the index from going to -1.
                    for (int ring = 0; ring < 3; ++ring)
                        isReached[ring] |= far <= radii[ring] && (ring == 0 || far > radii[ring - 1]);
                }
            EXPECT_TRUE(isDone()) << "lane " << lane + 1 << " pin " << pin + 1;
        }
    playTo(holes.holes[0], 0, 0);
    EXPECT_TRUE(putt(10.5f, 1.5f).isSunk);
    // The same putt has just gone in, so the lid alone makes the difference.
    holes.holes[0].cupLids[0]->setActive(true);
    EXPECT_FALSE(putt(10.5f, 1.5f).isSunk) << "a closed cup";
}

TEST_F(MiniGolfLaneTest, WhatLeavesTheLaneRestsInTheGrassSoon) {
    playTo(holes.holes[1], 0, 0);
    const auto result = putt(13.5f, 180);
    EXPECT_LT(result.place.z, -11.5f);
    EXPECT_NEAR(result.place.y, 30.07f, 0.02f);
    EXPECT_LT(result.time, 6);
    const auto next = putt(12, -2.5f);
    EXPECT_TRUE(next.isSunk) << "felt takes no speed that grass would";
}

TEST_F(MiniGolfLaneTest, TheBrookTakesWhatMissesTheBridge) {
    playTo(holes.holes[3], 0, 0);
    const auto lost = putt(10, 12);
    EXPECT_LT(lost.time, 2) << "it does not roll on";
    EXPECT_LT(lost.place.y, 30.22f) << "it has fallen in";
    EXPECT_TRUE(putt(10, 1.5f).isSunk);
}

// The server doesn't read blueprints: the days of the game repeat where balls begin and where the rings lie.
TEST_F(MiniGolfLaneTest, TheDaysOfTheGameKnowTeesAndCups) {
    for (auto& day : smallGameDays<MiniGolfDay>("minigolf.json")) {
        const auto& config = day.event.config;
        SCOPED_TRACE(config.id);
        // Holes count from 1 in the data and from 0 here.
        const auto& lane = holes.holes.at(std::size_t(config.miniGameHole - 1));
        const auto expectAt = [](const std::vector<Ref<Node>>& places, const std::vector<int>& chosen,
                                 const std::vector<Vec3>& known) {
            // Inside a lambda a failed ASSERT leaves only the lambda, but it still guards the
            // indexing below.
            ASSERT_EQ(known.size(), chosen.size());
            for (std::size_t i = 0; i < known.size(); ++i) {
                const Vec3 place = places.at(std::size_t(chosen[i]))->position();
                // Height is left out: the data must match the course only across the ground, to
                // 0.01.
                EXPECT_LT(glm::distance(Vec2(place.x, place.z), Vec2(known[i].x, known[i].z)), 0.01f) << i;
            }
        };
        expectAt(lane.tees, config.tees, day.tees);
        expectAt(lane.pins, config.pins, day.cups);
    }
}
