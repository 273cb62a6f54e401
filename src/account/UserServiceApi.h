#pragma once
#include <utility>
#include "core/services/ServiceLocator.h"
#include "engine/async/Promise.h"
#include "models/UserSummary.h"

namespace Game {

struct UserLoginData {
    std::shared_ptr<User> user;
};

// How far a player with an account on a network has come in this game.
struct UserGameState {
    std::string userId;
    SocialUserInfo socialInfo;
    NetworkIdentity networkIdentity;
    std::int64_t trophies = 0, coins = 0, premium = 0;
    int maxTour = 0;
    Instant createTime{}, lastLoginTime{};
    std::optional<Instant> dateJoined;
    static void describe(Fields<UserGameState>& f);
};

enum class SeenConsentQuestion { No, Yes };

// Gives every feature the signed-in player. Changes are reported by the events in models/UserEvents.h.
class UserServiceApi {
public:
    virtual ~UserServiceApi() = default;

    virtual std::shared_ptr<User> getUser() const = 0;                  // none before the first login
    virtual std::optional<std::string> getUserId() const = 0;           // none before the first login
    virtual std::int64_t getCurrency(CurrencyType currency) const = 0;  // 0 for a currency that is not in the wallet
    virtual int getPinsRequired() const = 0;                            // still missing for a full pin chest
    virtual Duration getDurationToOpenBag(Duration standard) const = 0;

    // Public summaries are requested in batches and kept for five minutes.
    virtual Promise<UserSummary> getUserSummary(const std::string& userId) = 0;
    virtual void invalidateUserSummaryCache(const std::string& userId) = 0;
    virtual Promise<std::vector<UserGameState>> getUserGameStates(const std::vector<NetworkIdentity>& identities) = 0;

    // Saves the settings on the server. To change one, edit `User::clientSettings` and pass it here.
    virtual Promise<bool> updateClientSettings(std::shared_ptr<GlobalSettings> settings) = 0;
    virtual Promise<> updateTargetedAdsConsentState(bool allow, SeenConsentQuestion seen) = 0;
    // For a change of the wallet that did not come with the answer to a command.
    virtual void handleGlobalProgressSidebandData(const GlobalProgress& globalProgress) = 0;

    // --- for the login manager
    // One login at a time: later calls get the same promise, unless it was rejected.
    virtual Promise<UserLoginData> loginUser(const std::optional<std::string>& referralCode) = 0;
    virtual std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const = 0;  // none before the first attempt
    virtual void finalizeLogin() = 0;
    virtual bool isHandlingLoginFailure() const = 0;  // the player is told by a fatal message
};

// The signed-in player, for menus and rounds: they exist only after the login.
inline User& player() {
    const auto user = getService<UserServiceApi>().getUser();
    if (!user) throw std::logic_error("nobody has signed in yet");
    return *user;
}
// For code that also runs before the login, or in a preview.
inline std::shared_ptr<User> playerIfAny() {
    const auto* users = serviceIfAny<UserServiceApi>();
    return users ? users->getUser() : nullptr;
}

// Remembers, for all devices of the player, that they have been somewhere: noteVisit(&GlobalSettings::hasViewedReplays).
// Returns whether it was the first time.
inline bool noteVisit(bool GlobalSettings::*hasViewed) {
    const auto& settings = player().clientSettings;
    if (std::exchange(*settings.*hasViewed, true)) return false;
    getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
    return true;
}

}
