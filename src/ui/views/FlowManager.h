#pragma once
#include <optional>
#include <typeinfo>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"
#include "ui/views/ViewData.h"

namespace Game {

class StoreView;
class UIView;
enum class StoreSection;
struct AccountVerificationStatus;
struct TournamentInfo;

// The way between the screens and the holes that are played. Every feature asks here for where the player goes next,
// and knows nobody else's screens. There is one from the moment that the game's scene has loaded.
class FlowManager : public SceneBehaviourSingleton<FlowManager> {
public:
    static constexpr const char* gameModeLoadingScreen = "Blueprints/ThemeAssets/GameModeLoadingScreen";

    struct GameModeLaunchData {
        std::string blueprintPath;
        ViewData data{};
        std::string loadingScreenPath = gameModeLoadingScreen;
    };

    // --- from one place to the next. One change at a time: of those asked for meanwhile, only the last one follows.

    // Closes all popups, covers everything with the loading screen and takes that away when the mode is ready to show.
    // A mode that cannot be loaded leads to the main menu.
    virtual void loadGameMode(GameModeLaunchData mode) = 0;
    void loadGameMode(std::string path, ViewData data = {}, std::string loadingScreenPath = gameModeLoadingScreen) {
        loadGameMode(GameModeLaunchData{std::move(path), std::move(data), std::move(loadingScreenPath)});
    }
    // To a screen of the menus, with the menu bar; the loading screen shows only on the way out of a game mode.
    // Resolves when the screen is there, at once when it was. Rejected when it cannot be loaded: then the player is
    // where he was, or in the main menu when that was a game mode.
    virtual Promise<> loadFrontEndScreen(std::string path, ViewData data = {},
                                         std::string loadingScreenPath = gameModeLoadingScreen) = 0;
    // Shows views that were loaded with `autoShowHide` off, all at the same moment, in place of the screen and of those
    // that are named. Gives the last one that is exactly of the type, or none.
    virtual Promise<Ref<UIView>> processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                                         const std::type_info* returnViewType = nullptr,
                                                         std::vector<Ref<UIView>> unloadedViews = {}) = 0;

    // --- links in news, messages and missions. Web pages open outside the game, all others are places in it:
    // "tournaments/challenge/spring-links". Rejected with a text that says what is wrong with the link.
    virtual Promise<> loadHyperlink(const std::string& link) = 0;
    virtual Promise<> loadInternalHyperlink(const std::string& link) = 0;
    virtual bool deepLinkRewardRequested() const = 0;  // the game was opened by a link that promises a reward

    // --- questions that several screens ask
    virtual Promise<> showRateUsModalIfAllowed() = 0;  // resolves when the player has answered, or was not asked
    // Leads through securing the account by phone. Resolves when it is secured; stays pending when the player gives up.
    virtual Promise<> verifyAccountAuthentication() = 0;
    virtual void showAccountVerificationError(const AccountVerificationStatus* status) = 0;  // or none

    // --- what things cost, for who asks by name. Code pays with `spend` (features/store/Spending.h).

    // Those that the player cannot pay. Real money is none of them, and what he has no balance of always is.
    virtual std::vector<CurrencyPrice> getCurrencyInNeed(const std::vector<CurrencyPrice>& fees) const = 0;
    // Resolves as soon as the player can pay all of it: at once, or when he has got more in the store, to which he is
    // led. Rejected with a NonFatalException when he gives up on the way.
    //
    // Code says it so:
    //     spend(this, price, {.on = club->clubId, .type = "upgrade"}).then(this, [this] { upgrade(); })
    //
    // `analyticDictionary` tells what he wants to pay for. A store that is open already only scrolls to where there is
    // more; then the promise never settles, and he chooses again. `attemptPurchasePromise` takes the place of the new
    // one that is returned, `noCurrencyPromise` resolves at once when he has too little.
    virtual Promise<> attemptDeductCurrency(std::vector<CurrencyPrice> fees, Json::Object analyticDictionary = {},
                                            Ref<StoreView> openStoreScreen = {},
                                            std::optional<Promise<>> attemptPurchasePromise = {},
                                            Ref<UIView> fromView = {},
                                            std::optional<Promise<>> noCurrencyPromise = {}) = 0;
    // The way to more, without the question whether it is needed. The promise settles as above.
    virtual void openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                              Json::Object analyticDictionary = {}, Ref<StoreView> openStoreScreen = {},
                              Ref<UIView> fromView = {}) = 0;
    // `attemptPurchasePromise` resolves when the store has closed after he has bought enough of `currencyInNeed`, and is
    // rejected when it closes otherwise. `startingSpecialSection` is the storeItemId of a special offer.
    virtual void openStore(std::optional<StoreSection> startingSection = {},
                           std::optional<CurrencyPrice> currencyInNeed = {},
                           std::optional<Promise<>> attemptPurchasePromise = {}, Ref<StoreView> openStoreScreen = {},
                           Ref<UIView> context = {}, std::string startingSpecialSection = {}) = 0;

    // --- rounds of tournaments

    // Asks whether the player wants to begin anew and how he pays, leaves the round that he is in, and begins another
    // one. `restartPromise` resolves just before the round that is on the screen makes room for it.
    virtual void restartTournament(std::shared_ptr<const TournamentInfo> tournament,
                                   std::optional<Promise<>> restartPromise, std::string whereOpened,
                                   bool showCurrencyBalance) = 0;

    // --- challenges; `challenge` is the tournament as which one is played

    // As above. False when there was nothing to begin anew, or the player would rather not.
    virtual Promise<bool> restartChallenge(std::shared_ptr<const TournamentInfo> challenge,
                                           std::string whereOpened) = 0;
    // Begins an attempt and leads to it. The server takes the fee that was chosen; none when it is free.
    virtual void startChallenge(std::shared_ptr<const TournamentInfo> challenge,
                                std::optional<CurrencyPrice> entryOption) = 0;
    // Resolves when the attempt may begin. Only real money is paid here. Rejected when it was not paid.
    virtual Promise<> purchaseChallengeEntry(std::optional<CurrencyPrice> entryFee, bool isFreeForUser) = 0;

    // --- the start

    virtual void tutorialStageComplete() = 0;  // goes on to the first match, or to the main menu
    // How far the start has come since the managers are ready: what its bar shows.
    virtual bool downloadingAssets() const = 0;
    virtual float loadingPercent() const = 0;  // 100 when there is something to see
    // The first screen is there: the splash fades, or goes at once.
    virtual void removeSplash(bool force = false) = 0;

    // Brings the balls to the device that did not come with the game, while the player does something else. Resolves
    // when they are there. When they cannot be had the player is told, the game starts anew, and this stays pending.
    virtual Promise<> downloadInitialAssets() = 0;
};
}
