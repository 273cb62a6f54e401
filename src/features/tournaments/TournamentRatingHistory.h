#pragma once
#include "models/GameDataVocabulary.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: how the player has ended in the tournaments of a division, as shares of their fields. Kept, and read by
// nobody yet.
struct SetTournamentRatingHistoryCommand : ClientCommand {
    struct Params {
        DivisionType division{};
        std::vector<float> finalPercentiles;
        static void describe(Fields<Params>& f) {
            f("division", &Params::division), f("finalPercentiles", &Params::finalPercentiles);
        }
    };
};

}
