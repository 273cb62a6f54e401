#include "account/networks/FacebookService.h"

#include "account/AuthServiceApi.h"
#include "account/networks/DeviceFacebookService.h"
#include "core/services/ServiceLocator.h"

namespace Game {

FacebookService::FacebookService() {
    eventBus().Subscribe<AuthServiceConfiguredEvent>(this, [this](const AuthServiceConfiguredEvent& event) {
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

static const LoginInfo* loginWithOwnToken() {
    auto& history = getService<AuthServiceApi>().getAuthState().loginHistory;
    auto found = std::ranges::find_if(
        history, [](const LoginInfo& login) { return login.network == SNID::FACEBOOK && login.secondaryToken; });
    return found == history.end() ? nullptr : &*found;
}

bool BackupFacebookService::isOffered() const { return loginWithOwnToken() != nullptr; }

Promise<FBAuthInfo> BackupFacebookService::login() {
    const LoginInfo* last = loginWithOwnToken();
    if (!last) return Promise<FBAuthInfo>::rejected(std::runtime_error("No valid FB logins found"));
    authInfo = FBAuthInfo{
        .userId = last->networkUserId, .authToken = *last->secondaryToken, .secondaryToken = last->secondaryToken};
    return Promise<FBAuthInfo>::resolved(*authInfo);
}

Promise<> BackupFacebookService::logout() {
    authInfo.reset();
    return Promise<>::resolved();
}

}
