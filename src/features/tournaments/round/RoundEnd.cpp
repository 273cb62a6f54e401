/*
 * Ends a round, with or without a notice that time is up, and opens the pause menu from which the
 * player can leave it. Both endings set hasEnded, tell of the end and meet in
 * goBackToTournamentInfo, which leads to the challenge or the tournament. hasEnded is the shared
 * mark that stops update() from going on with the match.
 */
#include "assets/BlueprintPaths.h"
#include "camera/GolfCameraManager.h"
#include "camera/sequences/MatchResultsCameraSequence.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/info/TournamentWays.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/standings/ChallengeStandings.h"
#include "ui/views/UIManager.h"

// The ways out of a round.
namespace Game {

// Asked at any moment, also while the ball flies. While a hole is on its way it waits for that: then there is something
// to see behind the notice.
bool TournamentGameModeController::isTimeUp() const {
    // Once the last hole is holed outside practice, the round counts as played, and time running
    // out no longer matters.
    if (!isLoaded || awaited == Awaited::LoadedHole || isLastHoled) return false;
    return std::ranges::any_of(matchEvents, [](auto& event) {
        const auto* end = dynamic_cast<const StrokePlayMatchCompleteEvent*>(event.get());
        return end && end->finalStatus == FinalMatchStatus::TIME_EXPIRED;
    });
}

// Whatever stands over the hole goes first. A notice that cannot be opened is left out.
void TournamentGameModeController::endWithNotice() {
    // This comes first, since update() would otherwise find the time up again and open a second
    // notice.
    hasEnded = true;
    tellEnd(true);
    addDebugDumpItem(EventItem("MatchExpired: tournamentId=" + tournamentInfo->id));
    gameStateMgr->cancelCurrentGameState();
    updatePanels();
    auto* camera = cameraMgr->CreateSequence<MatchResultsCameraSequence>("Tournament-TimeUpCamera");
    camera->golfer = golfer.get(), camera->ball = golfer->ball;
    cameraMgr->CutToSequence(*camera);
    auto* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    const Promise<> isRead("the notice that time is up");
    const TournamentTimesUpLoadData notice{.hidePromise = isRead,
                                           .imageUrl = tournamentInfo->config->imageUrl,
                                           .tournamentId = tournamentInfo->id,
                                           .tournamentStageIndex = {}};
    // A failure to clear the other popups is swallowed here, so the notice is still tried.
    popups->unloadAndHideAllViews()
        .catchError([](const Failure&) {})
        .then(this, [popups, notice] { return popups->addView(BlueprintPaths::TournamentTimesUpModal, notice); })
        .catchError(this, [isRead](const Failure&) {
            // No window is left to resolve the promise, so it is done here; otherwise the player
            // would never get back from the round.
            if (isRead.isPending()) isRead.resolve();
        });
    isRead.then(this, [this] {
        addDebugDumpItem(EventItem("Ended: tournamentId=" + tournamentInfo->id));
        goBackToTournamentInfo();
    });
}

void TournamentGameModeController::endRound() {
    hasEnded = true;
    tellEnd(false);
    goBackToTournamentInfo();
}

void TournamentGameModeController::goBackToTournamentInfo() {
    hasEnded = true;
    if (isChallengeTournament())
        goBackToChallenge(tournamentInfo->connectedChallenge);
    else
        goBackToTournament(tournamentInfo->id, RoundLeft::Ended);
}

// --- the pause menu

Promise<> TournamentGameModeController::onBackButton() {
    // Over an open popup the back button does nothing here, so a second pause menu cannot be
    // stacked on the first.
    if (!UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView()) onBack();
    return Promise<>::resolved();
}

void TournamentGameModeController::onBack() {
    addDebugDumpItem(EventItem("onBack"));
    // There may be no scorecard yet; the menu then gets an empty one.
    const auto* card = match().matchScorecard
                           ? match().matchScorecard->playerScorecards.get(match().localUserId)
                           : nullptr;
    PauseLoadData menu;
    // A restart replaces this round, so it must stop handling events as soon as the promise is
    // resolved.
    menu.restartPromise.then(this, [this] { hasEnded = true; });
    menu.tournamentInfo = tournamentInfo;
    menu.currentHoleIndex = currentHoleIndex;
    // On the hole with index 3 this gives 2; on the first, index 0, it gives -1, as no hole is
    // complete.
    menu.scorecardViewLoadData = {.currentHoleIndex = currentHoleIndex - 1,  // that is complete
                                  .userId = match().localUserId,
                                  .scorecard = card ? *card : MatchScorecard::PlayerScorecard(),
                                  .divisionConfig = match().division,
                                  .stageIndex = match().stageIndex,
                                  .tournamentConfig = tournamentInfo->config,
                                  .tournamentId = tournamentInfo->id};
    // The menu hands these standings on to the standings window; outside challenges they stay
    // unset.
    if (isChallengeTournament()) menu.forced = standingsOfChallenge(*tournamentInfo, currentHoleIndex, match().matchScorecard, false);
    // If the menu cannot be opened, the failure is dropped and the round simply goes on.
    UIManager::instance()->getUILayer(LayerType::Popups)->addView(BlueprintPaths::PauseModal, menu).catchError([] {});
}

}
