/*
 * Gives the rest of the game one object to ask for screen changes, payments, tournament rounds and
 * questions to the player. Requests to load a screen or mode go straight to `screens`, and the
 * deep-link check to `deepLinks`, so both references have to be set before such calls arrive.
 * Payments and rounds run through promises: a method starts the work and its outcome arrives
 * later.
 */
#pragma once
#include "app/BackKey.h"
#include "app/FeatureStart.h"
#include "app/InAppLinks.h"
#include "app/ScreenFlow.h"

namespace Game {

// Takes the player from the end of the start-up to the main menu, or back into a match. It passes requests from
// features on to the components beside it.
class GameFlowManager final : public FlowManager {
public:
    using FlowManager::loadFrontEndScreen;
    using FlowManager::loadGameMode;
    // The using-declarations above keep the base overloads callable, since an override hides base
    // functions of the same name. The tournament code depends on this: it calls loadGameMode with
    // two arguments, while the form declared here takes one.
    void loadGameMode(GameModeLaunchData mode) override { screens->loadGameMode(std::move(mode)); }
    Promise<> loadFrontEndScreen(GameModeLaunchData screen) override {
        return screens->loadFrontEndScreen(std::move(screen));
    }
    ViewPromise processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                        const std::type_info* returnViewType,
                                        std::vector<Ref<UIView>> unloadedViews) override {
        return screens->processInitialViewLoads(views, returnViewType, std::move(unloadedViews));
    }
    Promise<> loadHyperlink(const std::string& link) override;
    Promise<> loadInternalHyperlink(const std::string& link) override;
    bool deepLinkRewardRequested() const override { return deepLinks->rewardRequested(); }
    Promise<> showRateUsModalIfAllowed() override;
    Promise<> verifyAccountAuthentication() override;
    // A null status is accepted and leads to the default message.
    void showAccountVerificationError(const AccountVerificationStatus* status) override;

    std::vector<CurrencyPrice> getCurrencyInNeed(const std::vector<CurrencyPrice>& fees) const override;
    // Returns attemptPurchasePromise itself when one is given, so both settle together.
    // noCurrencyPromise signals a shortage and says nothing about the payment's outcome.
    Promise<> attemptDeductCurrency(std::vector<CurrencyPrice> fees, Json::Object analyticDictionary,
                                    Ref<StoreView> openStoreScreen, std::optional<Promise<>> attemptPurchasePromise,
                                    Ref<UIView> fromView, std::optional<Promise<>> noCurrencyPromise) override;
    void openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                      Json::Object analyticDictionary, Ref<StoreView> openStoreScreen, Ref<UIView> fromView) override;
    void openStore(std::optional<StoreSection> startingSection, std::optional<CurrencyPrice> currencyInNeed,
                   std::optional<Promise<>> attemptPurchasePromise, Ref<StoreView> openStoreScreen, Ref<UIView> context,
                   std::string startingSpecialSection) override;

    void restartTournament(std::shared_ptr<const TournamentInfo> tournament, std::optional<Promise<>> restartPromise,
                           std::string whereOpened, bool showCurrencyBalance) override;
    // Gives true once the new attempt has been requested, not once the server has accepted it. A
    // missing entry, a refused question or a failed payment gives false.
    Promise<bool> restartChallenge(std::shared_ptr<const TournamentInfo> challenge, std::string whereOpened) override;
    void startChallenge(std::shared_ptr<const TournamentInfo> challenge,
                        std::optional<CurrencyPrice> entryOption) override;
    Promise<> purchaseChallengeEntry(std::optional<CurrencyPrice> entryFee, bool isFreeForUser) override;

    void tutorialStageComplete() override;
    bool downloadingAssets() const override { return isDownloading; }
    float loadingPercent() const override { return percent; }
    void removeSplash(bool force) override;
    Promise<> downloadInitialAssets() override;

    void created() override;
    void started() override;
    void update() override;

private:
    void handleLoadingComplete();
    Routine boot();
    Routine findActiveMatch(BootSteps::GameMode& match);
    Routine openMenu();
    void showFirstView();
    void gotoTutorialOrMainMenu();
    void playFirstMatch();
    void gotoMainMenu();
    ViewPromise openMainMenu();
    void arrived();
    void ensureCorrectDLCManifest();

    Ref<ScreenFlow> screens;
    Ref<BackKey> backKey;
    Ref<DeepLinkGuide> deepLinks;
    bool isReady = false;  // the start is over
    bool isDownloading = false;
    // Set when the player agrees to verify; a cancel leaves it false, so the question comes again.
    bool alreadyAskedToVerifyAccountThisSession = false;
    float percent = 0;
    std::optional<float> lockVisualWait;  // the lock screen's usual value, kept during the splash
};

}
