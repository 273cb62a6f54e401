#pragma once
#include "account/AuthCredentials.h"
#include "engine/net/Http.h"

namespace Game {

// The player who is signed in on this device: `world.part<SignIn>()`. The game server recognizes its players by these
// credentials, over the socket and in separate requests. They are sent to no other server.
struct SignIn {
    std::optional<AuthCredentials> credentials;  // none while nobody is signed in

    void addTo(HttpHeaders& headers) const {
        if (!credentials) return;
        headers.add("network-id", std::string(enumText(credentials->networkId)));
        if (credentials->networkUserId) headers.add("network-user-id", *credentials->networkUserId);
        headers.add("authorization", credentials->token);
    }
};

}
