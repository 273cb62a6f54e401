/*
 * Tests the cameras that fly over a hole before play: a ready-made film, a flight computed from
 * points, and a view from above that follows the aim. The fixture starts a round on a hole without
 * a film; showFilms() then puts a simple one in place, whose eye position tells how far it has
 * run. filmed() cuts to a sequence and returns the game time until it was done or the limit was
 * reached. Other tests load a hole with a film of its own and check its motion frame by frame.
 */
#include <gtest/gtest.h>

#include "FilmedRound.h"
#include "camera/CameraGround.h"
#include "camera/repertoire/FlybySequence.h"
#include "camera/repertoire/PlaceGolferCameraSequence.h"
#include "camera/sequences/AnimatorCameraSequence.h"
#include "core/tasks/TaskManager.h"
#include "engine/animation/ClipPlayer.h"

using namespace Game;

namespace {

// Brings the same film for each hole: two seconds from 0 to 100 ft.
struct OneFilm : CourseAssets {
    // Other paths still go to the real assets. The track and the child node share the name "eye",
    // and at 50 feet a second x gives the time: 50 after one second, 100 at the end.
    Node* instantiateBlueprint(const std::string& path) override {
        if (path.find("FlyByAnimations") == path.npos) return CourseAssets::instantiateBlueprint(path);
        Clip clip;
        clip.length = 2;
        clip.tracks.push_back({"eye", Clip::Track::What::position, false, {0, 2}, {Vec4(0), Vec4(100, 0, 0, 0)}});
        Node& film = Node::create("film");
        Node::create("eye", &film);
        auto& player = film.add<ClipPlayer>();
        player.setClip(std::make_shared<Clip>(std::move(clip)));
        return &film;
    }
};

struct FlybyTest : testing::Test {
    // The order of these members counts: round keeps a reference to links, and the hole has to be
    // loaded before the constructor's body starts the round on it.
    Links links;
    FilmedRound round{links};
    bool isLoaded = links.load("heron", 4);  // which has no film

    FlybyTest() {
        Node::create("timer").add<AutoPromiseTimer>();
        round.start(0, 0);
        round.prepare(round.proposedAim());
    }
    void showFilms() { CourseParts::current().assets = std::make_shared<OneFilm>(); }
    // Subscribes before the cut, because a sequence may be done within CutToSequence(). No frame
    // runs then and the result is exactly 0. Unlike round.film(), it does not call eachFrame.
    double filmed(GolfCameraSequence& sequence, double most) {
        bool isDone = false;
        sequence.doneEvent.subscribe(&round.owner, [&] { isDone = true; });
        const double start = links.world.time.game;
        round.cameras().CutToSequence(sequence);
        while (!isDone && links.world.time.game < start + most) links.world.frame();
        return links.world.time.game - start;
    }
};

}

TEST_F(FlybyTest, AHoleWithoutAFilmIsDoneAtOnce) {
    EXPECT_EQ(filmed(round.make<AnimatorCameraSequence>("AnimatorCamera"), 5), 0);
    showFilms();
    auto& film = round.make<AnimatorCameraSequence>("AnimatorCamera");
    EXPECT_NEAR(filmed(film, 5), 2, 0.1);
    EXPECT_NEAR(film.node().position().x, 100, 3);
}

TEST_F(FlybyTest, TheSunLeavesNoRingsInTheLensOfAFilm) {
    showFilms();
    auto& rings = Node::create("rings").add<LensFlare>();
    CourseManager::instance()->CurrentHole->SetupLensFlare(&rings);
    auto& film = round.make<AnimatorCameraSequence>("AnimatorCamera");
    // One second of two, so the film is still running when the rings are checked. It is ended in
    // two ways: here by cancelSequence(), further down by a cut to another camera.
    filmed(film, 1);
    EXPECT_FALSE(rings.isEnabled());
    film.cancelSequence();
    EXPECT_TRUE(rings.isEnabled());
    filmed(round.make<AnimatorCameraSequence>("AnimatorCamera"), 1);
    EXPECT_FALSE(rings.isEnabled());
    round.film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
    EXPECT_TRUE(rings.isEnabled()) << "it was broken off";
}

// Over the hole on which everybody begins: from the cup back to the tee.
TEST_F(FlybyTest, TheFilmOfTheFirstHoleIsCalm) {
    ASSERT_TRUE(links.load("whisper", 3));
    round.start(0, 0);
    auto& film = round.make<AnimatorCameraSequence>("AnimatorCamera");
    bool isDone = false;
    film.doneEvent.subscribe(&round.owner, [&] { isDone = true; });
    round.cameras().CutToSequence(film);
    EXPECT_LT(glm::distance(film.node().position(), round.cup), 60);
    links.world.frame();
    // Starting from 0 demands a soft beginning: the first measured move has to be slower than 1
    // foot a second. Later a change from 30 to 30.9 feet a second passes, as 0.9 * 60 = 54, but
    // one to 31.1 gives 66 and fails.
    Vec3 moved(0);
    for (int i = 0; i < 1200 && !isDone; ++i) {
        SCOPED_TRACE("frame " + std::to_string(i));
        const Vec3 eye = film.node().position();
        const Quat turn = film.node().rotation();
        links.world.frame();
        const Vec3 move = (film.node().position() - eye) * 60.0f;
        ASSERT_LT(glm::length(move - moved) * 60, 60) << "feet a second, each second";
        ASSERT_LT(angleBetween(turn * forward, film.node().rotation() * forward) * 60, 15) << "degrees a second";
        // No ground below the eye counts as height 0 and fails.
        ASSERT_GT(CameraGround::heightAbove(film.node().position()).value_or(0), 8);
        ASSERT_TRUE(round.cameras().isInView(round.cup));
        moved = move;
    }
    EXPECT_TRUE(isDone);
    EXPECT_TRUE(round.cameras().isInView(round.ball.position()));
    EXPECT_LT(glm::distance(film.node().position(), round.ball.position()), 80);
}

// A player who has read enough is taken to their ball, from wherever the film has got to.
TEST_F(FlybyTest, FromTheMiddleOfAFilmTheWayLeadsStraightToTheBall) {
    ASSERT_TRUE(links.load("whisper", 3));
    for (float seen : {0.5f, 4.5f, 8.0f}) {
        round.start(0, 0);
        round.prepare(round.proposedAim());
        round.cameras().CutToSequence(round.make<AnimatorCameraSequence>("AnimatorCamera"));
        round.frames(seen);
        const Vec3 start = round.cameras().CurrentCameraTransform()->position(), ball = round.ball.position();
        float aside = 0, turn = 0;
        // Begins with the film's last view, so a jump at the change of cameras counts as a turn: 2
        // degrees in one frame are 120 a second.
        Vec3 look = round.cameras().CurrentCameraTransform()->forward();
        round.eachFrame = [&] {
            const Node& camera = *round.cameras().CurrentCameraTransform();
            const Vec3 way = normalized(projectOnPlane(ball - start, up)), to = camera.position() - start;
            // The cross product is a level unit vector at right angles to the way, so this is the
            // distance from the straight line: 100 feet on and 5 to the side give 5. Height does
            // not matter.
            aside = std::max(aside, std::abs(glm::dot(to, glm::cross(up, way))));
            turn = std::max(turn, angleBetween(look, camera.forward()) * 60);
            look = camera.forward();
        };
        round.film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
        // The old function refers to variables that end with this pass of the loop, and the next
        // pass films frames before it sets its own.
        round.eachFrame = [] {};
        EXPECT_LT(aside, 12) << seen;
        EXPECT_LT(turn, 60) << seen;
        EXPECT_TRUE(round.cameras().isInView(ball)) << seen;
    }
}

TEST_F(FlybyTest, ASkippedFilmIsNotDone) {
    showFilms();
    auto& film = round.make<AnimatorCameraSequence>("AnimatorCamera");
    film.doneEvent.subscribe(&round.owner, [] { ADD_FAILURE() << "done"; });
    round.cameras().CutToSequence(film);
    round.frames(1);
    film.cancelSequence();
    round.frames(2);
    // Two seconds after it was cancelled the eye is still where one second of film had brought it.
    EXPECT_NEAR(film.node().position().x, 50, 3);
}

TEST_F(FlybyTest, FliesToTheFlagAndAroundIt) {
    auto& flight = round.make<FlybySequence>("Flyby");
    const Vec3 tee = round.ball.position();
    const double time = filmed(flight, 60);
    // With 510 feet from tee to cup, the flight has to last longer than 10 + 450 / 90 * 0.6 = 13
    // seconds.
    EXPECT_GT(time, 10 + (glm::distance(tee, round.cup) - 60) / 90 * 0.6);
    EXPECT_LT(time, 30);
    EXPECT_NEAR(glm::distance(flight.node().position(), round.cup), 40, 5);
    EXPECT_TRUE(round.cameras().isInView(round.cup));
    // The peak of 2 is rounded down to 1, the middle of a quadratic Bezier curve: half of 2 and a
    // quarter of each end.
    EXPECT_EQ(FlybySequence::MakeSmoothCurve({{0, 0, 0}, {1, 2, 0}, {2, 0, 0}}, 1)[1], Vec3(1, 1, 0));
}

// Each part of the way takes the same time, and the view rests where the next one begins.
TEST_F(FlybyTest, APathOfItsOwnIsFlownFromPlaceToPlace) {
    Node& path = Node::create("FlyByPath", &links.hole().node());
    const Vec3 places[] = {round.cup + Vec3(0, 60, -540), round.cup + Vec3(0, 60, -180)};
    for (const Vec3& place : places) Node::create("place", &path).setPosition(place);
    auto& flight = round.make<FlybySequence>("Flyby");
    round.cameras().CutToSequence(flight);
    // The places are 360 feet apart and the second is about 190 from the cup: 550 feet at 90 a
    // second take 6.1 seconds, and a third of that is about 2.
    const float length = 360 + glm::distance(places[1], round.cup), each = length / 90 / 3;
    EXPECT_LT(glm::distance(flight.node().position(), places[0]), 1);
    round.frames(each / 2);
    EXPECT_NEAR(glm::distance(flight.node().position(), places[0]), 180, 12);
    round.frames(each / 2);
    const Vec3 eye = flight.node().position();
    EXPECT_LT(glm::distance(eye, places[1]), 5);
    round.frame();
    // On average this part went at about 177 feet a second, or 3 feet a frame at 60 frames, so
    // less than 0.3 means that the eye has all but stopped.
    EXPECT_LT(glm::distance(eye, flight.node().position()), 0.3f);
}

TEST_F(FlybyTest, FromAboveTheAimIsFollowedSoftly) {
    auto& above = round.make<PlaceGolferCameraSequence>("PlaceGolfer");
    round.cameras().CutToSequence(above);
    const Vec3 eye = above.node().position(), aim = round.golfer.shotSetupData->aimPosition;
    above.UpdateCameraPositionBasedOnAimer(aim + Vec3(60, 0, 0));
    round.frames(0.3f);
    // After 0.3 seconds the camera is on its way, neither left behind nor already there; the whole
    // 60 feet are due after 5 more.
    EXPECT_GT(above.node().position().x, eye.x + 10);
    EXPECT_LT(above.node().position().x, eye.x + 50);
    round.frames(5);
    EXPECT_NEAR(above.node().position().x, eye.x + 60, 0.1f);
}
