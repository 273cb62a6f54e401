/*
 * Checks the leaderboards through the client's service against a live server: how a win moves a
 * player, what each list holds, and how the place among friends before a match is worked out.
 * answer() runs the visit until a request is settled, and win() changes the standing on the server
 * without a match being played.
 */
#include "LeagueVisit.h"

using namespace Game;

namespace {

const Instant evening = *readInstant("2027-01-04T18:00:00Z");

template <class T>
T answer(LeagueVisit& visit, const Promise<T>& asked) {
    // A rejected or unanswered request fails the test and gives an empty T, so the checks that
    // follow still run.
    visit.runUntil([&] { return !asked.isPending(); });
    EXPECT_TRUE(asked.isResolved()) << visit.report();
    return asked.isResolved() ? asked.value() : T();
}

// Tells of a match whose trophies stand in the document already, as the page of matches does.
void win(LeagueVisit& visit, int trophies) {
    // The standing is changed before the event is told, so whoever hears MatchPlayed already finds
    // the new trophies in the document.
    visit.asServer([&](ServerCall& call) {
        TourEntry& tour = call.player.change<User>().h2hUserData->getTourEntry(1);
        tour.trophies += trophies, ++tour.wins;
        call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won, .coins = 200, .trophies = trophies});
    });
}

}

TEST(Leaderboard, APlayerMovesWithTheirOwnMatchAtOnce) {
    GameServer server;
    LeagueVisit ada(server, "Ada", evening);
    auto& board = getService<LeaderboardServiceApi>();
    const auto first = answer(ada, board.getUserLeaderboardEntry());
    EXPECT_GT(first.totalEntries, 3000);
    EXPECT_GT(first.entry.rank, 2900) << "who has no trophies yet stands near the end";
    win(ada, 500);
    const auto then = answer(ada, board.getUserLeaderboardEntry()).entry;
    EXPECT_LT(then.rank, first.entry.rank);
    EXPECT_EQ(then.rowData.trophies, 500);
    EXPECT_EQ(then.rowData.wins, 1);

    const auto around = answer(ada, board.getLocalLeaderboardEntries());
    // The list is the player with 50 neighbours on either side: 50 + 1 + 50 = 101, which puts the
    // player at index 50 and the first row 50 ranks higher.
    ASSERT_EQ(around.size(), 101u);
    EXPECT_EQ(around[50].userId, ada.user().id);
    EXPECT_TRUE(std::ranges::is_sorted(around, LeaderboardEntry::DESCENDING_SORT));
    EXPECT_EQ(around.front().rank, then.rank - 50);
    const auto top = answer(ada, board.getTopLeaderboardEntries());
    ASSERT_EQ(top.size(), 100u);
    EXPECT_EQ(top.front().rank, 1);
    const auto friends = answer(ada, board.getFriendsLeaderboardEntries());
    ASSERT_EQ(friends.size(), 1u) << "the player alone";
    EXPECT_EQ(friends[0].rank, 1);
}

TEST(Leaderboard, ThePlaceAmongFriendsBeforeAMatch) {
    GameServer server;
    LeagueVisit ada(server, "Ada", evening);
    auto& board = getService<LeaderboardServiceApi>();
    const std::vector<LeaderboardEntry> friends{{1, "b", {50, 4, 0}}, {2, "a", {40, 1, 1}}, {3, "c", {40, 0, 0}}};
    EXPECT_TRUE(std::ranges::is_sorted(friends, LeaderboardEntry::DESCENDING_SORT));
    EXPECT_EQ(board.calculatePreviousFriendsIndex(friends, "b", 0, 0, 0), 0);
    // Takes the match back out: 50 - 12 = 38 trophies, fewer than the 40 of the two others, so "b"
    // stood last, at index 2.
    EXPECT_EQ(board.calculatePreviousFriendsIndex(friends, "b", 12, 1, 0), 2);
    // A loss counts the other way: 40 + 20 = 60 is more than the 50 of "b", so "c" stood first.
    EXPECT_EQ(board.calculatePreviousFriendsIndex(friends, "c", -20, 0, 1), 0) << "they have lost some";
    EXPECT_THROW(board.calculatePreviousFriendsIndex(friends, "x", 0, 0, 0), std::invalid_argument);
}
