/*
 * Runs GolfCameraManager through cuts, cancels, replays, split views and cross-fades, and checks
 * after each step where the current camera stands, what it sees and how many cameras draw.
 * Sequences from make still need CutToSequence, while those from film are already current when
 * they are returned. Time passes only through the frame helpers, so what is asserted right after a
 * cut holds in the frame of the cut itself. The last tests use other setups: a bare node that
 * circles, the screen fade inside a ViewFixture, and a whole shot on a loaded course.
 */
#include "camera/GolfCameraManager.h"

#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "camera/CameraGround.h"
#include "camera/CameraTransitions.h"
#include "camera/repertoire/CameraRotate.h"
#include "camera/sequences/ClosingCameraSequences.h"
#include "presentation/PlayParts.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {

// Answers true to isReplaying but false to isReplay, so a sequence that asked only the second
// would take the shot for a live one.
struct ReplayedShot : Object, RunningModeApi {
    std::optional<GameModeKind> runningMode() const override { return GameModeKind::Golf; }
    bool isReplay() const override { return false; }
    bool isReplaying() const override { return true; }
    GolferBase* localGolfer() const override { return nullptr; }
};

// The ground is 10 high and centred at y = -5, so its top lies at y = 0. Aim and hole both lie
// along +z from the ball, which puts "behind the ball" at negative z throughout these tests.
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
    // Counts the cameras that are entered in the scenery. More than one after a plain cut means
    // that the old sequence still draws.
    int drawing() { return int(links.world.part<Scenery>().cameras.size()); }
};

}

TEST_F(GolfCameraManagerTest, EachCutLeavesOneCameraAndTheNextBeginsWhereItStood) {
    std::string story;
    // The event is recorded for each cut and also for reset, which sends it without a sequence and
    // so adds "none". A handler must already find the new sequence as the current one, which fixes
    // the order inside CutToSequence: switch first, tell afterwards.
    eventBus().Subscribe<CameraCutToSequenceEvent>(&round.owner, [&](const CameraCutToSequenceEvent& event) {
        story += event.cutCameraSequence ? event.cutCameraSequence->name() + " " : "none ";
        if (event.cutCameraSequence) EXPECT_EQ(event.cutCameraSequence, cameras.CurrentSequence());
    });
    EXPECT_EQ(cameras.CurrentCameraFOV(), 60);
    auto& aiming = round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::EASE);
    EXPECT_EQ(drawing(), 1);
    const Vec3 eye = cameras.CurrentCameraTransform()->position();
    // The aiming sequence stores its place in aimingCameraInfo, and the swing camera below starts
    // from that same spot.
    EXPECT_EQ(aiming.aimingCameraInfo->first, eye);
    auto& swing = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::NONE);
    cameras.CutToSequence(swing);
    EXPECT_EQ(drawing(), 1);  // in the frame of the cut, too
    EXPECT_EQ(cameras.CurrentCameraTransform()->position(), eye);
    // Only the place is taken over from the aiming camera; the field of view is the new sequence's
    // own from the first frame.
    EXPECT_EQ(cameras.CurrentCameraFOV(), 70);

    cameras.reset();
    EXPECT_EQ(drawing(), 0);
    EXPECT_EQ(cameras.CurrentCamera(), nullptr);
    EXPECT_EQ(story, "AimingCamera PreSwingCamera none ");
}

// With enableQuickTransition the doneEvent fires inside CutToSequence, so the handler cuts to next
// while the cut to quick is still on the stack. When the outer call returns it must not put quick
// back: next has to be current without a frame in between, and still be the only camera drawing
// one frame later.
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
    // The bound of 3 seconds ends the loop if the sequence is never done. The ease should take
    // half of that, and the ball has to stay in view in each frame of it, not just at both ends.
    for (; !dones && time < 3; time += FrameTime::fixedStep) {
        links.world.frame();
        EXPECT_TRUE(cameras.isInView(round.ball.position())) << time;
        EXPECT_GT(cameras.CurrentCameraTransform()->position().y, 0.5f);
    }
    EXPECT_NEAR(time, 1.5f, 0.05f);
    EXPECT_NEAR(glm::distance(cameras.CurrentCameraTransform()->position(), round.ball.position()), 30, 0.1f);
    EXPECT_EQ(cameras.CurrentCameraFOV(), 44);
    // One more frame after the end shows that a finished sequence does not fire doneEvent again.
    links.world.frame();
    EXPECT_EQ(dones, 1);
}

TEST_F(GolfCameraManagerTest, ACancelledCameraIsNeverDone) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    auto& swing = round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
    swing.doneEvent.subscribe(&round.owner, [] { ADD_FAILURE() << "done"; });
    cameras.CutToSequence(swing);
    // At 0.7 seconds the ease, which takes about 1.5, is still under way. The 2 seconds that
    // follow run well past its regular end, so a timer that survived the cancel would move the
    // camera or fire doneEvent.
    round.frames(0.7f);
    swing.cancelSequence();
    const Vec3 eye = cameras.CurrentCameraTransform()->position();
    round.frames(2);
    EXPECT_EQ(cameras.CurrentCameraTransform()->position(), eye);
}

TEST_F(GolfCameraManagerTest, TheSwingIsSeenFromAboveTheGroundInAHollow) {
    auto& scene = links.world.part<PhysicsScene>();
    // The bank lies at negative z, on the side from which the camera looks over the ball towards
    // the aim. It has to be in the scene before the sequence is filmed, since the view is checked
    // without another frame.
    scene.add("bank", CollisionMesh::box({0, 2, -5}, {20, 2, 5}), "Bunker", layerNamed("Playable Area"));
    round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    EXPECT_GT(cameras.CurrentCameraTransform()->position().y, 3.9f);
    EXPECT_TRUE(cameras.isInView(round.ball.position()));
}

TEST_F(GolfCameraManagerTest, AShotThatIsShownAgainIsSeenFromWhereItWas) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    const Vec3 eye = cameras.CurrentCameraTransform()->position();
    // Set before the live shot on purpose: the first roll camera must ignore it and start at the
    // eye of the aiming camera. Only the second, cut to after the replaying mode is in place, may
    // use it.
    cameras.replayCameraPosition = {0, 22, -3};
    auto& first = round.make<PuttingRollCameraSequence>("PuttingRollCamera");
    cameras.CutToSequence(first);
    EXPECT_EQ(first.node().position(), eye);
    ReplayedShot mode;
    PlayParts::current().modes = mode;
    auto& again = round.make<PuttingRollCameraSequence>("PuttingRollCamera");
    cameras.CutToSequence(again);
    EXPECT_EQ(again.node().position(), cameras.replayCameraPosition);
}

TEST_F(GolfCameraManagerTest, ResultsAreShownFromACircleAroundTheHole) {
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    auto& results = round.make<MatchResultsCameraSequence>("MatchResultsCamera");
    // An upper limit for the whole distance, height included, which is why the last check compares
    // the length of the full vector with 30.
    results.overrideDistanceFromHole = 30;
    cameras.CutToSequence(results);
    const Vec3 hole = round.ball.holePosition, start = cameras.CurrentCameraTransform()->position() - hole;
    round.frames(4);
    const Vec3 later = cameras.CurrentCameraTransform()->position() - hole;
    // 20 degrees in 4 seconds is a turn of 5 degrees per second. Both offsets are flattened first,
    // so that the angle is measured around the vertical alone, and the equal lengths below show
    // that the path is a circle and not a spiral.
    EXPECT_NEAR(signedAngle({start.x, 0, start.z}, {later.x, 0, later.z}, up), 20, 0.2f);
    EXPECT_NEAR(glm::length(later), glm::length(start), 0.01f);
    EXPECT_LE(glm::length(later), 30);
}

TEST_F(GolfCameraManagerTest, SpecialMomentsHaveCamerasOfTheirOwn) {
    round.ball.holePosition = {0, 0, 10};
    round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    for (auto special :
         {&GolfCameraManager::CreatePerfectShotCameraSequence, &GolfCameraManager::CreateHoleInOneCameraSequence,
          &GolfCameraManager::CreateBlingPuttCameraSequence}) {
        GolfCameraSequence* sequence = (cameras.*special)();
        ASSERT_TRUE(sequence);
        // These sequences come straight from the manager and not from round.make, so golfer and
        // ball have to be set by hand before the cut.
        sequence->golfer = round.golfer;
        sequence->ball = round.ball;
        cameras.CutToSequence(*sequence);
        round.frames(0.2f);
        EXPECT_EQ(drawing(), 1) << sequence->name();
        EXPECT_TRUE(cameras.isInView(round.ball.position())) << sequence->name();
    }
}

TEST_F(GolfCameraManagerTest, TwoViewsShareThePictureUntilTheNextCut) {
    auto& left = round.make<SwingCameraSequence>("left", CamTransitionType::FADEIN);
    auto& right = round.make<AimingCameraSequence>("right", CamTransitionType::FADEIN);
    cameras.SetupSplitCamera(left, right, 0.25f, right);
    links.world.frame();
    EXPECT_EQ(drawing(), 2);
    // A point straight ahead of an eye lands in the middle of the part of the screen that its
    // camera draws to. Divided by the full screen width, this gives the centre of each half as a
    // share of the picture.
    auto middle = [&](GolfCameraSequence& half) {
        const Node& eye = *half.CameraTransform();
        return half.Camera()->toScreen(eye.position() + eye.forward() * 10.0f).x /
               links.world.part<Scenery>().screenSize().x;
    };
    // The left view takes 0.25 of the width, so its centre is at 0.25 / 2 = 0.125. The right one
    // has the other 0.75, with its centre at 0.25 + 0.75 / 2 = 0.625.
    EXPECT_NEAR(middle(left), 0.125f, 0.01f);
    EXPECT_NEAR(middle(right), 0.625f, 0.01f);

    auto& swing = round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    EXPECT_EQ(drawing(), 1);
    auto& next = round.make<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
    cameras.CrossFade(swing, next);
    // The cross-fade does not draw both views at once: right after the call only next is drawn,
    // and it is already current.
    EXPECT_EQ(drawing(), 1);
    EXPECT_EQ(cameras.CurrentSequence(), &next);
    EXPECT_TRUE(cameras.isInView(round.ball.position()));
}

TEST_F(GolfCameraManagerTest, TheSwingCanBeSeenAnewWhileItIsTuned) {
    auto& swing = round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    swing.doneEvent.subscribe(&round.owner, [] { ADD_FAILURE() << "done twice"; });
    const Vec3 ball = round.ball.position();
    // The horizontal part of a distance of 30 at a pitch of 22 degrees, about 27.8.
    const float back = 30 * cosine(22 * degrees);
    round.golfer.shotSetupData->aimPosition = {700, 0, 0};
    // A request for one update, which the manager clears when it has served it. The camera moves
    // behind the new aim along x, and the next change of aim, made without the flag, leaves it
    // there.
    cameras.triggerCameraUpdate = true;
    round.frames(0.7f);
    EXPECT_FALSE(cameras.triggerCameraUpdate);
    EXPECT_NEAR(swing.node().position().x, ball.x - back, 0.02f);
    round.golfer.shotSetupData->aimPosition = {0, 0, 700};
    round.frames(0.7f);
    EXPECT_NEAR(swing.node().position().x, ball.x - back, 0.02f);
    // While this is on, the camera follows the aim without a request, so a single frame brings it
    // back behind the ball along z.
    cameras.allowCameraTuning = true;
    links.world.frame();
    EXPECT_NEAR(swing.node().position().z, ball.z - back, 0.02f);
    cameras.allowCameraTuning = false;

    links.world.part<PhysicsScene>().add("wall", CollisionMesh::box({0, 6, -20}, {20, 12, 0.2f}), "Bunker",
                                         layerNamed("Playable Area"));
    // The eye is 27.8 back and 30 * sin(22 degrees) = 11.2 above a ball on the ground, so its line
    // to the ball crosses z = -20 at a height of about 8.1. The wall reaches up to 12 and hides
    // the ball until the camera finds another place, which must not simply be far overhead.
    EXPECT_TRUE(CameraGround::hides(swing.node().position(), ball));
    swing.FindValidCameraPosition();
    EXPECT_FALSE(CameraGround::hides(swing.node().position(), ball));
    EXPECT_LT(swing.node().position().y, 20);
}

TEST_F(GolfCameraManagerTest, ANodeCirclesAroundItsTarget) {
    Node &view = Node::create("view"), &target = Node::create("target");
    target.setPosition({5, 0, 0});
    view.setPosition({5, 3, -10});
    auto& circle = view.add<CameraRotate>();
    circle.Target = &target;
    circle.DegreesPerSecond = 90;
    round.frames(1);
    const Vec3 aside = view.position() - target.position();
    // One second at 90 degrees per second is a quarter turn; the 3 degrees of tolerance leave room
    // for whole frames. The height of 3 over the target stays as it was, and the node keeps
    // turning to face the target.
    EXPECT_NEAR(signedAngle({0, 0, -10}, projectOnPlane(aside, up), up), 90, 3);
    EXPECT_NEAR(aside.y, 3, 0.01f);
    EXPECT_LT(angleBetween(view.forward(), -aside), 0.5f);
}

TEST_F(ViewFixture, ACameraFadeThatIsCalledOffSettlesAndLeavesNoBlack) {
    const Promise<> dark = CameraFade::fadeToBlack();
    run(0.2);
    EXPECT_GT(ui.getFadeOpacity(), 0);
    EXPECT_TRUE(dark.isPending());
    const Promise<> light = CameraFade::fadeFromBlack();
    run(0.1);
    // A fade that is replaced resolves its promise instead of leaving it pending, so whoever waits
    // for the dark goes on even though full black was never reached.
    EXPECT_TRUE(dark.isResolved());
    run(0.6);
    EXPECT_TRUE(light.isResolved());
    EXPECT_EQ(ui.getFadeOpacity(), 0);
    CameraFade::fadeToBlack();
    run(0.6);
    EXPECT_EQ(ui.getFadeOpacity(), 1);
    // Undo also has to work on a fade that has already ended, where the picture would otherwise
    // stay black.
    CameraFade::undo();
    run(0.6);
    EXPECT_EQ(ui.getFadeOpacity(), 0);
}

TEST(TrialCamera, FilmsTheWholeShotFromBesideTheBall) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 1));
    FilmedRound round(links, 4);
    round.start(0, 0);
    round.prepare(round.proposedAim());
    round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    round.cameras().uaCamera = {.offset = {20, 10, 0}, .offsetMovementMax = 10, .offsetMovementDivider = 10};
    int seen = 0;
    float drift = 0;
    round.eachFrame = [&] {
        // Frames before the strike, after the ball has stopped or under another sequence are left
        // out, so seen counts only what the trial camera films of the moving ball.
        if (!round.ball.isBallInMotion() || round.cameras().CurrentSequence()->name() != "trial") return;
        const Vec3 aside = round.cameras().CurrentCameraTransform()->position() - round.ball.position();
        // How far the camera strays sideways from its set offset, with height ignored. Each frame
        // overwrites it, so after the strike it holds the last value: above 9, close to the limit
        // of 10 from offsetMovementMax, and never beyond 10.5.
        drift = glm::length(projectOnPlane(aside - Vec3(20, 10, 0), up));
        EXPECT_LT(drift, 10.5f);
        EXPECT_TRUE(round.cameras().isInView(round.ball.position()));
        ++seen;
    };
    round.strike();
    EXPECT_EQ(round.dones, 1);
    EXPECT_GT(seen, 200);
    EXPECT_GT(drift, 9);

    round.eachFrame = [] {};
    round.prepare(round.proposedAim(), 0.02f);  // it rolls a little and never bounces
    EXPECT_LT(round.strike(), 15);
    // Still 1 after a second strike: the count is per shot and does not add up.
    EXPECT_EQ(round.dones, 1);
}
