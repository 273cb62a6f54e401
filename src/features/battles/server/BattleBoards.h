#pragma once
#include "features/battles/server/BattleField.h"
#include "features/battles/service/BattleCommands.h"
#include "features/clubs/server/Clubs.h"

namespace Game {

// Who has done best in battles: clubs in one stage, and the latest winners.
class BattleBoards {
public:
    BattleBoards(GameServer& server, BattlePlans& plans, BattleField& field)
        : server(server), plans(plans), field(field), clubs(server) {}

    GetBattleGuildLeaderboardCommand::Result clubsOf(ServerCall& call,
                                                     const GetBattleGuildLeaderboardCommand::Params& params);
    std::vector<BattleWallOfFameEntry> latestWinners();

private:
    GameServer& server;
    BattlePlans& plans;
    BattleField& field;
    Clubs clubs;
};

}
