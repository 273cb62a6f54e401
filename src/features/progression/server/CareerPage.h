#pragma once
#include "models/UserSummary.h"
#include "server/GameServer.h"

namespace Game {

// Everything that a player has done so far, as the profile and the ball collection show it: `player.get<Career>()`. It
// counts the reported deeds (Deeds.h); other pages never write it.
struct Career {
    GameplayStats withAnyBall;
    Map<std::string, GameplayStats> withBall;
    std::int64_t coinsWon = 0;  // in matches and events
    int battleWins = 0, battleTopTens = 0;
    static void describe(Fields<Career>& f);
};

}
