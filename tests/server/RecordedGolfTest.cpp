/*
 * Flies recorded golf shots again in the simulated world and compares the end of each flight with
 * its record, then asks the collection for rounds and shots by what they should yield. The suite
 * runs once for each hole of allHoles, and one loaded hole serves all the shots flown in a test.
 * Faults of a flight come back as text, so a failure tells what went wrong, and an empty text
 * means that the shot is right.
 */
#include "../Switches.h"
#include "server/RecordedGolf.h"

#include <gtest/gtest.h>

#include "../physics/course/AllHoles.h"
#include "../play/PlayedHole.h"

namespace Game {

namespace {

const std::string made = "build/content";

// Keeps the hole and its ball from one flight to the next; each launch takes its start from the
// record.
struct Gallery : PlayedHole {
    explicit Gallery(const CourseHole& which) { load(which.course, which.number); }

    // As a client does that was sent the record. Tells what is wrong with it, if anything is.
    std::string fly(const ReplayShotData& sent) {
        // Goes through JSON and back, so a value that gets lost on the way to a client shows up
        // here.
        const auto shot = fromJson<ReplayShotData>(toJson(sent));
        const ShotReplayDataModel& record = *shot.shotReplayData;
        const Vec3 cup = hole().Pins.at(std::size_t(shot.courseConfig->pin))->position();
        Ball& ball = *player->ball;
        ball.holePosition = cup;
        ball.launchFromReplayData(shot.shotSetupData, shot.shotReplayData);
        constexpr float quick = 20;
        ball.setPlaybackSpeed(quick);
        // At most 3600 frames, so a ball that never comes to rest is reported instead of hanging
        // the test.
        constexpr int longest = 60 * 60;
        for (int i = 0; i < longest && ball.isBallInMotion(); ++i) world.frame();

        // In the cup the ball lies deeper than the hole, and in water it has sunk a little.
        const Vec3 rest = record.results.stopPosition;
        // Sunk is asked first, then water and the like, so a holed ball is held to 0.7 ft whatever
        // else its results say.
        const float allowed = record.sunk ? 0.7f : record.results.isNonPlayable() ? 2 : 0.5f;
        std::string faults;
        if (ball.isBallInMotion()) faults += "never ends; ";
        if (glm::distance(ball.position(), rest) > allowed)
            faults += "rests " + std::to_string(glm::distance(ball.position(), rest)) + " ft beside; ";
        if ((ball.ballState == Ball::BallStates::BALLSTATE_SUNK) != record.sunk) faults += "drops for one of them; ";
        // What was played on another ground hangs in the air, or lies below.
        if (record.sunk && glm::distance(rest, cup) > 1) faults += "drops where no cup is; ";
        if (!record.sunk && !record.results.isNonPlayable() &&
            std::abs(computePositionOnGround(rest + engine::up).y - rest.y) > 0.5f)
            faults += "does not lie on the ground; ";
        return faults;
    }
};

struct RecordedHole : testing::TestWithParam<CourseHole> {};

}

// RECORDED_SHOTS=all ./test RecordedHole flies every shot; else it is one round of each tee, and some single shots.
TEST_P(RecordedHole, RestsWhereItsRecordsSay) {
    const RecordedGolf golf(made, GetParam().course, GetParam().number);
    ASSERT_FALSE(golf.rounds().empty());
    const bool areAllWanted = bool(switches::recordedShots);
    Gallery gallery(GetParam());
    std::set<int> tees;
    for (const auto& round : golf.rounds()) {
        // insert tells whether the tee is new, so without the switch only the first round from
        // each tee is flown.
        if (!tees.insert(round.tee).second && !areAllWanted) continue;
        Vec3 next = gallery.hole().Tees.at(std::size_t(round.tee))->position();
        const auto shots = golf.shotsOf(round);
        ASSERT_EQ(int(shots.size()), round.strokes);
        for (const auto& shot : shots) {
            SCOPED_TRACE("round " + std::to_string(round.number) + ", shot " + std::to_string(shot.shotIndex));
            const auto& results = shot.shotReplayData->results;
            EXPECT_EQ(gallery.fly(shot), "");
            // A shot must begin within a foot of where the last playable one ended. After an
            // unplayable one the place stays as it was, so the next shot is expected from the same
            // spot.
            EXPECT_LT(glm::distance(results.startPosition, next), 1) << "begins elsewhere";
            // The last shot of a round drops, and no earlier one does.
            EXPECT_EQ(shot.shotReplayData->sunk, &shot == &shots.back());
            if (!results.isNonPlayable()) next = results.stopPosition;
        }
    }
    for (const auto& shot : golf.shots()) {
        // Without the switch, only numbers divisible by 4 are flown.
        if (shot.number % 4 && !areAllWanted) continue;
        const ReplayShotData record = golf.recordOf(shot);
        EXPECT_EQ(gallery.fly(record), "") << "shot " << shot.number;
        // A holed shot counts as 0 feet, whatever distance its results hold.
        EXPECT_NEAR(record.shotReplayData->sunk ? 0 : record.shotReplayData->results.distanceToHole, shot.feet, 0.1f);
    }
}

// A page knows the strokes that a resident takes, and wants to show them.
TEST_P(RecordedHole, HasARoundForWhateverAResidentScores) {
    const RecordedGolf golf(made, GetParam().course, GetParam().number);
    World world;
    const World::Scope scope(world);
    const int par = GetParam().par();
    // Three tees, four scores and two skills make 24 searches; on a par 4 the scores are 3 to 6.
    for (int tee = 0; tee < 3; ++tee)
        for (int strokes = par - 1; strokes <= par + 2; ++strokes)
            for (float skill : {0.2f, 0.8f}) {
                const auto* round = golf.findRound(tee, strokes, skill);
                ASSERT_TRUE(round) << "tee " << tee << ", strokes " << strokes;
                EXPECT_EQ(round->strokes, strokes);
            }
}

TEST(RecordedGolf, FindsAShotByWhereItEnds) {
    const RecordedGolf golf(made, "heron", 3);
    ASSERT_FALSE(golf.shots().empty());
    const Vec3 from = golf.shots().front().from;
    const int pin = golf.shots().front().pin;
    for (float feet : {0.0f, 3.0f, 12.0f, 30.0f}) {
        const auto* shot = golf.findShot(from, pin, feet);
        ASSERT_TRUE(shot);
        // The further from the cup, the looser the match: within 1 ft for a holed shot, but 21.5
        // to 38.5 ft when 30 are wanted.
        EXPECT_NEAR(shot->feet, feet, 1 + feet * 0.25f);
    }
    // From a start 50 ft away nothing fits, and the answer is null rather than the nearest shot.
    EXPECT_FALSE(golf.findShot(from + Vec3(50, 0, 0), pin, 10));
    // A hole without records gives an empty collection and does not throw.
    EXPECT_TRUE(RecordedGolf(made, "heron", 99).rounds().empty());
}

// Names each case by course and number, such as heron3, so a single hole can be picked with a
// filter.
INSTANTIATE_TEST_SUITE_P(Holes, RecordedHole, testing::ValuesIn(allHoles), [](const auto& info) {
    return std::string(info.param.course) + std::to_string(info.param.number);
});

}
