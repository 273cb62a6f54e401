/*
 * Asks the server how the prop pins did at one stage of one hole in a match.
 */
#pragma once
#include "features/equipment/PropPinResult.h"
#include "net/commands/ClientCommand.h"

namespace Game {

struct GetPropPinResultsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string matchId;
        int holeIndex = 0, stageIndex = 0;
        /* The quoted names are what f receives, apart from the member names, so renaming a member
           must leave them alone. */
        static void describe(auto& f) {
            f("matchId", &Params::matchId), f("holeIndex", &Params::holeIndex), f("stageIndex", &Params::stageIndex);
        }
    };
    struct Result {
        std::vector<PropPinResult> propPinResults;
        static void describe(auto& f) { f("propPinResults", &Result::propPinResults); }
    };
};

}
