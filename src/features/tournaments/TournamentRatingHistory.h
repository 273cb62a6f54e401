#pragma once
#include "models/GameDataVocabulary.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: sets how the player has finished in the tournaments of a division, as shares of the field. The server
// keeps it, but nothing reads it yet.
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
