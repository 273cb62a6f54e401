#include "core/time/TimeUtil.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/h2h/match/MatchStates.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PreAimState.h"
#include "play/states/PuttingState.h"
#include "play/ui/PlayerHudElementController.h"

// From one state of the match to the next. What a state does when it begins happens a frame after it was chosen.
namespace Game {

void H2HSimultaneousGameModeController::update() {
    if (!isLoaded || !facts.session) return;
    processModeState();
    using enum ModeState;
    if (currentModeState == NONE || currentModeState == LOAD_REGULATION_HOLE || currentModeState == ERROR) return;
    processGameUserMatchActionEvents();
    if (computer) computer->step(session());
    watchClock();
}

void H2HSimultaneousGameModeController::processModeState() {
    const Instant now = TimeUtil::now();
    const bool isEntry = currentModeState != lastModeState;
    if (isEntry)
        addDebugDumpItem(EventItem("ModeStateChange: " + std::string(enumText(lastModeState)) + " --> " +
                                   std::string(enumText(currentModeState))));
    lastModeState = currentModeState;
    if (isInDebugOpponentWatchMode) return;
    using enum ModeState;
    switch (lastModeState) {
        case NONE:
            if (const auto hole = session().lastHoleStartedEvent()) {
                enterHole(*hole);
                const auto* own = facts.stateOf(session().localUserId, *hole);
                facts.currentShotIndex = own && own->lastShotInfo ? own->lastShotInfo->shotIndex : 0;
                goTo(hole->holeIndex == 0 ? LOAD_REGULATION_HOLE : LOAD_TIEBREAKER_HOLE);
            } else if (isMatchComplete()) {
                goTo(MATCH_RESULTS);
            }
            break;
        case LOAD_REGULATION_HOLE:
        case LOAD_TIEBREAKER_HOLE: stepLoad(isEntry); break;
        case SKIP_TO_MATCH_RESULTS:
            if (preAimState->isComplete()) goTo(MATCH_RESULTS);
            break;
        case WAIT_FOR_INPUT_START: stepWaitForInput(isEntry); break;
        case WAIT_FOR_TIMER_START: stepWaitForTimer(now); break;
        case PREAIM_WAIT: stepPreAim(now); break;
        case PLAY_SHOT: stepPlayShot(now, isEntry); break;
        case TIMES_UP: stepTimesUp(isEntry); break;
        case END_OF_SHOT: stepEndOfShot(isEntry); break;
        case SHOW_TIE_RESULTS: stepTieResults(isEntry); break;
        case WAIT_FOR_END:
            if (!goOnToTieBreaker() && isMatchComplete()) goTo(MATCH_RESULTS);
            break;
        case WAIT_FOR_SHOT_CONFIRMATION:
            if (isEntry) gameStateMgr->setGameState(*waitForShotConfirmationState);
            if (isMatchComplete() || isAnotherHoleStarted() || facts.getShotInputCompleteEvent()) goTo(END_OF_SHOT);
            break;
        case WATCHING_OPPONENT: stepWatching(isEntry); break;
        case MATCH_RESULTS:
            if (isEntry) {
                closeChat();
                matchResultsState->matchSession = facts.session;
                matchResultsState->setGolfer(*golfer);
                gameStateMgr->setGameState(*matchResultsState);
            } else if (matchResultsState->isComplete()) {
                goTo(DONE);
                leaveResults();
            }
            break;
        case DONE: break;
        case ERROR: stepError(isEntry); break;
    }
    if (currentModeState == lastModeState) return;
    modeTimeline += std::string(enumText(currentModeState)) + ",";
    modeTimelineInt += std::to_string(int(currentModeState)) + ",";
}

// --- to a hole

void H2HSimultaneousGameModeController::enterHole(const HoleStartedEvent& event) {
    facts.currentHoleIndex = event.holeIndex;
    facts.currentShotIndex = 0;
    holeStartedEventTime = event.timestamp;
}

void H2HSimultaneousGameModeController::stepLoad(bool isEntry) {
    if (isEntry) {
        lastSelectedClub.reset();
        lastShotTaken.reset();
        if (loadedHoleIndex != facts.currentHoleIndex) {
            isHoleThere = false;
            if (computer) computer->holeGoes();
            chooseHole(facts.currentHoleIndex);
            gameStateMgr->setGameState(*loadTieBreakerHoleState);
            loadHole();
        }
    }
    const bool isCovered = gameStateMgr->getCurrentState() == loadTieBreakerHoleState.get();
    if (!isHoleThere || (isCovered && !loadTieBreakerHoleState->isComplete())) return;
    resetAfterHoleLoad();
    addDebugDumpItem(EventItem("Hole loaded: " + GolfGameSettings::getCurrentCourseHoleInfoString()));
    goTo(ModeState::WAIT_FOR_INPUT_START);
}

bool H2HSimultaneousGameModeController::goOnToTieBreaker() {
    if (!facts.isUndecided() || !isAnotherHoleStarted()) return false;
    enterHole(*session().lastHoleStartedEvent());
    goTo(ModeState::SHOW_TIE_RESULTS);
    return true;
}

void H2HSimultaneousGameModeController::stepTieResults(bool isEntry) {
    if (isEntry) {
        tellTie();
        closeChat();
        holeCompleteState->matchSession = facts.session;
        holeCompleteState->setGolfer(*golfer);
        gameStateMgr->setGameState(*holeCompleteState);
    } else if (isMatchComplete()) {
        goTo(ModeState::MATCH_RESULTS);
    } else if (holeCompleteState->isComplete()) {
        goTo(ModeState::LOAD_TIEBREAKER_HOLE);
    }
}

// --- to a shot

void H2HSimultaneousGameModeController::goToResultsBehindMessage() {
    preAimState->skipUI = true;
    gotoPreAimState();
    goTo(ModeState::SKIP_TO_MATCH_RESULTS);
}

void H2HSimultaneousGameModeController::stepWaitForInput(bool isEntry) {
    if (isEntry) golfer->ball->clearPreviousShot();
    if (goOnToTieBreaker()) return;
    if (isMatchComplete()) return goToResultsBehindMessage();
    facts.currentShotIndex = session().getPlayerEvents(session().localPlayerIndex).getShotIndex();
    if (!facts.getShotInputStartedEvent()) return;
    eventBus().Publish(ShotStartedEvent(session().localUserId, facts.currentShotIndex, 0, 0));
    const auto hole = facts.getHoleStartedEvent();
    if (!hole) return goTo(ModeState::ERROR);
    if (!facts.areBothUsersInHole(*hole) && !shouldBeInWatchMode(*hole) && !facts.getShotTimerStartedEvent()) {
        addDebugDumpItem(EventItem("SendShotReadyAction: LOCAL HoleIndex=" + std::to_string(facts.currentHoleIndex) +
                                   " ShotIndex=" + std::to_string(facts.currentShotIndex)));
        logFailure(h2hService->sendShotReadyAction(*golfer, facts.currentHoleIndex), "sendShotReadyAction");
    }
    goTo(ModeState::WAIT_FOR_TIMER_START);
}

void H2HSimultaneousGameModeController::stepWaitForTimer(Instant now) {
    if (goOnToTieBreaker()) return;
    if (isMatchComplete()) return goToResultsBehindMessage();
    const auto hole = facts.getHoleStartedEvent();
    if (!hole) return goTo(ModeState::ERROR);
    if (facts.areBothUsersInHole(*hole) || shouldBeInWatchMode(*hole)) {
        preAimState->skipUI = true;
        gotoPreAimState();
        return goTo(ModeState::PREAIM_WAIT);
    }
    const auto timer = facts.getShotTimerStartedEvent();
    if (!timer) return;
    if (facts.currentShotIndex == 0) tellStartOfHole();
    if (facts.wasLastLocalShotRejected() && !userDidNotTakeShot) {
        resetFromShotRejection();
        userElement->reset();
        userElement->setNumShots(strokesOf(Side::user));
    }
    showMessageBefore(*timer, now);
    gotoPreAimState();
    goTo(ModeState::PREAIM_WAIT);
}

void H2HSimultaneousGameModeController::stepPreAim(Instant now) {
    using enum ModeState;
    if (!preAimState->isComplete() || goOnToTieBreaker()) return;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    if (facts.wasCurrentLocalShotRejected()) return goTo(END_OF_SHOT);
    const auto hole = facts.getHoleStartedEvent();
    if (!hole) return goTo(ERROR);
    if (facts.areBothUsersInHole(*hole)) return goTo(END_OF_SHOT);
    if (shouldBeInWatchMode(*hole)) return goTo(WATCHING_OPPONENT);
    if (const auto timer = facts.getShotTimerStartedEvent(); timer && timer->inputStartTime < now) goTo(PLAY_SHOT);
}

// --- a shot

static int wholeSeconds(const ShotTimerStartedEvent& timer) {
    return int(toSeconds(timer.inputEndTime - timer.inputStartTime));
}

// A ball that was let go flies, however little time was left: the server judges when that was.
void H2HSimultaneousGameModeController::stepPlayShot(Instant now, bool isEntry) {
    using enum ModeState;
    const auto timer = facts.getShotTimerStartedEvent();
    if (isEntry) {
        gotoAimSwingOrPuttingState();
        if (timer) userElement->setTimer(timer->inputEndTime, wholeSeconds(*timer));
    }
    const bool isFlying = gameStateMgr->getCurrentState() == ballFlightState.get();
    if (isFlying && ballFlightState->isComplete())
        return goTo(facts.getShotInputCompleteEvent() ? END_OF_SHOT : WAIT_FOR_SHOT_CONFIRMATION);
    if (isFlying) return;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    if (isAnotherHoleStarted()) return goTo(END_OF_SHOT);
    if (followShot() || !timer || now < timer->inputEndTime) return;
    const bool isNextOpen = session().getPlayerEvents(session().localPlayerIndex).getShotIndex() != facts.currentShotIndex;
    if (!isNextOpen) return goTo(TIMES_UP);
    userElement->hideTimer();
    goTo(END_OF_SHOT);
}

bool H2HSimultaneousGameModeController::followShot() {
    GameState* state = gameStateMgr->getCurrentState();
    if (!state || !state->isComplete()) return false;
    if (state == aimSwingState.get() && aimSwingState->goBackToAimRequested) {
        preAimState->enableQuickTransition = preAimState->skipUI = true;
        goBackToAim();
    } else if (state == aimSwingState.get() || state == puttingState.get()) {
        gotoBallFlightState();
    } else if (dynamic_cast<PlaceGolferState*>(state)) {
        preAimState->enableQuickTransition = preAimState->skipUI = true;
        gotoPreAimState();
        goTo(ModeState::PREAIM_WAIT);
    } else if (state == preAimState.get()) {
        gotoAimSwingOrPuttingState();
    } else {
        return false;
    }
    return true;
}

void H2HSimultaneousGameModeController::stepTimesUp(bool isEntry) {
    if (isEntry) {
        userDidNotTakeShot = true;
        gameStateMgr->cancelCurrentGameState();
        timesUpState->setGolfer(*golfer);
        gameStateMgr->setGameState(*timesUpState);
        return;
    }
    if (isMatchComplete()) return goTo(ModeState::MATCH_RESULTS);
    const bool isSeen = timesUpState->isComplete();
    const bool isJudged = facts.wasCurrentLocalShotRejected() || (isSeen && facts.getShotInputCompleteEvent());
    if (!isJudged && !isAnotherHoleStarted()) return;
    userElement->hideTimer();
    preAimState->enableQuickTransition = true;
    goTo(ModeState::END_OF_SHOT);
}

void H2HSimultaneousGameModeController::stepEndOfShot(bool isEntry) {
    using enum ModeState;
    if (isEntry) {
        tellEndOfShot();
        eventBus().Publish(ShotCompleteEvent(session().localUserId, facts.currentShotIndex, 0, 0));
        wasShotRejected = facts.wasCurrentLocalShotRejected();
        ++facts.currentShotIndex;
    }
    if (goOnToTieBreaker()) return;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    const bool isHoled = golfer->ball->shotResultsData->isBallInCup && !wasShotRejected;
    if (isHoled || facts.currentHoleIndex > 0) return goTo(WATCHING_OPPONENT);
    if (!isLocalGolferOutOfShots()) return goTo(WAIT_FOR_INPUT_START);
    const auto hole = session().lastHoleStartedEvent();
    goTo(hole && shouldBeInWatchMode(*hole) ? WATCHING_OPPONENT : WAIT_FOR_END);
}

bool H2HSimultaneousGameModeController::isLocalGolferOutOfShots() const {
    return strokesOf(Side::user) >= session().matchInfo->maxAllowedShots;
}
bool H2HSimultaneousGameModeController::shouldBeInWatchMode(const HoleStartedEvent& event) const {
    return !facts.isInHole(session().opponentUserId, event) &&
           (facts.isInHole(session().localUserId, event) || isLocalGolferOutOfShots());
}

// --- the end

void H2HSimultaneousGameModeController::stepWatching(bool isEntry) {
    if (isEntry) return gotoWaitForGameCompleteState();
    if (!waitForGameCompleteState->isComplete() || goOnToTieBreaker()) return;
    if (isMatchComplete()) goTo(ModeState::WAIT_FOR_END);
}

}
