#pragma once
#include "models/GameDataVocabulary.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: sets how the player has finished in the tournaments of a division, as shares of the field: 0.1 is among
// the best tenth. The group that they play in next goes by it.
struct SetTournamentRatingHistoryCommand : ClientCommand {
    struct Params {
        DivisionType division{};
        std::vector<float> finalPercentiles;
        static void describe(auto& f) {
            f("division", &Params::division), f("finalPercentiles", &Params::finalPercentiles);
        }
    };
};

}
