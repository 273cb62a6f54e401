/*
 * Takes the player out of a match, either by giving up or from its results. Giving up goes through
 * a modal whose data carry the price of a loss, and the pressed button comes back as a promise of
 * a bool. From the results, one function opens the next match, while the other runs a chain of
 * promises: leaderboards, perhaps a request for a rating, then a menu and its history. That chain
 * is bound to the FlowManager and captures copies of what it needs, so none of its later steps
 * reads the session.
 */
#include "features/h2h/match/WaysOutOfMatch.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/social/FriendWindows.h"
#include "features/store/StoreUIUtil.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "ui/modals/GenericModalController.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// --- giving up

// Asks whether to give up, and says what that costs.
class ForfeitModalController final : public GenericModalController {
public:
    struct ForfeitModalData : GenericModalData {
        std::optional<CurrencyPrice> lossCurrencyPrice;

        template <class... Parts>  // those of a GenericModalData follow
        explicit ForfeitModalData(std::optional<CurrencyPrice> lossCurrencyPrice, Parts&&... parts)
            : GenericModalData(std::forward<Parts>(parts)...), lossCurrencyPrice(lossCurrencyPrice) {}
    };

    // The base class goes first, and modalData is read only after it has run. Data of another type
    // make the cast give null; then, as with an unknown stake, itemText keeps the text it had.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        GenericModalController::beginLoad(loadPromise, data, restoreState);
        constexpr int behindTheMessage = 2;
        loss->setSiblingIndex(behindTheMessage);
        const auto* given = dynamic_cast<const ForfeitModalData*>(modalData.get());
        if (!given || !given->lossCurrencyPrice) return;
        const auto& [price, currency] = *given->lossCurrencyPrice;
        // A price of 2500.0 is rounded to the whole number 2500 before it is formatted, and the
        // sprite tag of its currency follows after a space.
        itemText->setText(toText(std::llround(price), NumberFormat::Thousands) + " " +
                              StoreUIUtil::getSpriteTagByCurrencyType(currency, false),
                          Marks::Read);
    }
    static void describe(Fields<ForfeitModalController>& f) {
        f.inherit<GenericModalController>();
        f("loss", &ForfeitModalController::loss);
        f("itemText", &ForfeitModalController::itemText);
    }

private:
    Ref<Node> loss;
    Ref<Label> itemText;
};
static const ComponentClass<ForfeitModalController> forfeitModalClass("ForfeitModalController");
static constexpr Window<ForfeitModalController::ForfeitModalData> forfeitModal{"Blueprints/Modals/ForfeitModal"};

// What the player has paid, as the server holds it.
static std::optional<CurrencyPrice> stakeIn(const H2HMatchSession& match) {
    const User& user = player();
    // activeMatch is tested before its escrow is read. Without it, or without a tour, the question
    // is still asked but names no price.
    if (!user.h2hUserData->activeMatch || !match.h2hConfig) return std::nullopt;
    const int stake = user.h2hUserData->activeMatch->escrow;
    // The escrow is a bare number, so its currency is found by comparison: with a sponsorshipCost
    // of 3, an escrow of 3 counts as tickets and one of 500 as Virtual.
    const bool isTicket = stake == match.h2hConfig->sponsorshipCost;
    return CurrencyPrice{float(stake), isTicket ? CurrencyType::SponsorshipTicketsH2H : CurrencyType::Virtual};
}

Promise<bool> askToForfeit(const H2HMatchSession& match, LayerType layer) {
    auto question = std::make_shared<ForfeitModalController::ForfeitModalData>(
        stakeIn(match), translate("common", "alert"), translate("game", "alert.forfeit"), true,
        SoundClipTypes::popupEnterNegative);
    question->addButton("CANCEL", translate("tournaments", "keep-playing"));
    question->addButton("FORFEIT", translate("common", "forfeit"));
    // The modal data and the failure handler below hold the same promise, so whichever comes first
    // settles it.
    const UIManager::Answer answer;
    question->alertPromise = answer;
    // A window that fails to load has no button to press. Resolving without a value keeps the
    // caller from waiting forever.
    loadWindow(forfeitModal.on(layer), question).catchError(UIManager::instance(), [answer](const Failure&) {
        answer.resolveIfPending();
    });
    // An empty optional never equals a string, so a failed load counts as a no, just like CANCEL.
    return answer.then([](const std::optional<std::string>& pressed) { return pressed == "FORFEIT"; });
}

// --- from the results

void goToRematch(const H2HMatchSession& match, const std::string& rematchId) {
    auto* flow = FlowManager::instance();
    // Data for both destinations are filled in, but only one set is used: the lobby for a friend
    // match, the versus data for the rest. Both carry the same rematch id.
    VersusData next;
    next.tour = match.h2hConfig;
    next.rematchMatchId = rematchId;
    const FriendsLobbyLoadData lobby{.h2hConfigItem = match.h2hConfig,
                                     .opponentUserId = match.opponentUserId,
                                     .rematchMatchId = rematchId,
                                     .userLobbyId = {}};
    (match.isFriendMatch() ? flow->loadFrontEndScreen(friendsLobbyScreen, lobby)
                           : flow->loadFrontEndScreen(loadingVsMatch, next))
        .orTold();
}

// The way back to where the match was begun. A new player's first match leads home.
static std::vector<std::string> menusBehind(const H2HMatchSession& match) {
    // The last name in each list is the screen that gets loaded. The tutorial is tested first, so
    // it takes precedence over a friend match.
    if (match.isInTutorial) return {mainMenuScreen};
    if (match.isFriendMatch()) return {mainMenuScreen, friendsScreen};
    return {mainMenuScreen, modeSelectScreen, tourSelectionScreen};
}

void goToMenusBehind(const H2HMatchSession& match) {
    auto* flow = FlowManager::instance();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // Worked out before the chain starts. With a minimum of 5 the sixth win is the first to
    // qualify, and without cached game data nobody is asked.
    const bool isHappy = match.didLocalUserWinMatch() && gameData &&
                         player().h2hUserData->getTotalWins() > gameData->minNumberOfH2HWinsRequiredToShowRateUsModal();
    using namespace LeaderboardMatchEndProcessor;
    processEndMatchResults(getService<H2HServiceApi>().getAndResetLBTrackingInfo(), FriendsRanking::Shown,
                           LayerType::Screen)
        .then(flow, [flow, isHappy] { return isHappy ? flow->showRateUsModalIfAllowed() : Promise<>::resolved(); })
        .then(flow, [flow, menus = menusBehind(match)] { return flow->loadFrontEndScreen({menus.back()}); })
        .then(flow,
              [flow, menus = menusBehind(match), isFirst = match.isInTutorial] {
                  // Only the last menu was loaded, so the history is set afterwards to include
                  // those before it: after a friend match, mainMenuScreen and then friendsScreen.
                  UIManager::instance()->getUILayer(LayerType::Screen)->setHistory(menus);
                  if (isFirst) flow->downloadInitialAssets();
              })
        .orTold();
}

}
