/*
 * Implements the user service from two public fields, the user document and an optional login,
 * which a test can change at any time. Questions are answered from the document as it stands at
 * that moment, and several requests come back as promises already resolved.
 */
#pragma once
#include "account/UserServiceApi.h"

// For tests of what shows or uses the player, without a server: a signed-in user whose document the test fills.
struct OnePlayer : Game::UserServiceApi {
    using User = Game::User;
    using LoginData = Game::UserLoginData;
    template <class T = void>
    using Promise = engine::Promise<T>;

    // A test may reset it to null to play a player who is not there: getUserId() is then empty and
    // getCurrency() gives 0.
    std::shared_ptr<User> user = std::make_shared<User>();
    // Empty means that no login has begun. Set it before anything calls loginUser(), which
    // dereferences it unchecked.
    std::optional<Promise<LoginData>> login;

    OnePlayer() { user->makeMissingRecords(); }

    std::shared_ptr<User> getUser() const override { return user; }
    std::optional<std::string> getUserId() const override { return user ? std::optional(user->id) : std::nullopt; }
    // Currencies other than Premium and Virtual count as 0.
    std::int64_t getCurrency(Game::CurrencyType currency) const override {
        if (!user || !user->globalProgress) return 0;
        return currency == Game::CurrencyType::Premium   ? user->globalProgress->premium
               : currency == Game::CurrencyType::Virtual ? user->globalProgress->virtualCoins
                                                         : 0;
    }
    int getPinsRequired() const override { return 10; }
    engine::Duration getDurationToOpenBag(engine::Duration standard) const override { return standard; }
    Promise<Game::UserSummary> getUserSummary(const std::string&) override {
        return Promise<Game::UserSummary>::resolved();
    }
    void invalidateUserSummaryCache(const std::string&) override {}
    Promise<std::vector<Game::UserGameState>> getUserGameStates(const std::vector<Game::NetworkIdentity>&) override {
        return {};
    }
    Promise<bool> updateClientSettings(std::shared_ptr<Game::GlobalSettings>) override {
        return Promise<bool>::resolved(true);
    }
    Promise<> updateTargetedAdsConsentState(bool, Game::SeenConsentQuestion) override { return Promise<>::resolved(); }
    // Overwrites the record in place, so user and its globalProgress must both exist.
    void handleGlobalProgressSidebandData(const Game::GlobalProgress& progress) override {
        *user->globalProgress = progress;
    }
    Promise<LoginData> loginUser(const std::optional<std::string>&) override { return *login; }
    std::optional<Promise<LoginData>> getUserLoginDataPromise() const override { return login; }
    void finalizeLogin() override {}
    bool isHandlingLoginFailure() const override { return false; }
};
