#pragma once
#include <functional>

#include "core/events/EventHub.h"
#include "models/User.h"
#include "models/UserSummary.h"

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

// The result of a sign-in with a network.
struct LoginResult {
    AuthCredentials primaryCredentials;  // these open the session
    std::string networkUserId;
    std::optional<std::string> secondaryToken;  // the game server's own token, given in exchange for the network's
};

// A sign-in that worked on this device.
struct LoginInfo {
    SNID network{};
    std::string networkUserId;
    std::optional<SocialUserInfo> socialUserInfo;  // the last known name and picture
    std::optional<std::string> secondaryToken;

    NetworkIdentity identity() const { return {network, networkUserId}; }
    static void describe(Fields<LoginInfo>& f);
};

// All sign-ins on this device, and the one that the game uses next time. It holds tokens: see AuthService.
struct AuthState {
    std::vector<LoginInfo> loginHistory;  // the latest first
    std::optional<SNID> selectedNetwork;  // none after a sign-out

    const LoginInfo* lastLoginWith(SNID network) const;  // none if there was no such login
    void updateWithSuccessfulLogin(const LoginResult& result);

    // The stored form: enumerations are numbers, and missing values are null. Reading it throws JsonError.
    std::string toText() const;
    static AuthState read(const std::string& text);
    static void describe(Fields<AuthState>& f);
};

using AuthStateTransform = std::function<void(AuthState&)>;

}
