#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: the cup in which the player is ends at once, or shows him on these places. To others they change nothing.
struct EndCrestalCupCommand : ClientCommand {};
struct CrestalCupRanks {
    std::optional<int> tourRank, battleRank;
    static void describe(Fields<CrestalCupRanks>& f) {
        f("tourRank", &CrestalCupRanks::tourRank), f("battleRank", &CrestalCupRanks::battleRank);
    }
};
struct SetCrestalCupRanksCommand : ClientCommand {
    using Params = CrestalCupRanks;
    static constexpr bool isUserTransaction = false;
};

}
