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

// For testers: ends the player's running cup at once, or gives the player these places. For others both do nothing.
struct EndCrestalCupCommand : ClientCommand {};
struct CrestalCupRanks {
    std::optional<int> tourRank, battleRank;
    static void describe(auto& f) {
        f("tourRank", &CrestalCupRanks::tourRank), f("battleRank", &CrestalCupRanks::battleRank);
    }
};
struct SetCrestalCupRanksCommand : ClientCommand {
    using Params = CrestalCupRanks;
};

}
