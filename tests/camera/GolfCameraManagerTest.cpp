#include "camera/GolfCameraManager.h"

#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "camera/sequences/FadeOutCameraSequence.h"
#include "camera/sequences/MatchResultsCameraSequence.h"

using namespace Game;

namespace {

struct GolfCameraManagerTest : testing::Test {
    Links links;
    FilmedRound round{links};
    GolfCameraManager& cameras = round.cameras();

    GolfCameraManagerTest() {
        links.world.part<PhysicsScene>().add("ground", CollisionMesh::box({0, -5, 0}, {6000, 10, 6000}), "Fairway",
                                             layerNamed("Playable Area"));
        round.ball.placeBallAtPosition({0, 20, 0});
        round.ball.holePosition = {0, 0, 900};
        round.golfer.setUp({0, 0, 700});
        round.golfer.shotSetupData->aimPosition = {0, 0, 700};
    }
    int drawing() { return int(links.world.part<Scenery>().cameras.size()); }
};

}

TEST_F(GolfCameraManagerTest, EachCutLeavesOneCameraAndTheNextBeginsWhereItStood) {
    std::string story;
    eventBus().Subscribe<CameraCutToSequenceEvent>(&round.owner, [&](const CameraCutToSequenceEvent& event) {
        story += event.cutCameraSequence ? event.cutCameraSequence->name() + " " : "none ";
        if (event.cutCameraSequence) EXPECT_EQ(event.cutCameraSequence, cameras.CurrentSequence());
    });
    EXPECT_EQ(cameras.CurrentCameraFOV(), 60);
    auto& aiming = round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::EASE);
    EXPECT_EQ(drawing(), 1);
    const Vec3 eye = cameras.CurrentCameraTransform()->position();
    EXPECT_EQ(aiming.aimingCameraInfo->first, eye);
    auto& swing = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::NONE);
    cameras.CutToSequence(swing);
    EXPECT_EQ(drawing(), 1);  // in the frame of the cut, too
    EXPECT_EQ(cameras.CurrentCameraTransform()->position(), eye);
    EXPECT_EQ(cameras.CurrentCameraFOV(), 70);

    cameras.reset();
    EXPECT_EQ(drawing(), 0);
    EXPECT_EQ(cameras.CurrentCamera(), nullptr);
    EXPECT_EQ(story, "AimingCamera PreSwingCamera none ");
}

TEST_F(GolfCameraManagerTest, WhoeverHearsOfAQuickCameraMayCutAgain) {
    auto& quick = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::FADEIN);
    auto& next = round.make<SwingCameraSequence>("SwingCamera", CamTransitionType::NONE);
    quick.enableQuickTransition = true;
    quick.doneEvent.subscribe(&round.owner, [&] { cameras.CutToSequence(next); });
    cameras.CutToSequence(quick);
    EXPECT_EQ(cameras.CurrentSequence(), &next);
    links.world.frame();
    EXPECT_EQ(drawing(), 1);
}

TEST_F(GolfCameraManagerTest, FromAimToSwingTheBallNeverLeavesThePicture) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    auto& swing = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
    int dones = 0;
    swing.doneEvent.subscribe(&round.owner, [&] { ++dones; });
    cameras.CutToSequence(swing);
    float time = 0;
    for (; !dones && time < 3; time += FrameTime::fixedStep) {
        links.world.frame();
        EXPECT_TRUE(cameras.isInView(round.ball.position())) << time;
        EXPECT_GT(cameras.CurrentCameraTransform()->position().y, 0.5f);
    }
    EXPECT_NEAR(time, 1.5f, 0.05f);
    EXPECT_NEAR(glm::distance(cameras.CurrentCameraTransform()->position(), round.ball.position()), 3.239f, 0.01f);
    EXPECT_EQ(cameras.CurrentCameraFOV(), 44);
    links.world.frame();
    EXPECT_EQ(dones, 1);
}

TEST_F(GolfCameraManagerTest, ACancelledCameraIsNeverDone) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    auto& swing = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
    swing.doneEvent.subscribe(&round.owner, [] { ADD_FAILURE() << "done"; });
    cameras.CutToSequence(swing);
    round.frames(0.7f);
    swing.cancelSequence();
    const Vec3 eye = cameras.CurrentCameraTransform()->position();
    round.frames(2);
    EXPECT_EQ(cameras.CurrentCameraTransform()->position(), eye);
}

TEST_F(GolfCameraManagerTest, TheSwingIsSeenFromAboveTheGroundInAHollow) {
    auto& scene = links.world.part<PhysicsScene>();
    scene.add("bank", CollisionMesh::box({0, 2, -5}, {20, 2, 5}), "Bunker", layerNamed("Playable Area"));
    round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    EXPECT_GT(cameras.CurrentCameraTransform()->position().y, 3.9f);
    EXPECT_TRUE(cameras.isInView(round.ball.position()));
}

TEST_F(GolfCameraManagerTest, ResultsAreShownFromACircleAroundTheHole) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    auto& results = round.make<MatchResultsCameraSequence>("MatchResultsCamera");
    results.overrideDistanceFromHole = 30;
    cameras.CutToSequence(results);
    const Vec3 hole = round.ball.holePosition, start = cameras.CurrentCameraTransform()->position() - hole;
    round.frames(4);
    const Vec3 later = cameras.CurrentCameraTransform()->position() - hole;
    EXPECT_NEAR(signedAngle({start.x, 0, start.z}, {later.x, 0, later.z}, up), 20, 0.2f);
    EXPECT_NEAR(glm::length(later), glm::length(start), 0.01f);
    EXPECT_LE(glm::length(later), 30);
}
