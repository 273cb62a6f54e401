/*
 * Takes the place of the game's flow manager in tests and turns requests to go somewhere into a
 * string that the test can read afterwards. The calls that would load, pay or verify do none of
 * that and return promises that are already settled, so they need no frames to pass. A test may
 * list screens beforehand whose loading is to fail.
 */
#pragma once
#include <set>

#include "core/Failures.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIView.h"

// For tests of what sends the player elsewhere: remembers where to.
struct StandInFlow : Game::FlowManager {
    using ViewData = Game::ViewData;
    template <class T = void>
    using Promise = engine::Promise<T>;

    // Holds one value that later calls overwrite. Paths, links and the fixed words "store",
    // "restart" and "challenge" share it, so a test that makes two requests must read it between
    // them.
    std::string opened;                 // the last menu screen or game mode
    std::set<std::string> unreachable;  // menu screens that do not load

    void loadGameMode(GameModeLaunchData mode) override { opened = mode.blueprintPath; }
    // The check comes before the write, so a refused screen leaves `opened` at the earlier place:
    // with "a" open and "b" unreachable, loading "b" rejects and `opened` is still "a". Only this
    // method looks at `unreachable`; game modes and links are not held up by it.
    Promise<> loadFrontEndScreen(GameModeLaunchData screen) override {
        if (unreachable.contains(screen.blueprintPath))
            return Promise<>::rejected(Game::NonFatalException("no such screen"));
        opened = std::move(screen.blueprintPath);
        return Promise<>::resolved();
    }
    Game::ViewPromise processInitialViewLoads(const Promise<std::vector<engine::Ref<Game::UIView>>>&,
                                              const std::type_info*, std::vector<engine::Ref<Game::UIView>>) override {
        return {};
    }
    Promise<> loadHyperlink(const std::string& link) override { return loadInternalHyperlink(link); }
    Promise<> loadInternalHyperlink(const std::string& link) override { return opened = link, Promise<>::resolved(); }
    bool deepLinkRewardRequested() const override { return false; }
    Promise<> showRateUsModalIfAllowed() override { return Promise<>::resolved(); }
    Promise<> verifyAccountAuthentication() override { return Promise<>::resolved(); }
    void showAccountVerificationError(const Game::AccountVerificationStatus*) override {}
    std::vector<Game::CurrencyPrice> getCurrencyInNeed(const std::vector<Game::CurrencyPrice>&) const override {
        return {};
    }
    // Resolves whatever the price and takes nothing, so code that waits for the payment goes on as
    // if paid; the promises and views handed in are not used.
    Promise<> attemptDeductCurrency(std::vector<Game::CurrencyPrice>, engine::Json::Object,
                                    engine::Ref<Game::StoreView>, std::optional<Promise<>>, engine::Ref<Game::UIView>,
                                    std::optional<Promise<>>) override {
        return Promise<>::resolved();
    }
    void openOOCModal(std::vector<Game::CurrencyPrice>, const Promise<>&, engine::Json::Object,
                      engine::Ref<Game::StoreView>, engine::Ref<Game::UIView>) override {}
    void openStore(std::optional<Game::StoreSection>, std::optional<Game::CurrencyPrice>, std::optional<Promise<>>,
                   engine::Ref<Game::StoreView>, engine::Ref<Game::UIView>, std::string) override {
        opened = "store";
    }
    void restartTournament(std::shared_ptr<const Game::TournamentInfo>, std::optional<Promise<>>, std::string,
                           bool) override {
        opened = "restart";
    }
    Promise<bool> restartChallenge(std::shared_ptr<const Game::TournamentInfo>, std::string) override {
        opened = "restart";
        return Promise<bool>::resolved(true);
    }
    void startChallenge(std::shared_ptr<const Game::TournamentInfo>, std::optional<Game::CurrencyPrice>) override {
        opened = "challenge";
    }
    Promise<> purchaseChallengeEntry(std::optional<Game::CurrencyPrice>, bool) override {
        return Promise<>::resolved();
    }
    void tutorialStageComplete() override {}
    bool downloadingAssets() const override { return false; }
    float loadingPercent() const override { return 100; }
    void removeSplash(bool) override {}
    Promise<> downloadInitialAssets() override { return Promise<>::resolved(); }
};
