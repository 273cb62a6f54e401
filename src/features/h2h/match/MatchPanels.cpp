/*
 * Keeps panels, buttons and strokes in step with the game, and leads the player out of the match.
 * Each change of state decides anew what is visible, while watchClock looks after the end of a
 * shot's time. There are three ways out: giving up, an error that ends the mode, and the results,
 * which lead to a rematch or to the menus. Giving up is told to the server at most once, however
 * many of these paths reach it.
 */
#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/AnalyticsServiceApi.h"
#include "core/text/Translation.h"
#include "features/h2h/match/ForfeitModalController.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/h2h/match/MatchStates.h"
#include "features/h2h/search/MasteryPinQuestion.h"
#include "features/h2h/search/VersusScreen.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "play/states/AimSwingState.h"
#include "play/states/MessageStates.h"
#include "play/states/PreAimState.h"
#include "play/states/PuttingState.h"
#include "play/ui/PlayerHudElementController.h"
#include "play/ui/WindIndicator.h"
#include "ui/modals/GenericModalData.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

// What stands around the hole, and the ways out of a match.
namespace Game {

// --- both players' panels

int H2HSimultaneousGameModeController::strokesOf(Side which) const {
    // The hole is asked for each side, since the two need not be on the same one. The clamp keeps
    // the index inside the array.
    return side(which).strokes[std::size_t(std::clamp(holeIndexOf(which), 0, MAX_HOLES - 1))];
}

void H2HSimultaneousGameModeController::updateStrokes() {
    for (Side which : {Side::user, Side::opponent}) {
        side(which).panel->setNumShots(strokesOf(which));
        const std::string& userId = which == Side::user ? session().localUserId : session().opponentUserId;
        if (!session().matchScorecard) continue;
        // The scorecard gets the same number as the panel, so the two agree. Without a card or an
        // entry for this hole, only the panel changes.
        if (auto* score = session().matchScorecard->find(userId, holeIndexOf(which))) score->strokes = strokesOf(which);
    }
}

void H2HSimultaneousGameModeController::displayHud(bool isShown) {
    for (auto& each : sides) isShown ? each.panel->show() : each.panel->hide();
    settingsButton->node().setActive(isShown);
}

void H2HSimultaneousGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    HoleGameMode::handleGameStateChanged(from, to);
    if (&to != loadTieBreakerHoleState.get()) raiseReadyToShow();
    const bool isResult = &to == holeCompleteState.get() || &to == matchResultsState.get();
    // The panels and the settings button are shown in these four states and hidden in all others.
    displayHud(&to == timesUpState.get() || &to == aimSwingState.get() || &to == puttingState.get() ||
               &to == waitForGameCompleteState.get());
    for (auto& each : sides) {
        each.panel->chatBubbleEnabled = !isResult;
        if (isResult) each.golfer->displayAvatar(false);
    }
    if (isResult && windIndicator) windIndicator->hide();
    // In the first match, and in a match without a chat channel, there is no chat. The button is
    // also hidden while a tie-breaker loads, although the bubbles stay enabled then.
    const bool canChat = !isResult && !session().isInTutorial && !session().matchInfo->chatChannelId.empty();
    if (chatButton) chatButton->node().setActive(canChat && &to != loadTieBreakerHoleState.get());
}

// In the last second nothing may stand between the player and his ball.
void H2HSimultaneousGameModeController::watchClock() {
    constexpr int lastSeconds = 1;
    const bool isLast = userElement->isTimerRunning() && userElement->getTimerSeconds() < lastSeconds;
    // The button itself remembers what was done last. If it fits already, nothing happens, so the
    // popups are closed once when the last second begins and not at each call. When the timer
    // stops or starts anew, the button works again.
    if (settingsButton->interactable() == !isLast) return;
    settingsButton->setInteractable(!isLast);
    if (isLast) UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
}

// --- what players say

void H2HSimultaneousGameModeController::closeChat() {
    // The bubbles come back with the next change to a state that is not a result. The line below
    // closes whatever popup is open, not just the chat.
    for (auto& each : sides) each.panel->chatBubbleEnabled = false;
    UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
}

// --- out of the match

Promise<> H2HSimultaneousGameModeController::onBackButton() {
    // An open popup keeps the question from being asked a second time on top of it. The promise is
    // resolved at once and does not wait for the answer.
    if (!UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()) onBack();
    return Promise<>::resolved();
}

// What he has paid, as the server holds it.
static std::optional<CurrencyPrice> stakeIn(const H2HMatchSession& session) {
    const auto player = getService<UserServiceApi>().getUser();
    if (!player || !player->h2hUserData || !player->h2hUserData->activeMatch || !session.h2hConfig) return std::nullopt;
    const int stake = player->h2hUserData->activeMatch->escrow;
    // The amount alone tells the currency: a stake equal to the sponsorship cost counts as
    // tickets, any other as virtual currency.
    const bool isTicket = stake == session.h2hConfig->sponsorshipCost;
    return CurrencyPrice{float(stake), isTicket ? CurrencyType::SponsorshipTicketsH2H : CurrencyType::Virtual};
}

// Nobody leaves his first match.
void H2HSimultaneousGameModeController::onBack() {
    if (session().isInTutorial) {
        UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("game", "alert.ftue-quit"), false);
        return;
    }
    auto question = std::make_shared<ForfeitModalController::ForfeitModalData>(
        stakeIn(session()), translate("common", "alert"), translate("game", "alert.forfeit"), true,
        SoundClipTypes::popupEnterNegative);
    question->addButton("CANCEL", inCapitals(translate("common", "cancel")));
    question->addButton("FORFEIT", inCapitals(translate("common", "forfeit")));
    ForfeitModalController::ask(question).then(this, [this](const std::optional<std::string>& answer) {
        // An empty answer is not equal to the text, so a window closed without a choice leaves the
        // match going on, just as CANCEL does.
        if (answer == "FORFEIT") forfeitMatch();
    });
}

void H2HSimultaneousGameModeController::forfeitMatch() {
    // The first call sets the flag, so exitMode after a forfeit sends nothing more. This method
    // only tells the server; it does not leave the hole.
    if (std::exchange(hasQuit, true)) return;
    AnalyticsUtils::post("forfeit", {{"MODE", getFriendlyName()}, {"OPPONENT_ID", session().opponentUserId}});
    addDebugDumpItem(EventItem("SendForfeitMatch"));
    logFailure(h2hService->sendForfeitMatchAction(), "sendForfeitMatchAction");
}

// Without giving up, the next start would lead into the same hole.
void H2HSimultaneousGameModeController::exitMode() {
    forfeitMatch();
    HoleGameMode::exitMode();
}

void H2HSimultaneousGameModeController::stepError(bool isEntry) {
    // The step is also called when it is not being entered; without this test the popup would open
    // then too.
    if (!isEntry) return;
    tellDiagnostics("Error State Transition");
    auto modal = std::make_shared<GenericModalData>(translate("common", "alert"), translate("game", "alert.match-broken"),
                                                    false, SoundClipTypes::popupEnterNegative);
    modal->addButton("OK", inCapitals(translate("common", "ok")));
    UIManager::instance()->openGenericPopup(modal).then(this, [this] { exitMode(); });
}

// --- behind the results. The mode goes with the first step to another screen: what follows hangs on the flow.

void H2HSimultaneousGameModeController::leaveResults() {
    if (const auto& matchId = matchResultsState->rematchMatchId) return goToRematch(*matchId);
    tellLeaving();
    goToMenus();
}

void H2HSimultaneousGameModeController::goToRematch(const std::string& matchId) {
    tellRematch();
    // Filled before the question is asked, so the continuation works on its own copy and needs
    // neither the session nor the mode. It is mutable because the answer is written into that
    // copy.
    VersusData next;
    next.tour = session().h2hConfig;
    next.rematchMatchId = matchId;
    auto* flow = FlowManager::instance();
    askForMasteryPin(translate("pins", "mastery.use-title")).then(flow, [flow, next](bool usesPin) mutable {
        next.usingMasteryPin = usesPin;
        if (usesPin) getService<H2HServiceApi>().useMasteryPin(next.rematchMatchId);
        flow->loadFrontEndScreen(BlueprintPaths::LoadingVsMatch, next).catchError([](const Failure&) {});
    });
}

void H2HSimultaneousGameModeController::goToMenus() {
    auto* flow = FlowManager::instance();
    const auto player = getService<UserServiceApi>().getUser();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The wins must exceed the minimum: if it is 5, a player with 5 is not asked, and one with 6
    // is, provided he has won this match. Like isFirst, this is worked out now, while the session
    // is still at hand.
    const bool isHappy = session().didLocalUserWinMatch() && player && player->h2hUserData && gameData &&
                         player->h2hUserData->getTotalWins() > gameData->minNumberOfH2HWinsRequiredToShowRateUsModal();
    const bool isFirst = session().isInTutorial;
    using namespace LeaderboardMatchEndProcessor;
    // Each step waits for the one before: the leaderboards, perhaps the question about a rating,
    // then the menu. A failure on the way skips the remaining steps and ends quietly in the last
    // handler.
    processEndMatchResults(h2hService->getAndResetLBTrackingInfo(), FriendsRanking::Shown, LayerType::Screen)
        .then(flow, [flow, isHappy] { return isHappy ? flow->showRateUsModalIfAllowed() : Promise<>::resolved(); })
        .then(flow, [flow, isFirst] {
            return flow->loadFrontEndScreen(isFirst ? BlueprintPaths::MainMenuScreen
                                                    : BlueprintPaths::TourSelectionScreen);
        })
        .then(flow, [flow, isFirst] {
            // After the first match the main menu is loaded and the initial assets follow.
            // Otherwise the tour selection was opened directly from the match, so the screens that
            // normally lead to it are entered as its history.
            if (isFirst)
                flow->downloadInitialAssets();
            else
                UIManager::instance()->getUILayer(LayerType::Screen)->setHistory(
                    {BlueprintPaths::MainMenuScreen, BlueprintPaths::ModeSelectScreen,
                     BlueprintPaths::TourSelectionScreen});
        })
        .catchError([](const Failure&) {});
}

}
