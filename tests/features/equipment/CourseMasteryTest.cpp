/*
 * The first test plays twenty rounds on two courses through the server, claims what they earned
 * and checks the player's progress after each round against a table. The table's rows build on one
 * another, so their order matters. Score strings become played holes, the holes become pending
 * claims, and paid claims raise the percentage, the pin tier and the finished tiers. The other
 * tests cover a refused question that is asked again, the price of pins by the number of holes,
 * and debug commands that change the document of testers alone.
 */
#include "GearGame.h"
#include "OwnChallenges.h"
#include "engine/text/PlainText.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "features/social/server/Residents.h"
#include "physics/ground/GolfPhysicsUtils.h"

using namespace Game;

namespace {

// Scores against par, x for a hole that was given up. Behind them, what the round was played with and what came of it.
struct Round {
    // Holes, birdies and streak run on from the earlier rounds of the same course, while percent
    // and tier span both courses. Claims are those that this round adds. So whisper's second round
    // has a streak of 6: two holes left over from its first round and four more.
    const char *course, *scores;
    float drive, putt;  // yards, feet
    int holes, birdies, streak, claims, percent;
    CourseMasteryTier tier;
    int tiersDone;  // of the course
};
// The percentages are points out of 360, rounded down. The first round's two claims bring 20
// points, which is 5.6 percent and shows as 5; the next claim makes it 30 points and 8 percent. A
// score above par or an x sets the streak back to 0, but the hole still counts as played. A -2
// counts among the birdies too.
constexpr Round rounds[] = {
    {"heron", "+1 0 0 0 -1 0 0 +1 +2", 231, 8, 9, 1, 0, 2, 5, CourseMasteryTier::BRONZE, 0},
    {"heron", "0 0 0 0 0 0 +1 0 0", 240, 8, 18, 1, 2, 1, 8, CourseMasteryTier::BRONZE, 0},
    {"heron", "0 -1 0 0 0 0 0 0 0", 251, 12, 27, 2, 11, 2, 19, CourseMasteryTier::BRONZE, 0},
    {"whisper", "0 +1 0 0", 240, 11, 4, 0, 2, 2, 25, CourseMasteryTier::BRONZE, 1},
    {"heron", "0 0 0 0 -1 -1 0 0 0", 252, 22, 36, 4, 20, 2, 36, CourseMasteryTier::SILVER, 1},
    {"heron", "+1 0 -1 0 0 0 0 0 0", 228, 5, 45, 5, 8, 0, 36, CourseMasteryTier::SILVER, 1},
    {"whisper", "-1 0 0 -2", 250, 21, 8, 2, 6, 0, 36, CourseMasteryTier::SILVER, 1},
    {"heron", "0 0 0 0 0 0 0 0 x", 260, 9, 54, 5, 0, 1, 41, CourseMasteryTier::SILVER, 1},
    {"heron", "-1 -1 0 0 -1 0 0 0 0", 271, 9, 63, 8, 9, 0, 41, CourseMasteryTier::SILVER, 1},
    {"heron", "0 0 0 0 0 0 0 0 0", 270, 9, 72, 8, 18, 0, 41, CourseMasteryTier::SILVER, 1},
    {"whisper", "0 0 0 0", 251, 30, 12, 2, 10, 2, 52, CourseMasteryTier::GOLD, 2},
    {"heron", "-2 0 0 -1 0 0 -1 0 0", 272, 9, 81, 11, 27, 1, 58, CourseMasteryTier::GOLD, 2},
    {"heron", "+3 -1 0 -1 0 0 -1 0 0", 272, 9, 90, 14, 8, 1, 66, CourseMasteryTier::GOLD, 2},
    {"whisper", "x -1 0 0", 251, 31, 16, 3, 3, 1, 75, CourseMasteryTier::GOLD, 2},
    {"heron", "-1 -1 -1 -1 0 0 -1 0 0", 272, 9, 99, 19, 17, 1, 83, CourseMasteryTier::MASTERED, 2},
    {"heron", "-1 -1 -1 -1 -1 0 -1 0 0", 280, 9, 108, 25, 26, 1, 91, CourseMasteryTier::MASTERED, 3},
    {"whisper", "0 0 0 0", 251, 32, 20, 3, 7, 0, 91, CourseMasteryTier::MASTERED, 2},
    {"heron", "0 0 0 0 0 0 0 0 0", 280, 9, 117, 25, 35, 0, 91, CourseMasteryTier::MASTERED, 3},
    {"heron", "0 0 0 0 0 0 0 0 0", 280, 9, 126, 25, 44, 0, 91, CourseMasteryTier::MASTERED, 3},
    {"whisper", "0 0 0 0", 251, 32, 24, 3, 11, 1, 100, CourseMasteryTier::MASTERED, 3}};

// Turns one score into the hole that the server is told about. A +1 on heron's first hole, a par
// 4, becomes 5 strokes, and the x on its last hole, a par 5, becomes 11. The course must have pars
// here and the hole must lie within them, since the index into the list isn't checked.
HolePlayed holeOf(const Round& round, const std::string& score, int hole) {
    static const std::map<std::string, std::vector<int>> pars = {{"heron", {4, 4, 3, 5, 4, 4, 3, 4, 5}},
                                                                 {"whisper", {4, 5, 3, 3}}};
    HolePlayed played{.on = {.mode = PlayedIn::Match, .course = round.course, .hole = hole}};
    played.on.par = pars.at(round.course)[std::size_t(hole)];
    // The x must be told apart before the strokes are counted, because std::stoi would throw on
    // it.
    played.isHoled = score != "x", played.isFailed = !played.isHoled;
    played.strokes = played.on.par + (played.isHoled ? std::stoi(score) : 6);
    // Par threes get no drive, so the round's driving distance counts on the longer holes alone.
    if (played.on.par > 3)
        played.shots.push_back({.kind = ShotPlayed::Kind::Drive, .yards = round.drive, .isForTheRecord = true});
    // The putt is given in feet in the table and in yards to the server. On a hole that was given
    // up it is neither holed nor for the record, so its length must not help any challenge.
    played.shots.push_back({.kind = ShotPlayed::Kind::Putt,
                            .yards = round.putt * GolfPhysicsUtils::FEET_TO_YARDS,
                            .isHoled = played.isHoled,
                            .isForTheRecord = played.isHoled});
    return played;
}

}

// Each round is played, and all that it has earned is claimed.
TEST(CourseMastery, TwentyRoundsAreWorthWhatATableSays) {
    // Each of these needs the one before: the server reads from the folders of the challenges, and
    // the game talks to the server. They go away in the reverse order, so the server is still
    // there while the game ends.
    OwnChallenges own;
    GameServer server({.content = own.folder.string(), .bundles = own.bundles.string()});
    GearGame game({.server = &server});
    auto& service = game.mastery();
    const auto courses = game.answerTo(service.getCourseMasteryInfo());
    ASSERT_EQ(courses.size(), 2u);
    // A new player starts at 0 of 240 points, the figure that the end of the test finds filled.
    EXPECT_EQ(service.getCoursePointsCompletion(courses.at("heron")), (Pair{0, 240}));
    std::map<std::string, int> tiersDone;
    int number = 0;
    for (auto& round : rounds) {
        SCOPED_TRACE("round " + std::to_string(++number));
        // The whole round is told within one call on the server, a hole for each score, with the
        // index counting up from 0 in step with the pars.
        game.asServer([&](ServerCall& call) {
            std::istringstream scores(round.scores);
            int hole = 0;
            for (std::string score; scores >> score;) call.server.tell(call, holeOf(round, score, hole++));
        });
        const auto& course = courses.at(round.course);
        // Looked up anew at each use, so that a check after a claim sees the progress as it is
        // then and not as it was before.
        auto progress = [&]() -> const CourseMasteryProgress& {
            return game.user().courseMastery->courseProgress.at(round.course);
        };
        EXPECT_EQ(progress().holesPlayed, round.holes);
        EXPECT_EQ(progress().getScoreCountAtOrBelow(-1), round.birdies);
        EXPECT_EQ(progress().getStreakAtOrBelow(0), round.streak);
        EXPECT_EQ(progress().getClaimableItems(), round.claims);
        // The loop walks over a copy, since claiming takes entries out of the list that is being
        // read.
        for (const auto& claim : std::vector(progress().pendingClaims)) {
            // What a claim is worth grows by 10 with each tier. One challenge through three tiers
            // makes 10 + 20 + 30 = 60 points, and four of them make heron's 240.
            const int points = 10 + 10 * int(claim.completedTier);
            // Both requests go out before either answer is awaited, as with a double tap. The
            // first must bring the points and the second must still be answered, with 0.
            const auto first =
                service.claimCourseMasteryChallengePoints(course.course, claim.challengeId, claim.completedTier);
            const auto again =
                service.claimCourseMasteryChallengePoints(course.course, claim.challengeId, claim.completedTier);
            EXPECT_EQ(game.answerTo(first), points);
            EXPECT_EQ(game.answerTo(again), 0) << "paid once";
        }
        const CourseMasteryUserData& mastery = *game.user().courseMastery;
        EXPECT_EQ(mastery.percentageCompleted, round.percent);
        EXPECT_EQ(mastery.masteryPinTier, round.tier);
        // Counts the tiers of this course whose reward has been taken. The loop runs only when the
        // round has finished a new one: whisper's first round goes from 0 to 1 and claims a
        // reward, its second stays at 1 and skips the loop.
        int& done = tiersDone[round.course];
        for (; done < round.tiersDone; ++done) {
            const auto tier = CourseMasteryTier(done);
            EXPECT_TRUE(service.getTierCompleteForCourse(course, tier));
            // The list must hold this tier and nothing else, so a reward taken in an earlier round
            // may not turn up again.
            EXPECT_EQ(progress().pendingTierRewards, std::vector{tier});
            EXPECT_FALSE(game.answerTo(service.claimCourseMasteryTierCompletionReward(course.course, tier))
                             .pinCardPacks.empty());
        }
        EXPECT_EQ(progress().getClaimableItems(), 0);
    }
    // Heron's claims in the table add up to 12 and whisper's to 6, and their points to 240 + 120 =
    // 360. Three tiers on each of two courses make the six completed ones.
    const CourseMasteryUserData& mastery = *game.user().courseMastery;
    EXPECT_EQ(mastery.coursesMastered, 2);
    EXPECT_EQ(mastery.completedTiers, 6);
    EXPECT_EQ(service.getCoursePointsCompletion(courses.at("heron")), (Pair{240, 240}));
    EXPECT_EQ(service.getCourseMissionCompletion(courses.at("whisper")), (Pair{6, 6}));
    const auto summary = game.answerTo(getService<UserServiceApi>().getUserSummary(game.player().id));
    EXPECT_EQ(summary.userCourseMasterySummary->totalPoints, 360);
    EXPECT_EQ(summary.userCourseMasterySummary->challengesCompleted.at("heron"), 12);
    const auto& residents = allResidents(server);
    // The resident with the highest skill stands for the others. The list must not be empty, since
    // the result is dereferenced at once.
    const Resident& best = *std::ranges::max_element(residents, {}, &Resident::skill);
    const auto bestSummary = game.answerTo(getService<UserServiceApi>().getUserSummary(best.id));
    EXPECT_GT(bestSummary.userCourseMasterySummary->percentageCompleted, 25) << "who has always been here has come far";
}

TEST(CourseMastery, AFailedClaimOrQuestionCanBeRepeated) {
    OwnChallenges own;
    GameServer server({.content = own.folder.string(), .bundles = own.bundles.string()});
    GearGame game({.server = &server});
    // The server refuses this command by its name until the list is cleared. The second question
    // must then reach the server and bring both courses, so a refusal may not be kept as the
    // answer.
    server.faults.refusedCommands["GetCourseMasteryInfoCommand"] = {"not now", "INTERNAL_ERROR", ""};
    const auto first = game.mastery().getCourseMasteryInfo();
    game.run(1);
    EXPECT_TRUE(first.isRejected());
    server.faults.refusedCommands.clear();
    EXPECT_EQ(game.answerTo(game.mastery().getCourseMasteryInfo()).size(), 2u);
}

TEST(CourseMastery, PinsAreChargedByWhatIsPlayed) {
    GearGame game;
    auto& service = game.mastery();
    // Builds a division with one stage for each number, having that many holes.
    auto cost = [&service](std::vector<int> stages) {
        TournamentConfigItem::DivisionConfig division;
        for (int holes : stages) division.stages.emplace_back().holeInfo.resize(std::size_t(holes));
        return service.getTournamentPinCost(division);
    };
    // The four prices fit three pins for each nine holes begun: 18 holes cost 6, 10 holes begin a
    // second nine and cost 6 as well, 9 cost 3, and a division without stages costs nothing.
    EXPECT_EQ(cost({9, 9}), 6);
    EXPECT_EQ(cost({10}), 6);
    EXPECT_EQ(cost({9}), 3);
    EXPECT_EQ(cost({}), 0);
    EXPECT_EQ(service.getBattlePinCost(0), service.getBattlePinCost(1));
    EXPECT_EQ(service.getMasteryPinVCBoost(CourseMasteryTier::GOLD), 7);
    // At 25 percent the tier is still BRONZE, as after the fourth round above. A figure beyond 100
    // must still find a tier, the highest.
    EXPECT_EQ(service.getMasteryTierByPercentComplete(25), CourseMasteryTier::BRONZE);
    EXPECT_EQ(service.getMasteryTierByPercentComplete(101), CourseMasteryTier::MASTERED);
}

// The commands answer everybody, since a refusal would restart the game of the player who sends them.
TEST(CourseMastery, WhatTestersMayDoChangesNothingForOthers) {
    // A new game for each pass keeps the permission and the changes of one from reaching the
    // other.
    for (const bool isTester : {false, true}) {
        SCOPED_TRACE(isTester);
        GearGame game;
        game.asServer([&](ServerCall& call) {
            if (isTester) call.player.change<User>().permissions.insert(UserPermission::SUPERUSER);
        });
        const CourseMasteryDebugTarget target{.targetTier = CourseMasteryTier::GOLD, .autoComplete = true};
        // Taken after the permission was granted, since that changes the document too. Both
        // commands are compared with this one state, so for an ordinary player neither may leave a
        // trace.
        const std::string before = writeJson(game.document());
        game.answerTo(game.connection->runCommand<CompleteCourseMasteryTierChallengesDebugCommand>(target));
        EXPECT_EQ(writeJson(game.document()) == before, !isTester);
        game.answerTo(game.connection->runCommand<CompleteCourseMasteryPinTierDebugCommand>(target));
        EXPECT_EQ(writeJson(game.document()) == before, !isTester);
        EXPECT_EQ(game.failure(), "");
    }
}
