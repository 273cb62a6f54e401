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

// Reports one thing that the player did to the server's collector. Analytics providers don't need this command, because
// they send their events in batches.
struct PostAnalyticCommand : ClientCommand {
    static constexpr Kind kind = Report;
    struct Params {
        std::string eventName;
        Json parameters = Json::object();
        static void describe(auto& f) {
            f("eventName", &Params::eventName);
            f("parameters", &Params::parameters);
        }
    };
};

}
