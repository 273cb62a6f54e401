#pragma once
#include <string_view>

namespace Game {

// Told before a command or a message of a player is taken, the login included. A page that throws a ServerRefusal keeps
// the player out, such as one who is suspended.
//     server.hear<CommandAsked>([](ServerCall& call, const CommandAsked& asked) { throw KeptOut("..."); });
struct CommandAsked {
    std::string_view name;  // "UserLoginCommand"
};

}
