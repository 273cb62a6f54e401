/*
 * Breaks off swing, flight, putt and farewell cameras at chosen moments, by a cancel, a manager
 * reset, a hole that is cleaned up or a tap, and checks that nothing of them remains. For each
 * case leave films the aim and counts what waits, runs the camera up to the moment, breaks it off,
 * films the aim again and compares both counts. One LeftShot serves all parts of a way, so
 * something left by one case would also burden the next.
 */
#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "Leavings.h"
#include "camera/sequences/ClosingCameraSequences.h"
#include "engine/input/Input.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Shots that end before their time, one after the other, with the interface that can darken the picture.
struct LeftShot {
    enum class Part { swing, flight, putt, farewell };  // the putt drops and is celebrated
    enum class Way { cancel, mode, hole, tap };

    Links links;
    FilmedRound round{links, 4};
    Ref<UIManager> ui;
    int dones = 0;

    LeftShot() {
        Node::create("hub").add<EventHub>();
        ui = Blueprint::load(links.world, "Common/Interface")->instantiate().get<UIManager>();
    }

    // What waits anyway, while only the aim is filmed.
    Leavings lookAtAim() {
        round.film<AimingCameraSequence>("AimingCamera", CamTransitionType::FADEIN);
        // Half a second lets the cut to the aim settle, so that the counts before and after a case
        // are taken in the same state.
        round.frames(0.5f);
        return leavingsIn(links.world);
    }

    GolfCameraSequence& cameraOf(Part part) {
        switch (part) {
            case Part::swing: return round.make<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
            case Part::flight: return round.make<BallFlightCameraSequence>("BallFlightCamera");
            case Part::putt: return round.make<PuttingRollCameraSequence>("PuttingRollCamera");
            default: return round.make<FadeOutCameraSequence>("FadeOutCamera");
        }
    }
    // Swing and farewell cameras need only a cut. Flight and putt need a ball that moves, so they
    // go through launch, and the putt is first laid 3 from the cup and aimed at it.
    void begin(Part part, GolfCameraSequence& camera) {
        dones = 0;
        camera.doneEvent.subscribe(&round.owner, [this] { ++dones; });
        if (part == Part::swing || part == Part::farewell) return round.cameras().CutToSequence(camera);
        if (part == Part::putt) {
            round.ball.placeBallAtPosition(round.onGround(round.cup + forward * 3.0f));
            round.prepare(round.cup);
            round.golfer.shotSetupData->playerParameters.power = 0.3f;  // straight into the cup
        }
        round.launch(camera);
    }

    void leave(Part part, Way way, float moment) {
        World& world = links.world;
        auto& drawing = world.part<Scenery>().cameras;
        if (!links.courses().CurrentHole) ASSERT_TRUE(links.load("whisper", 1));
        round.eachFrame = [&] { EXPECT_LE(drawing.size(), 1u); };
        round.start(0, 0);
        round.prepare(round.proposedAim());
        // The locked shot gets its own copy of the setup, so changes made to the golfer's setup
        // for the real shot do not reach it.
        round.ball.lockInShot(std::make_shared<ShotSetupDataModel>(*round.golfer.shotSetupData), SimType::SimRecord);
        round.ball.launchBallSim();  // it keeps the record of its last shot
        const Leavings before = lookAtAim();

        GolfCameraSequence& camera = cameraOf(part);
        begin(part, camera);
        round.frames(moment);
        if (part == Part::putt && moment > 2.5f) EXPECT_TRUE(round.ball.shotResultsData->isBallInCup);
        if (way == Way::tap) {
            // Down and up are pushed in separate frames, so that the input sees a press and then a
            // release.
            for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
                world.part<Input>().push({.kind = kind, .pointer = 1, .position = {500, 900}});
                round.frame();
            }
            round.frames(15);
            EXPECT_EQ(dones, 1);
        } else {
            // Here the ground goes first and the cameras film on for half a second without a hole
            // before the reset.
            if (way == Way::hole) links.courses().cleanup(), round.frames(0.5f);
            // Taken just before leaving, because a sequence may already have ended by itself at a
            // late moment. Only a doneEvent that comes after the cancel or reset is wrong.
            const int donesBefore = dones;
            if (way == Way::cancel)
                camera.cancelSequence();
            else
                round.cameras().reset();
            round.frames(part == Part::putt ? 10 : 3);  // what celebrates it goes on without its camera
            EXPECT_EQ(dones, donesBefore);
        }
        EXPECT_LE(dones, 1);
        EXPECT_EQ(ui->getFadeOpacity(), 0);
        // The aim can be compared only on a loaded hole, so the one that was cleaned up is loaded
        // again.
        if (!links.courses().CurrentHole) ASSERT_TRUE(links.load("whisper", 1));
        EXPECT_EQ(lookAtAim(), before);
        EXPECT_EQ(drawing.size(), 1u);
        EXPECT_EQ(world.findAll<VirtualCamera>(true).size(), 0u);
        EXPECT_EQ(world.findAll<GolfCameraSequence>(true).size(), 1u);
        round.ball.reset();
    }
};

}

// Whatever happens in the middle of a shot, nothing is left of its cameras.
TEST(Film, AShotCanBeLeftAtAnyMoment) {
    using enum LeftShot::Part;
    using enum LeftShot::Way;
    // Length is used only when everything is filmed: the moments then run in steps of 0.3 until
    // one reaches it. For farewell, with 2.5, that is 0, 0.3 and so on up to 2.7, ten in all.
    const struct {
        LeftShot::Part part;
        std::vector<float> moments;  // seconds
        float length;
    } parts[] = {{swing, {0.7f}, 1.6f}, {flight, {2, 7.5f}, 12}, {putt, {3}, 10}, {farewell, {0, 1.5f}, 2.5f}};
    for (LeftShot::Way way : {cancel, mode, hole, tap}) {
        LeftShot shot;
        // Each row is copied, so moments can be refilled below without changing the table for the
        // next way.
        for (auto [part, moments, length] : parts) {
            if (way == tap && part != flight) continue;  // the others have one view
            if (filmsAll())
                for (moments = {0}; moments.back() < length;) moments.push_back(moments.back() + 0.3f);
            for (float moment : moments) {
                SCOPED_TRACE(std::string(enumText(part)) + " left by " + std::string(enumText(way)) + " at " +
                             std::to_string(moment));
                shot.leave(part, way, moment);
            }
        }
    }
}
