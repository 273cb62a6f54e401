#pragma once
#include "features/battles/server/BattleField.h"
#include "features/battles/service/BattleCommands.h"
#include "features/clubs/server/Clubs.h"

namespace Game {

// The best in battles: the clubs in one stage, and the latest winners.
class BattleBoards {
public:
    BattleBoards(GameServer& server, BattlePlans& plans, BattleField& field)
        : server(server), plans(plans), field(field), clubs(server) {}

    GetBattleGuildLeaderboardCommand::Result clubsOf(ServerCall& call,
                                                     const GetBattleGuildLeaderboardCommand::Params& params);
    int clubRankOf(const std::string& userId, const BattleStageLeaderboard& stage);  // 0 without a club
    std::vector<BattleWallOfFameEntry> latestWinners();
    // Finds out who has won a battle without players, one stage at a time: a whole battle would hold up the server for
    // a tenth of a second.
    void prepare();

private:
    void playOn();
    std::optional<BattleWallOfFameEntry> winnerOf(const Battle& battle, DivisionType division,
                                                  const std::vector<BattleStageLeaderboard>& stages);
    std::vector<BattleGuildLeaderboardEntry> clubsIn(const BattleStageLeaderboard& stage);  // the best first

    GameServer& server;
    BattlePlans& plans;
    BattleField& field;
    Clubs clubs;
    // By the battle's start.
    std::map<Instant, BattleWallOfFameEntry> wonByResidents;
    Instant preparedUntil{};            // the start of the last one that was looked at
    std::optional<BattleMatch> played;  // that one, as far as its stages are known
};

}
