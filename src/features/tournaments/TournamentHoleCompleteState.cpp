/*
 * Runs the pause after a hole, in which a camera sequence plays while a view shows the results.
 * The mode fills in the state's data first, because onEnterState hands the whole state to the
 * view, which reads it from there. The view ends the state through raiseStateComplete; a replay
 * gets there through forceContinue.
 */
#include "features/tournaments/TournamentHoleCompleteState.h"

#include "camera/sequences/ClosingCameraSequences.h"
#include "play/modes/GolfGameModeBaseDriver.h"

namespace Game {

static const ComponentClass<TournamentHoleCompleteState> tournamentHoleCompleteStateClass(
    "TournamentHoleCompleteState");

void TournamentHoleCompleteState::load() { makeUI<BaseGameStateUI>("TournamentHoleCompleteStateUI"); }

void TournamentHoleCompleteState::setupHoleCompleteStateData(const TournamentMatchSession& matchSession,
                                                             bool allowPinResult) {
    // The local player may be missing from the match, which leaves the tier of the mastery pin
    // empty. matchInfo and division are used unchecked, so the session must have both.
    const auto* player = matchSession.matchInfo->getPlayer(matchSession.localUserId);
    completeStateData = {.stageIndex = matchSession.stageIndex,
                         .localUserId = matchSession.localUserId,
                         .matchId = matchSession.matchInfo->id,
                         .division = matchSession.division->divisionType,
                         .matchScorecard = matchSession.log.scorecard,
                         .masteryPinTier = player ? player->masteryPinTier : std::nullopt};
    showPinResults = allowPinResult;
}

void TournamentHoleCompleteState::forceContinue(ForcedStandings standings, std::string userId) {
    // Without a view, or with one that doesn't offer HoleCompleteViewApi, the call does nothing.
    auto* view = dynamic_cast<HoleCompleteViewApi*>(stateUI.get());
    if (!view) return;
    // The forced standings must be in place before onContinue, which may use them.
    view->setForcedData(std::move(standings), std::move(userId));
    view->onContinue();
}

void TournamentHoleCompleteState::onEnterState() {
    GolfGameState::onEnterState();
    if (auto* mode = GolfGameModeBaseDriver::running()) mode->setFlagVisibility(nullptr);
    // The callback is empty: the end of the camera sequence doesn't end the state.
    startCamera(cameraMgr->CreateSequence<MatchResultsCameraSequence>("Tournament-HoleCompleteStateCamera"), [] {});
    if (stateUI)
        stateUI->enterState(*this);
    else
        raiseDoneEvent();
}

}
