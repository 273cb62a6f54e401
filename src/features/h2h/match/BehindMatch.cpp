/*
 * Takes the player on from a finished match, into a rematch or back to the menus. A rematch first
 * settles the question of mastery pins and then opens the screen that suits the kind of match. The
 * way back processes the leaderboard results, may ask for a rating, loads a menu and then sets the
 * history behind it, each step waiting for the one before. The later steps hold copies of what
 * they need, so they don't depend on the session reference that was passed in.
 */
#include "features/h2h/match/BehindMatch.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MasteryPinQuestion.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/TourSelection.h"
#include "features/h2h/search/VersusScreen.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "features/social/FriendWindows.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// A match between friends goes through their lobby again, which needs the opponent's id beside the
// rematch's; other matches go straight to the loading screen with the whole record.
static Promise<> openNext(FlowManager* flow, const H2HMatchSession& match, const VersusData& next) {
    if (!match.isFriendMatch()) return flow->loadFrontEndScreen(loadingVsMatch, next);
    return flow->loadFrontEndScreen(friendsLobbyScreen, FriendsLobbyLoadData{.h2hConfigItem = next.tour,
                                                                             .opponentUserId = match.opponentUserId,
                                                                             .rematchMatchId = next.rematchMatchId,
                                                                             .userLobbyId = {},
                                                                             .usingMasteryPin = next.usingMasteryPin});
}

void goToRematch(const H2HMatchSession& match, const std::string& rematchId) {
    VersusData next;
    next.tour = match.h2hConfig;
    next.rematchMatchId = rematchId;
    auto* flow = FlowManager::instance();
    // Friend matches, and those without a configuration, are asked about without a tour, so no
    // club points are looked up for them.
    const auto tour = match.isFriendMatch() || !match.h2hConfig ? std::nullopt : std::optional(match.h2hConfig->tour);
    askForMasteryPin(translate("pins", "mastery.use-title"), tour)
        .then(flow, [flow, next, match](bool usesPin) mutable {
            next.usingMasteryPin = usesPin;
            // The pin is registered under the id of the rematch, not of the finished match, and
            // before the next screen is loaded.
            if (usesPin) getService<H2HServiceApi>().useMasteryPin(next.rematchMatchId);
            openNext(flow, match, next).orTold();
        });
}

// The way back to where the match was begun. A new player's first match leads home.
static std::vector<std::string> menusBehind(const H2HMatchSession& match) {
    // The lists run from the bottom of the history to its top, and the last entry is the screen
    // that gets loaded. The tutorial is tested first, so it decides whatever else the match is.
    if (match.isInTutorial) return {mainMenuScreen};
    if (match.isFriendMatch()) return {mainMenuScreen, friendsScreen};
    return {mainMenuScreen, modeSelectScreen, tourSelectionScreen};
}

void goToMenusBehind(const H2HMatchSession& match) {
    auto* flow = FlowManager::instance();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    // The wins must exceed the limit: with a limit of 3, three wins in total are not enough and
    // four are. After a lost match, or without cached game data, the rating is left out.
    const bool isHappy = match.didLocalUserWinMatch() && gameData &&
                         player().h2hUserData->getTotalWins() > gameData->minNumberOfH2HWinsRequiredToShowRateUsModal();
    using namespace LeaderboardMatchEndProcessor;
    processEndMatchResults(getService<H2HServiceApi>().getAndResetLBTrackingInfo(), FriendsRanking::Shown,
                           LayerType::Screen)
        .then(flow, [flow, isHappy] { return isHappy ? flow->showRateUsModalIfAllowed() : Promise<>::resolved(); })
        .then(flow, [flow, menus = menusBehind(match)] { return flow->loadFrontEndScreen({menus.back()}); })
        .then(flow,
              [flow, menus = menusBehind(match), isFirst = match.isInTutorial] {
                  UIManager::instance()->getUILayer(LayerType::Screen)->setHistory(menus);
                  if (isFirst) flow->downloadInitialAssets();
              })
        .orTold();
}

}
