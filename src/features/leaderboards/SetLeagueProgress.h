#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: what the player has earned in his running league. To others it changes nothing.
struct SetLeagueProgressDebugCommand : ClientCommand {
    struct Params {
        int coinsEarned = 0, gamesPlayed = 0;
        static void describe(Fields<Params>& f) {
            f("coinsEarned", &Params::coinsEarned), f("gamesPlayed", &Params::gamesPlayed);
        }
    };
    static constexpr bool isUserTransaction = false;
};

}
