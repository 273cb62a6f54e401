/*
 * Covers the ways an aim is placed and shown: dragging the cursor, placing the target, and drawing
 * the preview lines of full shots and putts. Each test starts teed up on the first hole of
 * "whisper", with the ball's position kept in the fixture. Most expectations compare positions
 * with flatDistance(), which ignores height, because points are put down on uneven ground. The
 * preview tests set the shot setup first and then render, since the line is drawn from the setup
 * as it is at that moment.
 */
#include <gtest/gtest.h>

#include "physics/finders/ShotFinder.h"
#include "physics/ground/GolfGameLayers.h"
#include "play/PlayedHole.h"
#include "play/input/AimMarks.h"
#include "play/input/DraggedAim.h"
#include "play/input/PuttPreviewLineController.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/input/SwingEvents.h"

namespace Game {

namespace {

using Util = GolfAimerPositionUtil;

struct AimTest : testing::Test, PlayedHole {
    AimTest() {
        EXPECT_TRUE(load("whisper", 1));
        teeUp();
        ball = player->ball->position();
    }
    const BoundaryManager& borders() { return *hole().HoleBoundaryManager; }
    static float flatDistance(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

    // Places a camera as far back along z as it is high, so it looks down at the place at 45
    // degrees: with height 150 it stands 150 above and 150 behind.
    engine::Camera& lookAt(const Vec3& place, float height) {
        auto& camera = Node::create("camera").add<engine::Camera>();
        camera.node().setPosition(place + Vec3(0, height, -height));
        camera.node().setRotation(lookRotation(place - camera.node().position()));
        return camera;
    }
    Vec3 ball;
};

}

TEST_F(AimTest, AFingerTakesTheAimAlongAndHoldsItWhereItTookIt) {
    FDCAimer& cursor = *FDCAimer::current();
    const Vec3 aim = player->shotSetupData->aimPosition;
    cursor.node().setActive(true);
    cursor.setPosition(aim);
    auto& camera = lookAt(aim, 150);
    cursor.node().setLocalScale(Vec3(10));
    // The finger lands beside the aim and not on it, so that the offset between the two matters in
    // what follows.
    const Vec3 grabbed = computePositionOnGround(aim + Vec3(6, 0, 3));
    const Vec2 finger(camera.toScreen(grabbed));
    Vec3 offset;
    ASSERT_TRUE(Util::isMouseInsideCursor(finger, &camera, offset));
    EXPECT_LT(flatDistance(offset, grabbed - aim), 0.5f);
    EXPECT_FALSE(Util::isMouseInsideCursor(Vec2(camera.toScreen(aim + Vec3(40, 0, 0))), &camera, offset));
    // The measured offset is replaced by the exact one, so that its tolerance of 0.5 does not add
    // to that of the drag below.
    const Vec3 before = offset = grabbed - aim;
    EXPECT_LT(flatDistance(Util::getNewPositionForCursor(finger, before, &camera, ball, 100000), aim), 0.5f);
    // The aim lies further away than 90, so the last argument takes effect and the cursor stops on
    // the way.
    const Vec3 near = Util::getNewPositionForCursor(finger, before, &camera, ball, 90);
    EXPECT_NEAR(flatDistance(near, ball), 90, 3) << "no further than that";
    // With the camera turned upwards the finger's ray meets no ground. The cursor must then stay
    // at the aim where it was, hence the much tighter tolerance.
    camera.node().setRotation(lookRotation(engine::up));
    EXPECT_EQ(Util::getMouseHitPoint(finger, &camera), std::nullopt) << "the sky";
    EXPECT_LT(flatDistance(Util::getNewPositionForCursor(finger, before, &camera, ball, 100000), aim), 0.01f);
}

TEST_F(AimTest, NoAimLiesBeyondTheBorder) {
    FDCAimer::current()->setPosition(ball + Vec3(1, 0, 0));
    // Twelve directions around the tee, each asking for 5000, so that the border has to cut the
    // way short.
    for (int turn = 0; turn < 360; turn += 30) {
        const Vec3 way = rotation(float(turn), engine::up) * engine::forward;
        const Vec3 place = Util::getNewPositionForCursorNormalized(ball, 0, way, 0, 5000);
        EXPECT_FALSE(borders().IsOutOfBound(place)) << turn;
    }
}

TEST_F(AimTest, APlacedTargetIsToldOnce) {
    std::vector<Vec3> told;
    std::vector<float> radii;
    eventBus().Subscribe<TargetPositionUpdate>(
        player.get(), [&](const TargetPositionUpdate& event) { told.push_back(event.position); });
    eventBus().Subscribe<TargetRadiusUpdate>(player.get(),
                                             [&](const TargetRadiusUpdate& event) { radii.push_back(event.radius); });
    TargetAimer& target = *TargetAimer::current();
    // The position is told once for one call, while the radius is told for each call even though
    // the second brings the same value.
    target.setPosition({1, 2, 3});
    target.setRadius(4);
    target.setRadius(4);
    EXPECT_EQ(told, std::vector<Vec3>{Vec3(1, 2, 3)});
    EXPECT_EQ(target.Position(), Vec3(1, 2, 3));
    EXPECT_EQ(radii, (std::vector<float>{4, 4})) << "recordings want both";
}

TEST_F(AimTest, TheWayIsShownUpToTheFirstBounceAndAsMuchFurtherAsTheClubTells) {
    auto& setup = *player->shotSetupData;
    // The power has to match the aim before anything is drawn, as the first bounce is expected at
    // the aim.
    setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, ball);
    auto& preview = *ShotPreviewLineController::current();
    // Draws the line anew with the given share of the way after the first bounce and returns its
    // last point. At 0 that is the bounce itself, at 1 the line is at its longest.
    auto endOf = [&](float share) {
        preview.setAmountToRenderAfterFirstBounce(share);
        preview.renderShotPreviewLine(ball, player->ball->holePosition, setup);
        return preview.linePositions().back();
    };
    EXPECT_LT(flatDistance(endOf(0), setup.aimPosition), 2);
    EXPECT_TRUE(preview.isVisible());
    EXPECT_FALSE(preview.arcHasCollision());
    const float all = flatDistance(endOf(1), ball), half = flatDistance(endOf(0.5f), ball);
    EXPECT_GT(half, flatDistance(setup.aimPosition, ball) + 3);
    EXPECT_GT(all, half + 3);

    // A trunk in the way.
    const Vec3 foot = ball + (setup.aimPosition - ball) * 0.9f;
    Collider& trunk = world.part<PhysicsScene>().add("trunk");
    trunk.setShape(foot - Vec3(0, 50, 0), foot + Vec3(0, 200, 0), 2);
    trunk.setLayer(GolfGameLayers::trunks());
    endOf(0);
    EXPECT_TRUE(preview.arcHasCollision());
    preview.reset();
    EXPECT_FALSE(preview.isVisible());
}

TEST_F(AimTest, APuttTellsWhetherItWouldDrop) {
    using Result = PuttPreviewLineController::PuttPreviewSimResults;
    auto& preview = *PuttPreviewLineController::current();
    preview.golfer = player;
    // A level direction of length 1 from the cup towards the tee. Multiplied by 6 it puts the ball
    // on the green, in line with where it came from.
    const Vec3 cup = hole().CurrentPin()->position(), way = normalized(Vec3(ball.x - cup.x, 0, ball.z - cup.z));
    putBall(cup + way * 6.0f);
    ASSERT_TRUE(player->isOnGreen());
    auto resultFor = [&](const Vec3& aim, float power) {
        player->shotSetupData->aimPosition = aim;
        player->shotSetupData->playerParameters.power = power;
        // Stays empty unless the callback comes before renderPuttPreviewLine() returns. An empty
        // result equals none of the expected ones, so a late answer fails the test.
        std::optional<Result> result;
        preview.renderPuttPreviewLine([&](Result found) { result = found; });
        return result;
    };
    // At a right angle to the line of the putt: way (0, 0, 1) gives (1, 0, 0).
    const Vec3 aside(way.z, 0, -way.x);
    const float power = ShotSetupManager::getInitialPutterPower(player->ball->position(), cup);
    // Too weak to reach the cup, then strong enough but 3 to the side: both count as a miss, not
    // as an overshoot.
    EXPECT_EQ(resultFor(cup, power * 0.3f), Result::MISS);
    EXPECT_EQ(resultFor(cup + aside * 3.0f, power), Result::MISS);
    int sunk = 0, passed = 0;
    // Sweeps aims on both sides of the cup with powers from just enough to three times that, to
    // come across putts at the edge between dropping and running over.
    for (float feet = -0.6f; feet <= 0.6f; feet += 0.1f)
        for (float strength : {1.0f, 1.2f, 1.6f, 2.0f, 2.5f, 3.0f}) {
            const auto result = resultFor(cup + aside * feet, power * strength);
            passed += result == Result::OVERSHOOT;
            // Only a promise to sink is checked against the full simulation. A putt that the
            // preview calls a miss or an overshoot is not simulated here.
            if (result != Result::WILL_SINK) continue;
            ++sunk;
            BallSimConfig config = player->ball->setupBallSimConfig(*player->shotSetupData, SimType::SimRecord);
            auto putt = SimulationManager::instance()->simulateImmediately("test", config, player->shotSetupData,
                                                                           player->ball->position(), cup);
            EXPECT_TRUE(putt->isSunk()) << feet << " " << strength;
        }
    // Without these two counts the test would also pass if the preview never promised anything.
    EXPECT_GT(sunk, 3);
    EXPECT_GT(passed, 0);
    preview.reset();
    EXPECT_FALSE(preview.isVisible());
}

}
