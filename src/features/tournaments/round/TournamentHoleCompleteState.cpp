/*
 * Fills and runs the moment after a hole, when the camera shows the results and the player pages
 * through card and standings. setupHoleCompleteStateData copies what the pages need out of the
 * match session, and has to run before the state is entered, because the UI reads that copy on
 * entry. Exit and cancel both stop the reporting and close the UI, and differ in how they let go
 * of the camera.
 */
#include "features/tournaments/round/TournamentHoleCompleteState.h"

#include "camera/sequences/MatchResultsCameraSequence.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

static const ComponentClass<TournamentHoleCompleteState> tournamentHoleCompleteStateClass("TournamentHoleCompleteState");

void TournamentHoleCompleteState::load() {
    holeCompleteStateUI = makeStateUI<BaseGameStateUI>("TournamentHoleCompleteStateUI", ownerNode());
}

void TournamentHoleCompleteState::setupHoleCompleteStateData(const TournamentMatchSession& matchSession,
                                                             bool allowPinResult) {
    // The local user may be missing from the match; then no course pin tier is passed on.
    const auto* player = matchSession.matchInfo->getPlayer(matchSession.localUserId);
    completeStateData = {.stageIndex = matchSession.stageIndex,
                         .localUserId = matchSession.localUserId,
                         .matchId = matchSession.matchInfo->id,
                         .division = matchSession.division->divisionType,
                         .matchScorecard = matchSession.log.scorecard,
                         .masteryPinTier = player ? player->masteryPinTier : std::nullopt};
    showPinResults = allowPinResult;
}

// Has no effect if the UI offers no HoleCompleteViewApi. The standings go in before the press,
// because that press may build the standings page from them.
void TournamentHoleCompleteState::forceContinue(ForcedStandings standings, std::string userId) {
    auto* view = dynamic_cast<HoleCompleteViewApi*>(holeCompleteStateUI.get());
    if (!view) return;
    view->setForcedData(std::move(standings), std::move(userId));
    view->onContinue();
}

void TournamentHoleCompleteState::onEnterState() {
    GolfGameState::onEnterState();
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->setFlagVisibility(nullptr);
    startCamera(cameraMgr->CreateSequence<MatchResultsCameraSequence>("Tournament-HoleCompleteStateCamera"), [] {});
    // Without a UI nobody could press on, so the state reports itself done at once and the round
    // does not get stuck here.
    if (holeCompleteStateUI) holeCompleteStateUI->enterState(*this);
    else raiseDoneEvent();
}

void TournamentHoleCompleteState::onExitState() {
    stopReporting();
    if (holeCompleteStateUI) holeCompleteStateUI->exitState();
    leaveCamera();
    GolfGameState::onExitState();
}
void TournamentHoleCompleteState::onCancelState() {
    stopReporting();
    if (holeCompleteStateUI) holeCompleteStateUI->exitState();
    cancelCamera();
    GolfGameState::onCancelState();
}
void TournamentHoleCompleteState::unload() {
    leaveCamera();
    if (holeCompleteStateUI) holeCompleteStateUI->node().destroy();
}

}
