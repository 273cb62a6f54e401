#pragma once
#include "account/FacebookServiceApi.h"
#include "account/networks/SocialNetworkSdk.h"
#include "core/cache/GenericCache.h"

namespace Game {

// Asks the network itself, through its library on this device.
class DeviceFacebookService final : public Object, public FacebookServiceApi {
public:
    static constexpr const char* UNKNOWN_NAME = "Golfer";  // of a user without a name
    static constexpr int MAX_FRIENDS = 200;                // in one answer; the game does not ask for more

    explicit DeviceFacebookService(std::shared_ptr<SocialNetworkSdk> sdk);

    bool isOffered() const override { return true; }
    Promise<> init() override { return isSdkReady; }
    Promise<FBAuthInfo> login() override;
    Promise<> logout() override;
    bool isLoggedIn(const std::optional<std::string>& facebookUserId) const override;
    std::optional<FBAuthInfo> getLoggedInUser() override;
    Promise<FacebookSocialUser> getSocialUser(const std::string& id) override { return socialUserCache->get(id); }
    Promise<std::string> getImageUrl(const std::string& id) override { return imageUrlCache->get(id); }
    Promise<std::vector<FacebookSocialUser>> getUserFriends() override;
    Promise<std::vector<std::string>> inviteFriends(
        const std::optional<std::vector<FacebookSocialUser>>& users) override;
    void logAppEvent(const std::string& name, std::optional<float> value, const Json::Object& parameters) override {
        sdk->logAppEvent(name, value, parameters);
    }
    void logPurchase(float amount, const std::string& currency, const Json::Object& parameters) override {
        sdk->logPurchase(amount, currency, parameters);
    }

private:
    template <class T>
    using Cache = std::unique_ptr<ICache<std::string, T>>;
    template <class T>
    Cache<T> cacheOf(void (DeviceFacebookService::*load)(const std::string&, Promise<T>));

    void sdkStarted();
    void takeConsent(SocialNetworkSdk::TrackingConsent consent);
    Promise<FBAuthInfo> signInAnew();
    Promise<FBAuthInfo> finishLogin();
    void loadSocialUser(const std::string& facebookUserId, Promise<FacebookSocialUser> promise);
    void loadImageUrl(const std::string& facebookUserId, Promise<std::string> promise);
    void loadUserFriends(const std::string& facebookUserId, Promise<std::vector<FacebookSocialUser>> promise);

    std::shared_ptr<SocialNetworkSdk> sdk;
    Promise<> isSdkReady;  // also resolves if the library failed to start; then sign-ins fail
    std::optional<SocialNetworkSdk::TrackingConsent> waitingConsent;
    std::optional<std::string> secondaryToken;
    Cache<FacebookSocialUser> socialUserCache;
    Cache<std::string> imageUrlCache;
    Cache<std::vector<FacebookSocialUser>> userFriendsCache;
};

}
