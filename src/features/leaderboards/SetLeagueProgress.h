#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: sets what the player has earned in the running league. For other players it does nothing.
struct SetLeagueProgressDebugCommand : ClientCommand {
    struct Params {
        int coinsEarned = 0, gamesPlayed = 0;
        static void describe(auto& f) {
            f("coinsEarned", &Params::coinsEarned), f("gamesPlayed", &Params::gamesPlayed);
        }
    };
};

}
