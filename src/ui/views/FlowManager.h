#pragma once
#include <optional>
#include <typeinfo>

#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "models/GameDataVocabulary.h"
#include "ui/views/ViewData.h"
#include "ui/views/Window.h"

namespace Game {

// Places of the menu to which features lead, too.
inline constexpr Window<> mainMenuScreen{"Blueprints/Screens/MainMenu/MainMenuScreen", LayerType::Screen};
inline constexpr Window<> modeSelectScreen{"Blueprints/Screens/MainMenu/ModeSelectScreen", LayerType::Screen};
inline constexpr Window<> settingsScreen{"Blueprints/Screens/SettingsScreen/SettingsScreen"};
inline constexpr Window<> tutorialGameMode{"Blueprints/Screens/Gameplay/TutorialGameMode", LayerType::Gameplay};

class StoreView;
class UIView;
enum class StoreSection;
struct AccountVerificationStatus;
struct TournamentInfo;

// Leads the player between the screens and the holes that are played. Every feature asks here for the next place to go
// to, and so needs to know no other feature's screens. There is one FlowManager from the moment that the game's scene
// has loaded.
class FlowManager : public SceneBehaviourSingleton<FlowManager> {
public:
    static constexpr const char* gameModeLoadingScreen = "Blueprints/ThemeAssets/GameModeLoadingScreen";

    struct GameModeLaunchData {  // a mode, or a screen of the menus
        std::string blueprintPath;
        ViewData data{};
        std::string loadingScreenPath = gameModeLoadingScreen;
    };

    // --- from one place to the next. One change at a time: of the changes that are asked for meanwhile, only the last
    // one follows.

    // Closes all popups, covers everything with the loading screen and removes that when the mode is ready to be shown.
    // If the mode cannot be loaded, the player comes to the main menu.
    virtual void loadGameMode(GameModeLaunchData mode) = 0;
    template <OpensAlone Data>
    void loadGameMode(const Window<Data>& mode, std::string loadingScreenPath = gameModeLoadingScreen) {
        loadGameMode(GameModeLaunchData{mode.path, {}, std::move(loadingScreenPath)});
    }
    template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
    void loadGameMode(const Window<Data>& mode, Given data, std::string loadingScreenPath = gameModeLoadingScreen) {
        loadGameMode(GameModeLaunchData{mode.path, ViewData(std::move(data)), std::move(loadingScreenPath)});
    }
    // Goes to a screen of the menus, with the menu bar. The loading screen only shows on the way out of a game mode.
    // Resolves when the screen is there, or at once if it already was. Rejected when it cannot be loaded: then the
    // player stays where they were, or comes to the main menu from a game mode.
    virtual Promise<> loadFrontEndScreen(GameModeLaunchData screen) = 0;
    template <OpensAlone Data>
    Promise<> loadFrontEndScreen(const Window<Data>& screen, std::string loadingScreenPath = gameModeLoadingScreen) {
        return loadFrontEndScreen(GameModeLaunchData{screen.path, {}, std::move(loadingScreenPath)});
    }
    template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
    Promise<> loadFrontEndScreen(const Window<Data>& screen, Given data,
                                 std::string loadingScreenPath = gameModeLoadingScreen) {
        return loadFrontEndScreen(
            GameModeLaunchData{screen.path, ViewData(std::move(data)), std::move(loadingScreenPath)});
    }
    // Shows views that were loaded with `autoShowHide` off, all at the same moment. They replace the current screen and
    // the views that are named. Gives the last view that is exactly of the type, or none.
    virtual Promise<Ref<UIView>> processInitialViewLoads(const Promise<std::vector<Ref<UIView>>>& views,
                                                         const std::type_info* returnViewType = nullptr,
                                                         std::vector<Ref<UIView>> unloadedViews = {}) = 0;

    // --- links in news, messages and missions. Web pages open outside the game; all other links are places in the
    // game, such as "tournaments/challenge/spring-links". Rejected with a text that says what is wrong with the link.
    virtual Promise<> loadHyperlink(const std::string& link) = 0;
    virtual Promise<> loadInternalHyperlink(const std::string& link) = 0;
    virtual bool deepLinkRewardRequested() const = 0;  // true if the game was opened by a link that promises a reward

    // --- questions that several screens ask
    virtual Promise<> showRateUsModalIfAllowed() = 0;  // resolves when the player has answered, or was not asked
    // Leads the player through securing the account by phone. Resolves when it is secured, and stays pending when the
    // player gives up.
    virtual Promise<> verifyAccountAuthentication() = 0;
    virtual void showAccountVerificationError(const AccountVerificationStatus* status) = 0;  // or none

    // --- prices, for callers that name the currencies themselves. Code usually pays with `spend`
    // (features/store/Spending.h).

    // Gives the fees that the player cannot pay. Real money is never among them; a currency for which the player has no
    // balance always is.
    virtual std::vector<CurrencyPrice> getCurrencyInNeed(const std::vector<CurrencyPrice>& fees) const = 0;
    // Resolves as soon as the player can pay all fees: at once, or after getting more in the store, which opens for
    // this. Rejected with a NonFatalException when the player gives up on the way.
    //
    // Code usually calls it like this:
    //     spend(this, price, {.on = club->clubId, .type = "upgrade"}).then(this, [this] { upgrade(); })
    //
    // `analyticDictionary` says what the player wants to pay for. If the store is already open, it only scrolls to
    // where there is more; then the promise never settles, and the player chooses again. If `attemptPurchasePromise` is
    // given, it is used and returned instead of a new promise. `noCurrencyPromise` resolves at once when the player has
    // too little.
    virtual Promise<> attemptDeductCurrency(std::vector<CurrencyPrice> fees, Json::Object analyticDictionary = {},
                                            Ref<StoreView> openStoreScreen = {},
                                            std::optional<Promise<>> attemptPurchasePromise = {},
                                            Ref<UIView> fromView = {},
                                            std::optional<Promise<>> noCurrencyPromise = {}) = 0;
    // Leads the player to more of these currencies without checking whether it is needed. The promise settles as above.
    virtual void openOOCModal(std::vector<CurrencyPrice> currenciesInNeed, const Promise<>& oocPromise,
                              Json::Object analyticDictionary = {}, Ref<StoreView> openStoreScreen = {},
                              Ref<UIView> fromView = {}) = 0;
    // `attemptPurchasePromise` resolves when the store has closed after the player has bought enough of
    // `currencyInNeed`. It is rejected when the store closes otherwise. `startingSpecialSection` is the storeItemId of
    // a special offer.
    virtual void openStore(std::optional<StoreSection> startingSection = {},
                           std::optional<CurrencyPrice> currencyInNeed = {},
                           std::optional<Promise<>> attemptPurchasePromise = {}, Ref<StoreView> openStoreScreen = {},
                           Ref<UIView> context = {}, std::string startingSpecialSection = {}) = 0;

    // --- rounds of tournaments

    // Asks whether the player wants to begin anew and how to pay for it. Then it leaves the current round and begins
    // another one. `restartPromise` resolves just before the round on the screen makes room for the new one.
    virtual void restartTournament(std::shared_ptr<const TournamentInfo> tournament,
                                   std::optional<Promise<>> restartPromise, std::string whereOpened,
                                   bool showCurrencyBalance) = 0;

    // --- challenges; `challenge` is the tournament as which a challenge is played

    // Like restartTournament. False when there was nothing to begin anew, or when the player decided against it.
    virtual Promise<bool> restartChallenge(std::shared_ptr<const TournamentInfo> challenge,
                                           std::string whereOpened) = 0;
    // Begins an attempt and leads the player to it. The server takes the fee that was chosen, or none when the attempt
    // is free.
    virtual void startChallenge(std::shared_ptr<const TournamentInfo> challenge,
                                std::optional<CurrencyPrice> entryOption) = 0;
    // Resolves when the attempt may begin. Only real money is paid here. Rejected when it was not paid.
    virtual Promise<> purchaseChallengeEntry(std::optional<CurrencyPrice> entryFee, bool isFreeForUser) = 0;

    // --- the start

    virtual void tutorialStageComplete() = 0;  // goes on to the first match, or to the main menu
    // How far the start has come since the managers were ready. The bar of the loading screen shows it.
    virtual bool downloadingAssets() const = 0;
    virtual float loadingPercent() const = 0;  // 100 when there is something to see
    // Called when the first screen is there: the splash fades, or with `force` goes at once.
    virtual void removeSplash(bool force = false) = 0;

    // Downloads the balls that did not come with the game, while the player does something else. Resolves when they are
    // there. When they cannot be had, the player is told, the game starts anew, and the promise stays pending.
    virtual Promise<> downloadInitialAssets() = 0;
};
}
