/*
 * Flies a ball along a computed lob and checks the points of the line drawn behind it. The lob is
 * turned into a replay of snapshots, and the trail is fed that replay together with the ball's
 * place and the time, once for each fixed step. The tests ask that the line does not depend on the
 * frame rate, does not run ahead of the ball, and comes back when it is switched on in mid-flight.
 */
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "presentation/ball/BallTrailEffect.h"
#include "presentation/ball/SmoothTrails.h"

namespace Game {

namespace {

// Height is 16 * t * (2 - t): 0 at the start, 16 after one second and 0 again after two, while z
// grows steadily to 240.
Vec3 lobAt(float time) { return {0, 32 * time * (2 - time) / 2, 120 * time}; }

// A lob of two seconds, recorded ten times a second.
ShotReplayDataModel lob() {
    ShotReplayDataModel replay;
    for (int i = 0; i <= 20; ++i) {
        auto moment = std::make_shared<SnapshotData>();
        moment->time = float(i) * 0.1f;
        moment->position = lobAt(moment->time);
        replay.snapshots.push_back(moment);
    }
    return replay;
}

// The points of the line behind a ball that flies it.
std::vector<Vec3> lineAt(float framesPerSecond, TrailHandleMethod method) {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope(world);
    const ShotReplayDataModel replay = lob();
    Ball& ball = *Blueprint::load(world, "GolfAssets/Balls/GolfBall")->instantiate().get<Ball>();
    auto& trail = *BallTrailEffect::of(ball);
    trail.setTrailProperties(method, TrailType::Player);
    trail.launch();
    struct Flight : Component {
        std::function<void()> step;
        void fixedUpdate() override { step(); }
    };
    float time = 0;
    // The step borrows the locals by reference, so frames may run only while this function does.
    Node::create("Flight").add<Flight>().step = [&] {
        if (time >= 1.5f) return;
        time += FrameTime::fixedStep;
        // The time ends little more than a step past 1.5, well inside the two recorded seconds, so
        // there is a position to dereference.
        ball.node().setPosition(*SmoothRendererBase::getLinePositionAtTime(replay, time));
        trail.updateFromReplay(replay, ball.node().position(), time);
    };
    while (time < 1.5f) world.frame(1 / framesPerSecond);
    return ball.node().findBelow<SmoothRendererBase>()->points();
}

}

TEST(BallTrail, IsTheSameLineAtAnyFrameRate) {
    for (auto method : {TrailHandleMethod::FollowBall, TrailHandleMethod::TraceEntireTrail}) {
        const std::vector<Vec3> line = lineAt(60, method);
        ASSERT_GT(line.size(), 8u);
        // Neighbouring snapshots are at most about 12.4 apart (12 forward and 3.04 up in the first
        // tenth of a second), so 13 lets one interval pass but not two.
        for (std::size_t i = 1; i < line.size(); ++i)
            EXPECT_LT(glm::distance(line[i], line[i - 1]), 13) << "it is never broken";
        for (float rate : {30.0f, 120.0f}) {
            const std::vector<Vec3> other = lineAt(rate, method);
            ASSERT_EQ(other.size(), line.size()) << rate;
            for (std::size_t i = 0; i < line.size(); ++i) EXPECT_LT(glm::distance(line[i], other[i]), 0.01f) << rate;
        }
    }
}

// A record keeps few moments, and not evenly: the smooth way between them runs ahead of the ball.
TEST(BallTrail, EndsAtTheBall) {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope(world);
    ShotReplayDataModel replay = lob();
    // Takes out the moments from 0.3 to 0.8, so that 0.2 and 0.9 become neighbours with a wide gap
    // to be smoothed over.
    std::erase_if(replay.snapshots, [](const auto& moment) { return moment->time > 0.25f && moment->time < 0.85f; });
    Ball& ball = *Blueprint::load(world, "GolfAssets/Balls/GolfBall")->instantiate().get<Ball>();
    auto& trail = *BallTrailEffect::of(ball);
    trail.setTrailProperties(TrailHandleMethod::FollowBall, TrailType::Player);
    trail.launch();
    for (float time = FrameTime::fixedStep; time < 1.5f; time += FrameTime::fixedStep) {
        ball.node().setPosition(lobAt(time));
        trail.updateFromReplay(replay, ball.node().position(), time);
        // z only grows during the lob, so a point with a greater z than the ball's lies ahead of
        // it.
        for (const Vec3& point : ball.node().findBelow<SmoothRendererBase>()->points())
            EXPECT_LE(point.z, ball.node().position().z + 0.01f) << time;
    }
}

// A player who switches the lines of others' balls on again sees that of a ball that is in the air.
TEST(BallTrail, IsSeenAgainInTheFlightInWhichItIsSwitchedOn) {
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope(world);
    const ShotReplayDataModel replay = lob();
    Ball& ball = *Blueprint::load(world, "GolfAssets/Balls/GolfBall")->instantiate().get<Ball>();
    auto& trail = *BallTrailEffect::of(ball);
    trail.setTrailProperties(TrailHandleMethod::TraceEntireTrail, TrailType::Opponent);
    trail.launch();
    trail.onBallStopped();
    for (int i = 0; i < 180; ++i) world.frame();  // the first line fades
    trail.setForceShotArcDisabled(true);
    // The launch is announced while the line is disabled, so what is seen below has to come from
    // enabling it and from the update at half a second.
    Ball::events().onBallLaunch(ball);
    trail.setForceShotArcDisabled(false);
    trail.updateFromReplay(replay, lobAt(0.5f), 0.5f);
    const auto& line = *ball.node().findBelow<SmoothRendererBase>();
    EXPECT_GT(line.points().size(), 1u);
    EXPECT_EQ(line.opacity, 1);
}

}
