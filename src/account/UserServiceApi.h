#pragma once
#include "engine/async/Promise.h"
#include "models/UserSummary.h"

namespace Game {

struct UserLoginData {
    std::shared_ptr<User> user;
};

// Where a player of a network stands in this game.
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

// The signed-in player, for every feature. What changes is told by the events in models/UserEvents.h.
class UserServiceApi {
public:
    virtual ~UserServiceApi() = default;

    virtual std::shared_ptr<User> getUser() const = 0;                  // none before the first login
    virtual std::optional<std::string> getUserId() const = 0;           // likewise
    virtual std::int64_t getCurrency(CurrencyType currency) const = 0;  // 0 for what is no balance of the wallet
    virtual int getPinsRequired() const = 0;                            // until the pin chest is full
    virtual Duration getDurationToOpenBag(Duration standard) const = 0;

    // Public summaries are asked for in batches and kept for five minutes.
    virtual Promise<UserSummary> getUserSummary(const std::string& userId) = 0;
    virtual void invalidateUserSummaryCache(const std::string& userId) = 0;
    virtual Promise<std::vector<UserGameState>> getUserGameStates(const std::vector<NetworkIdentity>& identities) = 0;

    // Saves them on the server. Whoever changes settings edits `User::clientSettings` and hands that in.
    virtual Promise<bool> updateClientSettings(std::shared_ptr<GlobalSettings> settings) = 0;
    virtual Promise<> updateTargetedAdsConsentState(bool allow, SeenConsentQuestion seen) = 0;
    // A change of the wallet that came beside something else than a command.
    virtual void handleGlobalProgressSidebandData(const GlobalProgress& globalProgress) = 0;

    // --- for the login manager
    // One login at a time: later calls get the same promise until it was rejected.
    virtual Promise<UserLoginData> loginUser(const std::optional<std::string>& referralCode) = 0;
    virtual std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const = 0;  // none before the first attempt
    virtual void finalizeLogin() = 0;
    virtual bool isHandlingLoginFailure() const = 0;  // the player hears of it by a fatal message
};

}
