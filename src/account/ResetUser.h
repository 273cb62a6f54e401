#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: deletes the player's account, as the settings do. It does nothing for other players.
struct ResetUserCommand : ClientCommand {};

// Asks for a longer-lasting token that a social network has given this player. No screen uses it.
struct GetFacebookAuthTokenCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Result {
        std::string extendedToken;
        std::optional<Instant> expires;
        static void describe(auto& f) { f("extendedToken", &Result::extendedToken), f("expires", &Result::expires); }
    };
};

}
