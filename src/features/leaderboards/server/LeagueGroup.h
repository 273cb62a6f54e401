#pragma once
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "server/GameDataPage.h"
#include "server/GameServer.h"

namespace Game {

// One league on the server, in the shared state by its id: residents of a division, and the few players who came in
// while the league was new. For all of them everything counts from its beginning. What a resident has earned at any
// instant follows from the resident, the league and that instant, so only the players' own numbers are kept.
struct LeagueGroup {
    static constexpr int howManyResidents = 20, mostPlayers = 5;
    static constexpr Duration opensFor = std::chrono::days(1);  // to further players

    int divisionId = 1;
    Instant begin{}, end{};
    int purse = 0;  // of a resident's win
    // A day, by what the last league has brought whoever began this one. About half of the residents are rivals, who
    // win nearly as often, so that it takes a good week to rise. None for a newcomer: then all play as usual there.
    std::optional<float> winsOfRivals;
    std::vector<std::string> residents;           // their ids
    std::vector<LeagueLeaderboardEntry> players;  // in the order in which they came
    std::optional<LeagueLeaderboard> finalTable;  // once it is over and somebody has looked
    Map<std::string, std::int64_t> coinsTold;     // by player, once they have had their result

    static LeagueGroup of(GameServer& server, const std::string& leagueId, int divisionId, int purse,
                          std::optional<float> winsOfRivals = {});  // begins now
    static Instant endOf(Instant begin);  // the first Monday, 4:00 UTC, that leaves some days to play
    bool isOpen(Instant now) const {
        return now >= begin && now < begin + opensFor && std::ssize(players) < mostPlayers;
    }
    static void describe(Fields<LeagueGroup>& f);
};

// Decides, always in the same way, who is ahead when two have the same coins and matches.
int tiebreakerOf(const std::string& leagueId, const std::string& userId);

// The table as it stands then; after the end the final one.
LeagueLeaderboard tableOf(GameServer& server, const std::string& leagueId, const LeagueGroup& group, Instant when);

// That this player may enter.
inline DivisionType highestDivisionOf(GameServer& server, ServerPlayer& player) {
    return highestDivision(player.get<User>().leagueUserData, gameDataOf(server).leagueDivisions);
}

}
