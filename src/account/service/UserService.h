/*
 * Declares the service that holds the signed-in player and tells other code about changes to it.
 * Requests go out through the connection, and their results reach callers as promises. Each
 * Published member has a function that reads the current state from currentUser, so an event can
 * be told again without storing it, and nothing is told while that state is missing.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/cache/GenericCache.h"
#include "core/events/EventHub.h"
#include "models/UserEvents.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

// Owns the player's document. It comes with the login, and each change from the server is applied here first.
class UserService final : public Object, public UserServiceApi {
public:
    UserService();

    // Null until the login command has brought a player, so callers have to check it.
    std::shared_ptr<User> getUser() const override { return currentUser; }
    std::optional<std::string> getUserId() const override {
        return currentUser ? std::optional(currentUser->id) : std::nullopt;
    }
    std::int64_t getCurrency(CurrencyType currency) const override;
    int getPinsRequired() const override;
    Duration getDurationToOpenBag(Duration standard) const override;

    // Answers from the cache where it can; otherwise the id joins a batch for the server.
    Promise<UserSummary> getUserSummary(const std::string& userId) override { return userSummaryCache->get(userId); }
    void invalidateUserSummaryCache(const std::string& userId) override { userSummaryCache->invalidate(userId); }
    Promise<std::vector<UserGameState>> getUserGameStates(const std::vector<NetworkIdentity>& identities) override;

    Promise<bool> updateClientSettings(std::shared_ptr<GlobalSettings> settings) override;
    Promise<> updateTargetedAdsConsentState(bool allow, SeenConsentQuestion seen) override;
    void handleGlobalProgressSidebandData(const GlobalProgress& globalProgress) override;

    Promise<UserLoginData> loginUser(const std::optional<std::string>& referralCode) override;
    // Empty until loginUser is called for the first time.
    std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const override { return userPromise; }
    void finalizeLogin() override;
    bool isHandlingLoginFailure() const override { return handlingLoginError; }

private:
    // The two balances at one moment, for comparing them before and after a change.
    struct Wallet {
        std::int64_t premium = 0, virtualCoins = 0;
    };
    std::unique_ptr<ICache<std::string, UserSummary>> summaryCache();
    Promise<UserLoginData> login(const std::optional<std::string>& referralCode);
    void handleLoginFailure(const Failure& failure);
    void handleSidebandData(const SidebandData& sideband);
    Wallet wallet() const;
    void walletChanged(const Wallet& before);
    bool hasSeasonPass() const;

    ConnectionServiceApi& connection;
    std::shared_ptr<User> currentUser;  // none before the first answer
    // The latest attempt to get the user.
    std::optional<Promise<UserLoginData>> userPromise;
    bool isLoginFinal = false;  // new subscribers may get the login event
    // Set when a login fails with one of the errors for which a message is shown elsewhere.
    bool handlingLoginError = false;
    // Stands after connection, because members are built in the order of their declaration and the
    // loader in this cache uses it.
    std::unique_ptr<ICache<std::string, UserSummary>> userSummaryCache = summaryCache();

    Published<UserLoginEvent> loggedIn{[this](auto& tell) {
        // A player alone is not enough here: finalizeLogin must have run as well.
        if (isLoginFinal) tell({.user = currentUser});
    }};
    Published<GlobalProgressUpdatedEvent> globalProgressUpdated{[this](auto& tell) {
        if (currentUser) tell({.globalProgress = currentUser->globalProgress});
    }};
    Published<PinsEarnedUpdatedEvent> pinsEarnedUpdated{[this](auto& tell) {
        if (currentUser) tell({.pinsEarned = currentUser->numberOfPinsEarned});
    }};
    Published<GlobalSettingsUpdatedEvent> globalSettingsUpdated{[this](auto& tell) {
        if (currentUser) tell({.globalSettings = currentUser->clientSettings});
    }};
    Published<TargetAdsConsentStateUpdatedEvent> consentStateUpdated{[this](auto& tell) {
        if (!currentUser) return;
        // As long as the player has made no choice, allow is empty and subscribers are told
        // nothing.
        if (auto allow = currentUser->targetedAdsConsentState->allow) tell({.targetedAdsAllowed = *allow});
    }};
};

}
