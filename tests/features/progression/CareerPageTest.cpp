/*
 * Tells the server a row of finished holes, shots, matches and events as if they had just been
 * played, then asks for the player's summary through the user service. The expected numbers show
 * which deeds count, and that the counts are kept both for the player and for each ball.
 */
#include "features/progression/server/CareerPage.h"

#include "../../server/InCall.h"
#include "account/UserServiceApi.h"
#include "features/progression/server/ShotDeed.h"

using namespace Game;

TEST(CareerPage, TheSummaryCountsWhatOthersTell) {
    LocalGame ada;
    ada.signInAs("Ada");
    getService<UserServiceApi>().loginUser({});
    ada.run(1);
    // The ball of a hole is taken from its shots, so one shot is enough to credit it.
    auto hole = [](int strokes, int par, const char* ball, bool isHoled = true) {
        HolePlayed played{.on = {.mode = PlayedIn::Match, .par = par}, .strokes = strokes, .isHoled = isHoled};
        played.shots.push_back({.ballId = ball});
        return played;
    };
    auto shot = [](ShotPlayed::Kind kind, float yards, const char* ball, bool isForTheRecord = true) {
        return ShotPlayed{.kind = kind, .ballId = ball, .yards = yards, .isForTheRecord = isForTheRecord};
    };
    ada.asServer([&](ServerCall& call) {
        auto tell = [&call](const auto& deed) { call.server.tell(call, deed); };
        // A 1 on a par 3 is a hole in one and not also an eagle. A 2 on a par 5 is the albatross,
        // a 2 on a par 4 the eagle, and each 3 on a par 4 a birdie. The hole that was not holed
        // counts for nothing.
        tell(hole(1, 3, "breeze")), tell(hole(2, 5, "breeze")), tell(hole(2, 4, "dewdrop"));
        tell(hole(3, 4, "breeze")), tell(hole(3, 4, "dewdrop")), tell(hole(4, 4, "breeze"));
        tell(hole(3, 4, "breeze", false));
        tell(shot(ShotPlayed::Kind::Drive, 250, "breeze")), tell(shot(ShotPlayed::Kind::Drive, 260, "dewdrop"));
        tell(shot(ShotPlayed::Kind::Drive, 300, "breeze", false)), tell(shot(ShotPlayed::Kind::Putt, 12, "breeze"));
        tell(MatchPlayed{.end = MatchPlayed::End::Won, .coins = 500});
        tell(MatchPlayed{.end = MatchPlayed::End::Lost});
        tell(EventEnded{.on = {.mode = PlayedIn::Battle}, .rank = 1, .competitors = 100, .coins = 4000});
    });
    const auto asked = getService<UserServiceApi>().getUserSummary(ada.player().id);
    ada.run(2);
    ASSERT_TRUE(asked.isResolved()) << ada.report();
    const UserSummary& summary = asked.value();
    EXPECT_EQ(summary.holesInOne, 1);
    EXPECT_EQ(summary.albatrosses, 1);
    EXPECT_EQ(summary.eagles, 1);
    EXPECT_EQ(summary.birdies, 2);
    // Shots are told in yards and summed up in feet: 260 * 3 = 780. The drive of 300 is not for
    // the record.
    EXPECT_EQ(summary.longestDrive, 780) << "feet";
    EXPECT_EQ(summary.longestPutt, 36);
    EXPECT_EQ(summary.coinsWon, 4500);
    EXPECT_EQ(summary.battleWins, 1);
    ASSERT_TRUE(summary.ballCollection.ballStats.contains("breeze"));
    const GameplayStats& breeze = summary.ballCollection.ballStats.at("breeze");
    // One of each: the second birdie and the eagle belong to the other ball.
    EXPECT_EQ(breeze.holeInOnes + breeze.albatrosses + breeze.birdies, 3);
    EXPECT_EQ(breeze.eagles, 0);
    EXPECT_EQ(breeze.longestDrive, 750);
}
