#pragma once
#include "core/events/EventHub.h"
#include "models/User.h"

namespace Game {

// The proof of identity that the server accepts. Never written to a log.
struct AuthCredentials {
    SNID networkId{};
    std::optional<std::string> networkUserId;
    std::string token;
    static void describe(auto& f) {
        f("networkId", &AuthCredentials::networkId);
        f("networkUserId", &AuthCredentials::networkUserId);
        f("token", &AuthCredentials::token);
    }
};

struct AuthCredentialsUpdatedEvent : EventHubEvent {
    std::optional<AuthCredentials> authCredentials;  // none: signed out
};
}
