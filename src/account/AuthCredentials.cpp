/*
 * Keeps this device's sign-ins as a list with the latest at the front, and turns it into text and
 * back. A successful login puts its entry first, so a lookup by network can stop at the first
 * match. Text is written field by field, while reading goes through the describe functions.
 */
#include "account/AuthCredentials.h"

#include "engine/describe/Json.h"

namespace Game {

void LoginInfo::describe(Fields<LoginInfo>& f) {
    f("network", &LoginInfo::network);
    f("networkUserId", &LoginInfo::networkUserId);
    f("socialUserInfo", &LoginInfo::socialUserInfo);
    f("secondaryToken", &LoginInfo::secondaryToken);
}

void AuthState::describe(Fields<AuthState>& f) {
    f("loginHistory", &AuthState::loginHistory);
    f("selectedNetwork", &AuthState::selectedNetwork);
}

// The pointer leads into loginHistory, so it must not be kept across updateWithSuccessfulLogin,
// which erases and inserts entries.
const LoginInfo* AuthState::lastLoginWith(SNID network) const {
    auto found = std::ranges::find(loginHistory, network, &LoginInfo::network);
    return found == loginHistory.end() ? nullptr : &*found;
}

void AuthState::updateWithSuccessfulLogin(const LoginResult& result) {
    const AuthCredentials& credentials = result.primaryCredentials;
    LoginInfo latest{.network = credentials.networkId,
                     .networkUserId = credentials.networkUserId.value_or(""),
                     .secondaryToken = result.secondaryToken};
    // Network and user id must both match: a second login as Facebook user f1 replaces the f1
    // entry, while f2 is added beside it.
    std::erase_if(loginHistory, [&](const LoginInfo& login) { return login.identity() == latest.identity(); });
    selectedNetwork = latest.network;
    loginHistory.insert(loginHistory.begin(), std::move(latest));
}

// The keys must stay the same as in the describe functions, or read would not find them.
std::string AuthState::toText() const {
    auto orNull = [](const auto& value) { return value ? toJson(*value) : Json(); };
    Json::List history;
    for (const LoginInfo& login : loginHistory)
        history.push_back(Json::object({{"network", int(login.network)},
                                        {"networkUserId", login.networkUserId},
                                        {"socialUserInfo", orNull(login.socialUserInfo)},
                                        {"secondaryToken", orNull(login.secondaryToken)}}));
    return writeJson(Json::object({{"loginHistory", std::move(history)},
                                   {"selectedNetwork", selectedNetwork ? Json(int(*selectedNetwork)) : Json()}}));
}

AuthState AuthState::read(const std::string& text) { return readJson<AuthState>(text); }

}
