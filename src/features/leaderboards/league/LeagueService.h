/*
 * Declares a league service that fetches tables over the connection, reads divisions and rewards
 * from the game data and works out a player's earlier rank. It holds the connection and user
 * services by reference, so both must outlive it.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class LeagueService final : public Object, public LeagueServiceApi {
public:
    LeagueService();
    Promise<LeagueLeaderboard> getLeagueLeaderboard(const std::string& leagueId) override;
    Promise<> initialLeagueProcessingCompletedPromise() const override { return processed; }
    int getMaxDivisions() const override { return 13; }  // whatever the game data lists
    const std::vector<LeagueDivisionDefn>& getLeagueDivisions() const override;
    const LeagueDivisionDefn& getDivisionById(int divisionId) const override;
    // The argument must be an element of getLeagueDivisions itself, not a copy.
    int getDivisionIndex(const LeagueDivisionDefn& division) const override;
    Map<int, BagType> getMysteryBagsForRanks(int divisionId) const override;
    // The rank counts from 1.
    int calculatePreviousRank(const LeagueLeaderboard& leaderboard, const std::string& userId, int coinsAdded,
                              int gamesPlayed) const override;

private:
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameData gameData;
    Promise<> processed{"the leagues that are over"};
};

}
