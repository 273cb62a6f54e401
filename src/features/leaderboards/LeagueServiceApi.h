#pragma once
#include <tuple>

#include "engine/async/Promise.h"
#include "features/leaderboards/LeagueUserData.h"

namespace Game {

struct LeagueLeaderboardEntry {
    std::string userId;
    std::int64_t coins = 0;  // won in this league
    int gamesPlayed = 0;     // matches
    int tiebreaker = 0;

    // The better one first: more coins, then more matches, then the lower tiebreaker.
    static bool DESCENDING_SORT(const LeagueLeaderboardEntry& a, const LeagueLeaderboardEntry& b) {
        return std::tuple(b.coins, b.gamesPlayed, a.tiebreaker) < std::tuple(a.coins, a.gamesPlayed, b.tiebreaker);
    }
    static void describe(auto& f) {
        f("userId", &LeagueLeaderboardEntry::userId), f("coins", &LeagueLeaderboardEntry::coins);
        f("games", &LeagueLeaderboardEntry::gamesPlayed), f("tiebreaker", &LeagueLeaderboardEntry::tiebreaker);
    }
};

struct LeagueLeaderboard {
    std::string leagueId;
    int divisionId = 0;
    std::vector<LeagueLeaderboardEntry> entries;  // in the order of their places
    // The last who is promoted and the first who is relegated, from 0; absent when nobody is.
    std::optional<int> maxPromotionIndex, minRelegationIndex;

    std::optional<int> indexOf(const std::string& userId) const {
        const auto found = std::ranges::find(entries, userId, &LeagueLeaderboardEntry::userId);
        return found == entries.end() ? std::nullopt : std::optional(int(found - entries.begin()));
    }
    int numPromoted() const { return maxPromotionIndex ? *maxPromotionIndex + 1 : 0; }
    int numRelegated() const { return minRelegationIndex ? int(entries.size()) - *minRelegationIndex : 0; }
    static void describe(auto& f) {
        f("leagueId", &LeagueLeaderboard::leagueId), f("divisionId", &LeagueLeaderboard::divisionId);
        f("entries", &LeagueLeaderboard::entries);
        f("maxPromotionIndex", &LeagueLeaderboard::maxPromotionIndex);
        f("minRelegationIndex", &LeagueLeaderboard::minRelegationIndex);
    }
};

// The weekly leagues: golfers of one division, ranked by the coins that they win. The server forms and ends them.
class LeagueServiceApi {
public:
    virtual ~LeagueServiceApi() = default;
    virtual Promise<LeagueLeaderboard> getLeagueLeaderboard(const std::string& leagueId) = 0;  // asked for each time
    // Resolves once the server has checked whether a league of the player is over.
    virtual Promise<> initialLeagueProcessingCompletedPromise() const = 0;

    // --- divisions, from the lowest up; none before the game data has come
    virtual int getMaxDivisions() const = 0;
    virtual const std::vector<LeagueDivisionDefn>& getLeagueDivisions() const = 0;
    virtual const LeagueDivisionDefn& getDivisionById(int divisionId) const = 0;  // Throws std::out_of_range
    // The place of this very record in the list, from 0; -1 for a record of older game data.
    virtual int getDivisionIndex(const LeagueDivisionDefn& division) const = 0;
    virtual Map<int, BagType> getMysteryBagsForRanks(int divisionId) const = 0;  // by rank, from 1; some have none

    // The player's place, from 1, before the last matches brought these coins. Throws std::invalid_argument for
    // somebody who is not in the league.
    virtual int calculatePreviousRank(const LeagueLeaderboard& leaderboard, const std::string& userId, int coinsAdded,
                                      int gamesPlayed) const = 0;
};
std::shared_ptr<LeagueServiceApi> makeLeagueService();

}
