#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: the player's account ends, as a deleted one does. To others it changes nothing.
struct ResetUserCommand : ClientCommand {};

// What a social network has given this player for longer. No screen asks for it.
struct GetFacebookAuthTokenCommand : ClientCommand {
    struct Result {
        std::string extendedToken;
        std::optional<Instant> expires;
        static void describe(Fields<Result>& f) {
            f("extendedToken", &Result::extendedToken), f("expires", &Result::expires);
        }
    };
    static constexpr bool isUserTransaction = false;
};

}
