#pragma once
#include "core/time/TimingManager.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// Tells the server how long the game has taken to start.
struct ClientTimingInfoCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        TimingManager::TimingResults results;
        static void describe(auto& f) { f("results", &Params::results); }
    };
};

}
