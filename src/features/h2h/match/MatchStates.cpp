/*
 * Holds the match's states for waiting and for showing results, each registered by name as a
 * component. The timed ones keep their pending call in a member and kill it in shutDown. The
 * result states share one path: entering starts a fade, its end calls show, and show starts the
 * circling camera, opens the screen and calls screenShown, where each result state adds its own
 * step.
 */
#include "features/h2h/match/MatchStates.h"

#include "camera/sequences/ClosingCameraSequences.h"
#include "core/Failures.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/PreAimStateUI.h"

namespace Game {

static const ComponentClass<H2HLoadTieBreakerHoleState> loadTieBreakerStateClass("H2HLoadTieBreakerHoleState");
static const ComponentClass<H2HWaitForGameCompleteState> h2hWaitStateClass("H2HWaitForGameCompleteState");
static const ComponentClass<HoleCompleteState> holeCompleteStateClass("HoleCompleteState");
static const ComponentClass<MatchResultsState> matchResultsStateClass("MatchResultsState");

// --- to a tie-breaker

// The cameras leave the old hole as soon as the screen covers it.
void H2HLoadTieBreakerHoleState::onEnterState() {
    static constexpr Seconds covers{1}, rest{1};
    GameModeLoadingState::onEnterState();
    // The second wait takes over the same member, so one kill stops whichever is pending. The done
    // event comes about two seconds after entry, one for each wait.
    pause = callLater(this, covers, [this] {
        cameraMgr->reset();
        pause = callLater(this, rest, [this] { raiseDoneEvent(); });
        pause.onRealTime();
    });
    pause.onRealTime();
}
void H2HLoadTieBreakerHoleState::shutDown(Leaving how) {
    // Without this, a state left early could still raise its done event later.
    pause.kill();
    GameModeLoadingState::shutDown(how);
}

// --- watching

void H2HWaitForGameCompleteState::load() {
    mode = dynamic_cast<H2HSimultaneousGameModeController*>(objectData.get());
    WaitForGameCompleteState::load();
}
bool H2HWaitForGameCompleteState::isWaitComplete() const {
    // Under another kind of controller the cast in load gives none, and the base rule alone
    // decides.
    if (!mode) return WaitForGameCompleteState::isWaitComplete();
    // A finished base wait is not enough while the match still runs, but another hole ends the
    // wait even if the base one has not finished.
    return (WaitForGameCompleteState::isWaitComplete() && mode->isMatchComplete()) || mode->isAnotherHoleStarted();
}

// --- results

void MatchScreenState::onEnterState() {
    GolfGameState::onEnterState();
    if (matchSession->forfeitUserId() == matchSession->localUserId) return show();
    // The fade can outlast this entry. The captured number lets its end show the screen only if
    // the same entry is still current, not after leaving or entering again.
    startCamera(cameraMgr->CreateSequence<FadeOutCameraSequence>(std::string(sequenceName()) + "-FadeOutCamera"),
                [this, number = entry()] {
                    if (isCurrentEntry(number)) show();
                });
}

void MatchScreenState::circleHole() {
    if (auto* mode = dynamic_cast<GolfGameModeBaseDriver*>(objectData.get())) mode->setFlagVisibility(nullptr);
    startCamera(
        cameraMgr->CreateSequence<MatchResultsCameraSequence>(std::string(sequenceName()) + "-MatchResultsCamera"),
        [] {});
}

void MatchScreenState::show() {
    circleHole();
    // The screen loads on its own time, and screenShown does not wait for it. If loading fails,
    // the failure is reported and the hole's reading time still runs out, so the match moves on.
    openScreen(loadScreen()).catchError(reportFailure);
    screenShown();
}

void HoleCompleteState::screenShown() {
    constexpr Seconds readingTime{8};
    reading = callLater(this, readingTime, [this] { raiseDoneEvent(); });
}
void HoleCompleteState::shutDown(Leaving how) {
    reading.kill();
    MatchScreenState::shutDown(how);
}

void MatchResultsState::load() { message = makeUI<PreAimStateUI>("PreAimStateUI"); }

void MatchResultsState::onEnterState() {
    MatchScreenState::onEnterState();
    if (lastWord.empty() || !message) return;
    PreShotMessage& said = message->preShotMessage;
    said.messageType = PreShotMessage::MessageType::preDetermined;
    said.message = lastWord;
    said.holdTime = 0;  // until the screen comes
    message->enterState(*this);
}
void MatchResultsState::screenShown() {
    if (lastWord.empty() || !message) return;
    message->exitState();
    GameplayLayer::setVisible(false);
}

void MatchResultsState::exit() {
    // Clears an id left by an earlier rematch, since none is how the event's handler knows that
    // the player has left.
    rematchMatchId.reset();
    raiseDoneEvent();
}
void MatchResultsState::rematch(const std::string& matchId) {
    // Has to be set before the event, whose handler may read it at once.
    rematchMatchId = matchId;
    raiseDoneEvent();
}

}
