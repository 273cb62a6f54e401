#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: the next battle begins after this many seconds. For other players the command does nothing.
struct ScheduleBattleCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        int secsUntilStart = 0;
        static void describe(auto& f) { f("secsUntilStart", &Params::secsUntilStart); }
    };
};

}
