#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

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
