#pragma once
#include <functional>

#include "account/AuthCredentials.h"
#include "models/UserSummary.h"

namespace Game {

// What a sign-in with one network gave.
struct LoginResult {
    AuthCredentials primaryCredentials;  // open the session
    std::string networkUserId;
    std::optional<std::string> secondaryToken;  // the game server's own, in exchange for that of the network
};

// A sign-in that worked on this device.
struct LoginInfo {
    SNID network{};
    std::string networkUserId;
    std::optional<SocialUserInfo> socialUserInfo;  // name and picture, as last heard
    std::optional<std::string> secondaryToken;

    NetworkIdentity identity() const { return {network, networkUserId}; }
    static void describe(Fields<LoginInfo>& f);
};

// Who has signed in on this device, and how the game signs in next time. Holds tokens: see AuthService.
struct AuthState {
    std::vector<LoginInfo> loginHistory;  // the latest first
    std::optional<SNID> selectedNetwork;  // none after a sign-out

    const LoginInfo* lastLoginWith(SNID network) const;  // none when there was no such login
    void updateWithSuccessfulLogin(const LoginResult& result);

    // As it is stored: enumerations are numbers, and what is missing is null. Throws JsonError.
    std::string toText() const;
    static AuthState read(const std::string& text);
    static void describe(Fields<AuthState>& f);
};

using AuthStateTransform = std::function<void(AuthState&)>;

}
