#pragma once
#include "account/AuthCredentials.h"
#include "engine/net/Http.h"

namespace Game {

// Who is signed in on this device: `world.part<SignIn>()`. The game server knows its players by it, over the socket and
// in requests of their own. Goes to that server alone.
struct SignIn {
    std::optional<AuthCredentials> credentials;  // none while nobody is

    void addTo(HttpHeaders& headers) const;
};

}
