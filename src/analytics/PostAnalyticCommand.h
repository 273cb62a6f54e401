#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// One thing that the player did, for the server's collector. The providers send theirs in batches, and need no command.
struct PostAnalyticCommand : ClientCommand {
    struct Params {
        std::string eventName;
        Json parameters = Json::object();
        static void describe(Fields<Params>& f) {
            f("eventName", &Params::eventName);
            f("parameters", &Params::parameters);
        }
    };
    static constexpr bool isUserTransaction = false;
};

}
