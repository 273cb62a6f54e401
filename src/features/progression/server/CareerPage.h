#pragma once
#include "models/UserSummary.h"
#include "server/GameServer.h"

namespace Game {

// What a player has done ever since, as his profile and his ball collection show it: `player.get<Career>()`. It hears
// the deeds (Deeds.h); no page writes it.
struct Career {
    GameplayStats withAnyBall;
    Map<std::string, GameplayStats> withBall;
    std::int64_t coinsWon = 0;  // in matches and events
    int battleWins = 0, battleTopTens = 0;
    static void describe(Fields<Career>& f);
};

}
