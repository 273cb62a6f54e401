#pragma once
#include "engine/async/Promise.h"
#include "features/leaderboards/LeaderboardEntry.h"

namespace Game {

struct UserLeaderboardRecord {
    LeaderboardEntry entry;
    int totalEntries = 0;  // of the whole board
    static void describe(auto& f) {
        f("entry", &UserLeaderboardRecord::entry), f("totalEntries", &UserLeaderboardRecord::totalEntries);
    }
};

struct LeaderboardClimb {
    int rank = 0, places = 0;  // where the player stands now, and by how many places that is higher up
};

// The board of all players, by their trophies. Each call asks the server; all lists come in the order of the places.
class LeaderboardServiceApi {
public:
    using Entries = std::vector<LeaderboardEntry>;
    static constexpr int NUM_TOP_LEADERBOARD_ENTRIES = 100;
    static constexpr int NUM_ENTRIES_ABOVE = 50, NUM_ENTRIES_BELOW = 50;

    virtual ~LeaderboardServiceApi() = default;
    virtual Promise<UserLeaderboardRecord> getUserLeaderboardEntry() = 0;
    virtual Promise<Entries> getTopLeaderboardEntries() = 0;
    // Both ranks are in it.
    virtual Promise<Entries> getLeaderboardEntriesRange(int minRank, int maxRank) = 0;
    virtual Promise<Entries> getLocalLeaderboardEntries() = 0;    // around the player
    virtual Promise<Entries> getFriendsLeaderboardEntries() = 0;  // with the player's; `rank` is among them
    // The player's place among friends, from 0, before the last matches brought these trophies, wins and losses. Throws
    // std::invalid_argument when the player is not in the list.
    virtual int calculatePreviousFriendsIndex(const Entries& friendsLeaderboard, const std::string& userId,
                                              int trophies, int wins, int losses) const = 0;
    // What the last matches have brought; none if the player is not higher up, or has been told.
    virtual std::optional<LeaderboardClimb> getClimb() const = 0;
    virtual void forgetClimb() = 0;
};
std::shared_ptr<LeaderboardServiceApi> makeLeaderboardService();

}
