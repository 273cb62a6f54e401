#pragma once
#include "account/AuthCredentials.h"
#include "engine/net/Http.h"
#include "engine/object/Event.h"
#include "engine/text/Digest.h"

namespace Game {

// The player who is signed in on this device: `world.part<SignIn>()`. The game server recognizes its players by these
// credentials, over the socket and in separate requests. They are sent to no other server.
struct SignIn {
    std::optional<AuthCredentials> credentials;  // none while nobody is signed in
    bool isAwaited = false;                      // the game has begun, and who plays is not known yet
    Event<> updated;                             // there are credentials, maybe those from before

    // Tells this account from others on this device. It may be stored: nobody can sign in with it.
    std::string accountKey() const {
        if (!credentials) return "";
        return sha256(std::string(enumText(credentials->networkId)) +
                      credentials->networkUserId.value_or(credentials->token));
    }

    void addTo(HttpHeaders& headers) const {
        if (!credentials) return;
        headers.add("network-id", std::string(enumText(credentials->networkId)));
        if (credentials->networkUserId) headers.add("network-user-id", *credentials->networkUserId);
        headers.add("authorization", credentials->token);
    }
};

}
