#pragma once
#include <functional>
#include <memory>
#include <optional>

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

}
