#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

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
