#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// What the network knows about the player who is signed in with it. Never logged.
struct FBAuthInfo {
    std::string userId, authToken;
    std::string expirationTimeStamp;            // "31/12/2026 23:59:59"
    std::optional<std::string> secondaryToken;  // the game server's own token, given in exchange
};
struct FacebookSocialUser {
    std::string socialId, fullName, imageUrl;
};

class FacebookServiceApi {
public:
    virtual ~FacebookServiceApi() = default;
    virtual bool isOffered() const = 0;  // whether a button may offer this sign-in
    virtual Promise<> init() = 0;

    // --- signing in. If the player cancels, the promise is rejected with a NonFatalException.
    virtual Promise<FBAuthInfo> login() = 0;
    virtual Promise<> logout() = 0;
    virtual bool isLoggedIn(const std::optional<std::string>& facebookUserId = {}) const = 0;  // as this user or any
    virtual std::optional<FBAuthInfo> getLoggedInUser() = 0;

    // --- people
    virtual Promise<FacebookSocialUser> getSocialUser(const std::string& facebookId) = 0;
    virtual Promise<std::string> getImageUrl(const std::string& facebookId) = 0;
    virtual Promise<std::vector<FacebookSocialUser>> getUserFriends() = 0;
    // Invites these friends, or those whom the player picks. Resolves with their ids.
    virtual Promise<std::vector<std::string>> inviteFriends(
        const std::optional<std::vector<FacebookSocialUser>>& users = {}) = 0;

    // --- what players do, for the network's own statistics
    virtual void logAppEvent(const std::string& eventName, std::optional<float> valueToSum = {},
                             const Json::Object& parameters = {}) = 0;
    virtual void logPurchase(float amount, const std::string& currency, const Json::Object& parameters) = 0;
    void appEventActivatedApp() { logAppEvent("fb_mobile_activate_app"); }
    void appEventAchievedLevel(int level) { logAppEvent("fb_mobile_level_achieved", {}, {{"fb_level", level}}); }
    void appEventCompletedTutorial(const std::string& tutorialName) {
        logAppEvent("fb_mobile_tutorial_completion", {}, {{"fb_content_id", tutorialName}, {"fb_success", 1}});
    }
    void appEventUnlockedAchievement(const std::string& achievement) {
        logAppEvent("fb_mobile_achievement_unlocked", {}, {{"fb_description", achievement}});
    }
    void appEventSpentCredits(float credits, const std::string& description) {
        logAppEvent("fb_mobile_spent_credits", credits, {{"fb_content_type", "stuff"}, {"fb_content_id", description}});
    }
};

}
