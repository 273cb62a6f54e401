/*
 * Decides once which service answers the calls for this network, and contains the one that works
 * without the network's library. The choice is made when AuthServiceConfiguredEvent arrives: a
 * platform library with secondaryFacebookAuthEnabled off gives the device service, and any other
 * combination gives the backup. The backup takes its token from the login history that
 * AuthServiceApi keeps. Until that event chosen() throws, so nothing may be forwarded before it.
 */
#include "account/networks/FacebookService.h"

#include "account/AuthServiceApi.h"
#include "account/networks/DeviceFacebookService.h"
#include "core/services/ServiceLocator.h"

namespace Game {

namespace {

// Returns a pointer into the auth state's own history, or null if no entry fits. Use it at once
// and do not keep it, since a change to the history can invalidate it.
const LoginInfo* loginWithOwnToken() {
    auto& history = getService<AuthServiceApi>().getAuthState().loginHistory;
    // The first fitting entry in history order wins; a login of this network without a
    // secondaryToken is passed over.
    auto found = std::ranges::find_if(
        history, [](const LoginInfo& login) { return login.network == SNID::FACEBOOK && login.secondaryToken; });
    return found == history.end() ? nullptr : &*found;
}

// Never asks the network. It signs in with the token that the game server gave at an earlier sign-in.
class BackupFacebookService final : public FacebookServiceApi {
public:
    bool isOffered() const override { return loginWithOwnToken() != nullptr; }
    Promise<> init() override { return Promise<>::resolved(); }
    Promise<FBAuthInfo> login() override {
        const LoginInfo* last = loginWithOwnToken();
        if (!last) return Promise<FBAuthInfo>::rejected(std::runtime_error("No valid FB logins found"));
        // The search has already checked that secondaryToken is set, so it can be dereferenced
        // here. The same token fills both fields.
        authInfo = FBAuthInfo{
            .userId = last->networkUserId, .authToken = *last->secondaryToken, .secondaryToken = last->secondaryToken};
        return Promise<FBAuthInfo>::resolved(*authInfo);
    }
    Promise<> logout() override {
        authInfo.reset();
        return Promise<>::resolved();
    }
    // Without an id this asks whether anybody is signed in; with one, the id must also match.
    // After a login as "7", no id and "7" give true, "8" gives false.
    bool isLoggedIn(const std::optional<std::string>& id) const override {
        return authInfo && (!id || *id == authInfo->userId);
    }
    std::optional<FBAuthInfo> getLoggedInUser() override { return authInfo; }
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override {
        return Promise<FacebookSocialUser>::resolved(FacebookSocialUser{.socialId = id});
    }
    Promise<std::string> getImageUrl(const std::string&) override { return Promise<std::string>::resolved(); }
    Promise<std::vector<FacebookSocialUser>> getUserFriends() override {
        return Promise<std::vector<FacebookSocialUser>>::resolved();
    }
    Promise<std::vector<std::string>> inviteFriends(const std::optional<std::vector<FacebookSocialUser>>&) override {
        return Promise<std::vector<std::string>>::resolved();
    }
    void logAppEvent(const std::string&, std::optional<float>, const Json::Object&) override {}
    void logPurchase(float, const std::string&, const Json::Object&) override {}

private:
    std::optional<FBAuthInfo> authInfo;
};

}

FacebookService::FacebookService() {
    eventBus().Subscribe<AuthServiceConfiguredEvent>(this, [this](const AuthServiceConfiguredEvent& event) {
        // A repeated event keeps the first choice, because replacing impl would drop the sign-in
        // held in it.
        if (impl) return;
        auto& sdk = World::current().part<SocialNetwork>().sdk;
        if (sdk && !event.authConfig.secondaryFacebookAuthEnabled)
            impl = std::make_unique<DeviceFacebookService>(sdk);
        else
            impl = std::make_unique<BackupFacebookService>();
    });
}

FacebookServiceApi& FacebookService::chosen() const {
    if (!impl) throw std::runtime_error("FacebookServiceApi not configured by AuthService");
    return *impl;
}

}
