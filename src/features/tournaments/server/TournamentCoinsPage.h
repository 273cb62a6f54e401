#pragma once
#include "features/tournaments/service/TournamentCommands.h"
#include "server/GameServer.h"

namespace Game {

// Who has won the most coins in tournaments, of all players and residents: the best hundred, and those around him.
GetGlobalTournamentLeaderboardCommand::Result coinsWon(ServerCall& call, LeaderboardSpan span);

}
