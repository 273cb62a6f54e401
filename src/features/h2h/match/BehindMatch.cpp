#include "features/h2h/match/BehindMatch.h"

#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/search/MasteryPinQuestion.h"
#include "features/h2h/search/VersusScreen.h"
#include "features/leaderboards/LeaderboardMatchEndProcessor.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

void goToRematch(const H2HMatchSession& match, const std::string& rematchId) {
    VersusData next;
    next.tour = match.h2hConfig;
    next.rematchMatchId = rematchId;
    auto* flow = FlowManager::instance();
    const auto tour = match.isFriendMatch() || !match.h2hConfig ? std::nullopt : std::optional(match.h2hConfig->tour);
    askForMasteryPin(translate("pins", "mastery.use-title"), tour).then(flow, [flow, next](bool usesPin) mutable {
        next.usingMasteryPin = usesPin;
        if (usesPin) getService<H2HServiceApi>().useMasteryPin(next.rematchMatchId);
        flow->loadFrontEndScreen(BlueprintPaths::LoadingVsMatch, next).orTold();
    });
}

void goToMenusBehind(const H2HMatchSession& match) {
    auto* flow = FlowManager::instance();
    const auto player = getService<UserServiceApi>().getUser();
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const bool isHappy = match.didLocalUserWinMatch() && player && player->h2hUserData && gameData &&
                         player->h2hUserData->getTotalWins() > gameData->minNumberOfH2HWinsRequiredToShowRateUsModal();
    const bool isFirst = match.isInTutorial;
    using namespace LeaderboardMatchEndProcessor;
    processEndMatchResults(getService<H2HServiceApi>().getAndResetLBTrackingInfo(), FriendsRanking::Shown,
                           LayerType::Screen)
        .then(flow, [flow, isHappy] { return isHappy ? flow->showRateUsModalIfAllowed() : Promise<>::resolved(); })
        .then(flow, [flow, isFirst] {
            return flow->loadFrontEndScreen(isFirst ? BlueprintPaths::MainMenuScreen
                                                    : BlueprintPaths::TourSelectionScreen);
        })
        .then(flow, [flow, isFirst] {
            if (isFirst)
                flow->downloadInitialAssets();
            else
                UIManager::instance()->getUILayer(LayerType::Screen)->setHistory(
                    {BlueprintPaths::MainMenuScreen, BlueprintPaths::ModeSelectScreen,
                     BlueprintPaths::TourSelectionScreen});
        })
        .orTold();
}

}
