#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "account/FacebookServiceApi.h"
#include "core/cache/GenericCache.h"
#include "engine/describe/Json.h"
#include "engine/object/Event.h"

namespace Game {

using namespace engine;

// What the game needs of a social network's own library. A platform that has one sets it in
// `world.part<SocialNetwork>()` before the start; without it no button offers this sign-in. Answers come on the main
// thread.
class SocialNetworkSdk {
public:
    struct AccessToken {
        std::string userId, text;
        Instant expiry{};
    };
    struct SignInAnswer {
        bool isCancelled = false;
        std::string error;
    };
    struct AppRequest {
        std::string message, title, data;
        std::vector<std::string> recipients, filters;
    };
    enum class TrackingConsent { NotDetermined, Restricted, Denied, Authorized };
    using QueryAnswer = std::function<void(const std::string& error, const Json& result)>;

    virtual ~SocialNetworkSdk() = default;
    virtual bool isInitialized() const = 0;
    virtual void initialize(std::function<void()> completed) = 0;  // `completed` is also called if it failed
    virtual void activateApp() = 0;

    virtual std::optional<AccessToken> signedInUser() const = 0;
    virtual void signIn(const std::vector<std::string>& readPermissions,
                        std::function<void(const SignInAnswer&)> answer) = 0;
    virtual void signOut() = 0;

    virtual void query(const std::string& path, const Json::Object& formFields, QueryAnswer answer) = 0;
    virtual void openAppRequest(const AppRequest& request, std::function<void(const Json& result)> answer) = 0;
    virtual void logAppEvent(const std::string& name, std::optional<float> value, const Json::Object& parameters) = 0;
    virtual void logPurchase(float amount, const std::string& currency, const Json::Object& parameters) = 0;

    virtual void setAdvertiserTracking(bool isEnabled) = 0;
    Event<TrackingConsent> consentAnswered;  // the player has answered the device's question
};
struct SocialNetwork {
    std::shared_ptr<SocialNetworkSdk> sdk;
};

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
