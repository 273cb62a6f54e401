/*
 * Combines a player's league data with the game's league divisions to get their highest division.
 */
#pragma once
#include "features/leaderboards/HighestDivision.h"
#include "server/GameDataPage.h"

namespace Game {

// That this player may enter.
inline DivisionType highestDivisionOf(GameServer& server, ServerPlayer& player) {
    return highestDivision(player.get<User>().leagueUserData, gameDataOf(server).leagueDivisions);
}

}
