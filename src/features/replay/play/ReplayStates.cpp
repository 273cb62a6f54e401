/*
 * Leads a shot from recorded data instead of a finger, and fills the time around it. The aim takes
 * its places from outside, the flight starts from the recorded set-up and result, and the circling
 * camera serves both as a waiting view and as the background of a battle's results. The flight
 * needs its shot, and the results need setData(), before they are entered.
 */
#include "features/replay/play/ReplayStates.h"

#include "camera/sequences/ClosingCameraSequences.h"
#include "core/events/EventBus.h"
#include "features/battles/BattleScreens.h"
#include "play/input/SwingEvents.h"
#include "play/states/SwingState.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ReplayAimState> replayAimStateClass("ReplayAimState");
static const ComponentClass<ReplayAimSwingState> replayAimSwingStateClass("ReplayAimSwingState");
static const ComponentClass<ReplayBallFlightState> replayBallFlightStateClass("ReplayBallFlightState");
static const ComponentClass<ReplayPlaybackState> replayPlaybackStateClass("ReplayPlaybackState");
static const ComponentClass<ReplayCompleteState> replayCompleteStateClass("ReplayCompleteState");

void ReplayAimState::setTarget(const Vec3& ring, const Vec3& grip) {
    // The preview line is drawn anew only when the aim reports a change.
    if (aim.place(ring, grip)) renderShotPreviewLine();
}
void ReplayAimState::dragTo(const Vec2& finger, const Vec3& offset) {
    if (aim.follow(finger, offset)) renderShotPreviewLine();
}

// The cast gives null when the current sub-state is the swing, so callers have to test the result.
ReplayAimState* ReplayAimSwingState::aiming() const { return dynamic_cast<ReplayAimState*>(getCurrentSubState()); }

void ReplayAimSwingState::createGameStates(AimSwingSubStateLoadData& data) {
    aimState = createSubState<ReplayAimState>(data);
    swingState = createSubState<SwingState>(data);
}

// The ball flies with a copy of its set-up: the record stays as it is, for the next time.
void ReplayBallFlightState::launchBall() {
    eventBus().Publish(GolferTookShotEvent(golfer.get()));
    ball->launchFromReplayData(std::make_shared<ShotSetupDataModel>(*shot->shotSetupData), shot->shotReplayData);
}

void ReplayPlaybackState::onEnterState() {
    GolfGameState::onEnterState();
    // The callback is empty on purpose: the end of the camera sequence does not finish this state.
    startCamera(cameraMgr->CreateSequence<MatchResultsCameraSequence>("ReplayPlaybackCamera"), [] {});
}

void ReplayCompleteState::setData(std::string id, const RoundStatsUpdateEvent& figures) {
    userId = std::move(id);
    roundResultStatsUpdate = figures;
}
void ReplayCompleteState::onEnterState() {
    ReplayPlaybackState::onEnterState();
    const Promise<> isRead("the figures of a battle");
    // If the window cannot open, nobody could close it; resolving the promise here keeps the mode
    // from waiting forever.
    openScreen(loadWindow(battleVIPEventSpectatorResultsModal,
                          {.userId = userId, .roundResultStatsUpdate = roundResultStatsUpdate, .hidePromise = isRead}))
        .catchError(this, [isRead](const Failure&) { isRead.resolveIfPending(); });
    // The entry number is kept, so a window from an earlier entry that closes late cannot finish a
    // newer one.
    isRead.then(this, [this, number = entry()] {
        if (isCurrentEntry(number)) raiseDoneEvent();
    });
}

}
