/*
 * Plays shots and putts in front of the game's cameras and fails if the ball is lost from sight,
 * the view whirls or the picture jerks. A FilmedRound drives the world and calls eachFrame after a
 * frame, where most tests let a FilmReport look. begin() has to come before the stretch to be
 * judged, and the numbers have to be read before the next begin() wipes them. Long shots are
 * judged by shares over all holes, since a few bad ones are tolerated; putts are judged one by
 * one.
 */
#include <gtest/gtest.h>

#include "FilmReport.h"
#include "engine/input/Input.h"
#include "physics/course/AllHoles.h"

using namespace Game;

namespace {

struct Totals {
    int shots = 0, lost = 0, fast = 0;
    int fairwayFrames = 0, fairwayWithoutGround = 0, landingFrames = 0, landingSeen = 0;
    float unseenBeforeSwing = 0;
    std::string story;

    // A percentage, and 0 if nothing was counted. That passes the checks with an upper limit but
    // fails the one for the landing place, which asks for at least 90.
    double share(int part, int whole) const { return whole ? 100.0 * part / whole : 0; }
};

std::string nameOf(const CourseHole& hole) { return std::string(hole.course) + " " + std::to_string(hole.number); }

// Every other shot goes up to 18 degrees off the aim.
void filmHole(const CourseHole& where, int shots, Totals& totals) {
    Links links;
    // A failed ASSERT leaves this function alone, not the test that called it: the other holes are
    // still filmed, and the count of shots at the end comes out too low.
    ASSERT_TRUE(links.load(where.course, where.number));
    FilmedRound round(links, where.par());
    FilmReport report(round);
    Random luck{std::uint64_t(where.number)};
    int eyesBelowGround = 0;
    // look() has to run first, because it fills report.last. Where there is no ground to measure
    // from, the height counts as 1, so such a frame is not held against the camera.
    round.eachFrame = [&] {
        report.look();
        eyesBelowGround += CameraGround::heightAbove(report.last->eye).value_or(1) < 0;
    };
    // Games go on until enough shots are played, with nine different starts in turn: game 4 begins
    // with start(1, 1), game 9 again with start(0, 0).
    for (int played = 0, game = 0; played < shots; ++game) {
        round.start(game % 3, game / 3 % 3);
        while (played < shots && round.strokes < 12 && !round.isOnGreen()) {
            // The first shot goes straight at the aim with full power, the second goes astray, and
            // so on. From here on played includes the current shot, so names count from 1.
            const bool isOff = played++ % 2;
            const Vec3 aim = round.proposedAim();
            round.prepare(aim, isOff ? luck.between(0.8f, 1.05f) : 1, isOff ? luck.between(-18.0f, 18.0f) : 0);
            const std::string name =
                nameOf(where) + ", shot " + std::to_string(played) + " from " + std::string(enumText(round.lie()));
            round.film<AimingCameraSequence>("PreAimingCamera", CamTransitionType::FADEIN);
            EXPECT_TRUE(round.cameras().isInView(round.ball.position()) && round.cameras().isInView(aim)) << name;
            // Leaves the aiming camera out, so that unseenBeforeSwing covers just the way from the
            // aim to the swing. The second begin() does the same for the flight.
            report.begin();
            round.film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
            totals.unseenBeforeSwing = std::max(totals.unseenBeforeSwing, report.shot.longestUnseen);
            report.begin();
            // The order matters: strike() launches the ball, and the recorder is read for this
            // shot's flight time afterwards.
            const float watched = round.strike(), flown = round.ball.shotRecorder->replay->results.totalTime;
            EXPECT_EQ(round.dones, 1) << name;
            const FilmReport::Shot& shot = report.shot;
            // A flight of 6 seconds has to be done before 14. strike() gives up after 40, and then
            // dones is still 0.
            EXPECT_LT(watched, flown + 8) << name << ": the player waits";
            EXPECT_LT(shot.fastestLineup, 100) << name;
            EXPECT_EQ(shot.wrongLenses, 0) << name;
            ++totals.shots;
            if (shot.longestUnseen > 0.5f)
                ++totals.lost, totals.story += name + ": no ball for " + std::to_string(shot.longestUnseen) + " s, " +
                                               shot.unseenBy + "\n";
            if (shot.fastestTurn > 150)
                ++totals.fast, totals.story += name + ": " + std::to_string(int(shot.fastestTurn)) +
                                               " degrees a second, " + shot.turnedBy + "\n";
            totals.fairwayFrames += shot.fairwayFrames;
            totals.fairwayWithoutGround += shot.fairwayWithoutGround;
            totals.landingFrames += shot.landingFrames;
            totals.landingSeen += shot.landingSeen;
        }
    }
    EXPECT_EQ(eyesBelowGround, 0) << nameOf(where);
}

}

// What players complain about in golf games: that nobody knows where the ball is.
TEST(Film, TheBallIsSeenFromTheAimToItsRest) {
    const int shotsOfAHole = filmsAll() ? 36 : 16;
    Totals totals;
    for (const CourseHole& hole : allHoles) filmHole(hole, shotsOfAHole, totals);
    const double lost = totals.share(totals.lost, totals.shots), fast = totals.share(totals.fast, totals.shots),
                 bare = totals.share(totals.fairwayWithoutGround, totals.fairwayFrames),
                 landing = totals.share(totals.landingSeen, totals.landingFrames);
    // The limits checked below are those under "least"; the goals are printed for comparison and
    // fail nothing. The story at the end names the shots behind the first two shares.
    std::printf(
        "%d shots                                                         is     least  goal\n"
        "ball out of the picture or hidden for over 0.5 s            %5.1f %%  1.3 %%  1 %%\n"
        "a turn faster than 150 degrees a second, cuts apart         %5.1f %%  0.6 %%  0.5 %%\n"
        "fairway camera: frames without any ground                   %5.1f %%  2 %%    2 %%\n"
        "fairway camera: landing place in sight in the last second   %5.1f %%  90 %%   90 %%\n"
        "from aim to swing: the ball is out of the picture           %5.2f s  never  never\n%s",
        totals.shots, lost, fast, bare, landing, totals.unseenBeforeSwing, totals.story.c_str());
    EXPECT_EQ(totals.shots, shotsOfAHole * int(std::size(allHoles)));
    EXPECT_LE(lost, 1.3);
    EXPECT_LE(fast, 0.6);
    EXPECT_LE(bare, 2);
    EXPECT_GE(landing, 90);
    EXPECT_EQ(totals.unseenBeforeSwing, 0);
}

// The camera over the ball shows where it is meant to come down: the rim of the tee is not in the way. From a cliff one
// looks down at the green itself.
TEST(Film, FromEachTeeTheTargetIsSeenOverTheBall) {
    // An eye 40 feet above the aim and 200 away is on a cliff, as 40 is more than 0.15 * 200 = 30.
    // It has to see a point half a foot above the aim, other tees one 15 feet above it.
    constexpr float steep = 0.15f, aboveGreen = 0.5f, aboveFairway = 15;  // feet; the second is as high as a flag
    int cliffs = 0;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        FilmedRound round(links, where.par());
        for (int tee = 0; tee < 3; ++tee) {
            round.start(tee, 0);
            const Vec3 aim = round.proposedAim();
            round.prepare(aim);
            const Vec3 eye =
                round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN).node().position();
            const bool isCliff = eye.y - aim.y > steep * glm::distance(eye, aim);
            cliffs += isCliff;
            const Vec3 seen = aim + up * (isCliff ? aboveGreen : aboveFairway);
            EXPECT_TRUE(round.cameras().isInView(seen) && !CameraGround::hides(eye, seen))
                << nameOf(where) << ", tee " << tee;
        }
    }
    // Pins down how many tees get the cliff's target, so a changed course or camera cannot move
    // others to it unnoticed.
    EXPECT_EQ(cliffs, 3);
}

// The same however many frames there are, and when they are uneven: the ball does not tremble.
TEST(Film, TheBallMovesSmoothlyAtEveryRate) {
    // The usual run takes the first two, so their order matters: one even rate and one uneven.
    const struct {
        float rate, uneven;  // frames a second; seconds that they differ by
    } cases[] = {{60, 0}, {120, 0.002f}, {90, 0}, {120, 0}, {60, 0.002f}};
    for (auto [rate, uneven] : std::span(cases).first(filmsAll() ? std::size(cases) : 2)) {
        int frames = 0, jolts = 0;
        std::string worst;
        for (const CourseHole& where : filmsAll() ? allHoles : std::vector<CourseHole>{{"whisper", 1}, {"heron", 7}}) {
            Links links;
            ASSERT_TRUE(links.load(where.course, where.number));
            FilmedRound round(links, where.par());
            FilmReport report(round);
            Random hand{1};
            // At 120 frames a second and 0.002 uneven, a frame lasts between 0.0073 and 0.0093
            // seconds.
            round.frameTime = [&] { return 1 / rate + hand.between(-uneven / 2, uneven / 2); };
            round.eachFrame = [&] { report.look(); };
            round.start(0, 0);
            while (round.strokes < (filmsAll() ? 3 : 2) && !round.isOnGreen()) {
                round.prepare(round.proposedAim());
                report.begin();
                round.shoot();
                frames += report.shot.frames, jolts += report.shot.jolts;
                if (report.shot.jolts)
                    worst += nameOf(where) + ": " + std::to_string(report.shot.worstJolt) + " pixels at " +
                             std::to_string(report.shot.joltAt) + " s, " + report.shot.joltedBy + "\n";
            }
        }
        // What is left comes right after a bounce: the record of a shot is good to a tenth of a foot.
        std::printf("%g frames a second, %g s uneven: %d of %d jolt\n", rate, uneven, jolts, frames);
        // One jolt in 2000 frames is the most that passes. If no frame was measured, 0 / 0 is not
        // a number and the comparison fails too.
        EXPECT_LE(100.0 * jolts / frames, 0.05) << worst;
    }
}

TEST(Film, PuttsAreSeenCalmlyWithTheCup) {
    const int puttsOfAHole = filmsAll() ? 20 : 3;
    int all = 0;
    for (const CourseHole& where : allHoles) {
        Links links;
        ASSERT_TRUE(links.load(where.course, where.number));
        FilmedRound round(links, where.par());
        FilmReport report(round);
        round.eachFrame = [&] {
            if (!round.ball.shotResultsData->isBallInCup) report.look();  // what follows is the celebration
        };
        Random luck{std::uint64_t(where.number)};
        // i counts the tries and putts those that lay on the green. The limit of ten tries a putt
        // ends the loop on a hole where few places fit, and the count after all holes then shows
        // it.
        for (int i = 0, putts = 0; putts < puttsOfAHole && i < 10 * puttsOfAHole; ++i) {
            round.start(0, i % 3);
            const float distance = luck.between(3.0f, i % 4 ? 24.0f : 45.0f), angle = luck.between(0.0f, 360.0f);
            const Vec3 place = round.onGround(round.cup + rotation(angle, up) * forward * distance);
            if (!round.isGreen(place)) continue;
            round.ball.placeBallAtPosition(place);
            // With 0 strokes prepare() would set the putt up as a tee shot.
            round.strokes = 2;
            round.preparePutt(round.cup, distance * luck.between(0.8f, 1.2f), luck.between(-4.0f, 4.0f));
            const std::string name = nameOf(where) + ", putt " + std::to_string(i) + " of " + std::to_string(distance);
            round.film<PuttingSwingCameraSequence>("PrePuttingSwingCamera", CamTransitionType::FADEIN);
            EXPECT_TRUE(round.cameras().isInView(round.ball.position())) << name;
            EXPECT_TRUE(round.cameras().isInView(round.cup)) << name;
            report.begin();
            round.strike();
            ++putts, ++all;
            EXPECT_EQ(round.dones, 1) << name;
            EXPECT_LT(report.shot.longestUnseen, 0.5f) << name << ", " << report.shot.unseenBy;
            // After the ball has dropped the camera should still be moving: more than half a foot
            // in half a second.
            if (round.isHoled) {
                const Vec3 eye = round.cameras().CurrentCameraTransform()->position();
                round.frames(0.5f);
                EXPECT_GT(glm::distance(eye, round.cameras().CurrentCameraTransform()->position()), 0.5f)
                    << name << ": nobody circles the hole";
            }
            if (distance < 25) EXPECT_LT(report.shot.fastestTurn, 45) << name;
        }
    }
    EXPECT_EQ(all, puttsOfAHole * int(std::size(allHoles)));
}

// A long hole without any is filmed all the same, and so is a ball that stays where it lands.
TEST(Film, AHoleNeedsNoFairwayCameras) {
    Links links;
    ASSERT_TRUE(links.load("whisper", 4));
    ASSERT_TRUE(links.hole().FairwayCamLocators.empty());
    FilmedRound round(links, 5);
    round.start(0, 0);
    round.prepare(round.proposedAim());
    round.film<SwingCameraSequence>("SwingCamera", CamTransitionType::FADEIN);
    // strike() would stop watching at 40 seconds by itself, so less than 20 shows that the camera
    // came to its own end.
    EXPECT_LT(round.strike(), 20);
    EXPECT_EQ(round.dones, 1);
}
