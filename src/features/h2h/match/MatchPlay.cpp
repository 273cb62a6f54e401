#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/match/BehindMatch.h"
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
#include "ui/views/UIManager.h"

// Leads from one state of the match to the next. What a state does when it begins happens a frame after it was chosen.
namespace Game {

static constexpr Duration longestFrame = 2s;    // a longer one means that the machine has slept
static constexpr Duration newsAfterSleep = 1s;  // the server's news may take so long then: it may have slept, too
static constexpr double longestWayToStart = 6;  // seconds from the server's word to the start of a clock

void H2HSimultaneousGameModeController::update() {
    if (!isLoaded) return;
    using enum ModeState;
    auto isOnHole = [this] {
        return currentModeState != NONE && currentModeState != LOAD_REGULATION_HOLE && currentModeState != ERROR;
    };
    if (isOnHole()) followOpponent();
    sides.hearMatch();  // has the last word on strokes and clocks
    processModeState();
    if (isOnHole()) watchClock();
}

void H2HSimultaneousGameModeController::processModeState() {
    const Instant now = TimeUtil::now();
    if (now - std::exchange(lastFrameAt, now) > longestFrame) wokenAt = now;
    const bool isEntry = currentModeState != lastModeState;
    if (isEntry)
        addDebugDumpItem(EventItem("ModeStateChange: " + std::string(enumText(lastModeState)) + " --> " +
                                   std::string(enumText(currentModeState))));
    lastModeState = currentModeState;
    if (isInDebugOpponentWatchMode) return;
    if (isHeldUpAfterQuitting())
        goTo(gameStateMgr->getCurrentState() == ballFlightState.get() ? ModeState::END_OF_SHOT
                                                                      : ModeState::MATCH_RESULTS);
    else if (const auto returned = takeReturnedBall(); returned && hasShot())
        playAgain(*returned);
    else
        stepModeState(isEntry, now);
    if (currentModeState != lastModeState) report.enter(enumText(currentModeState), int(currentModeState));
}

// Whoever has given up sees the results at once: neither a ball nor a message nor a further hole is worth waiting for.
bool H2HSimultaneousGameModeController::isHeldUpAfterQuitting() const {
    using enum ModeState;
    const bool isOnHole =
        (lastModeState >= LOAD_TIEBREAKER_HOLE && lastModeState <= PLAY_SHOT) || lastModeState == WATCHING_OPPONENT;
    return hasQuit && isOnHole && isMatchComplete();
}

void H2HSimultaneousGameModeController::stepModeState(bool isEntry, Instant now) {
    using enum ModeState;
    switch (lastModeState) {
        case NONE:
            if (const auto hole = match().log.lastHoleStartedEvent()) {
                enterHole(*hole);
                const auto* own = hole->playerStates.get(match().localUserId);
                currentShotIndex = own && own->lastShotInfo ? own->lastShotInfo->shotIndex : 0;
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
        case TIMES_UP: stepTimesUp(now, isEntry); break;
        case END_OF_SHOT: stepEndOfShot(isEntry); break;
        case SHOW_TIE_RESULTS: stepTieResults(isEntry); break;
        case WAIT_FOR_END:
            if (!goOnToTieBreaker() && isMatchComplete()) goTo(MATCH_RESULTS);
            break;
        case WAIT_FOR_SHOT_CONFIRMATION:
            if (isEntry) gameStateMgr->setGameState(*waitForShotConfirmationState);
            if (isMatchComplete() || isAnotherHoleStarted() || presentShot().shotInputCompleteEvent) goTo(END_OF_SHOT);
            break;
        case WATCHING_OPPONENT: stepWatching(isEntry); break;
        case MATCH_RESULTS: stepResults(isEntry); break;
        case DONE: break;
        case ERROR: stepError(isEntry); break;
    }
}

// --- to a hole

void H2HSimultaneousGameModeController::enterHole(const HoleStartedEvent& event) {
    currentHoleIndex = sides.user.holeIndex = event.holeIndex;
    if (!computer) sides.opponent.holeIndex = event.holeIndex;
    currentShotIndex = 0;
    holeStartedEventTime = event.timestamp;
}

void H2HSimultaneousGameModeController::stepLoad(bool isEntry) {
    if (isEntry) {
        lastSelectedClub.reset();
        lastShotTaken.reset();
        if (loadedHoleIndex != currentHoleIndex) {
            isHoleThere = false;
            if (computer) computer->holeGoes();
            chooseHole(currentHoleIndex);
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
    if (!session().didMatchEndInTie() || !isAnotherHoleStarted()) return false;
    enterHole(*match().log.lastHoleStartedEvent());
    goTo(ModeState::SHOW_TIE_RESULTS);
    return true;
}

void H2HSimultaneousGameModeController::stepTieResults(bool isEntry) {
    if (isEntry) {
        report.tie(sides, std::max(0, currentHoleIndex - 1));
        closeChat();
        holeCompleteState->matchSession = h2hSession;
        holeCompleteState->setGolfer(*golfer);
        gameStateMgr->setGameState(*holeCompleteState);
    } else if (isMatchComplete()) {
        goTo(ModeState::MATCH_RESULTS);
    } else if (holeCompleteState->isComplete()) {
        closeChat();  // the player may have opened it again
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
    currentShotIndex = match().ownEvents().getShotIndex();
    if (!presentShot().shotInputStartedEvent) return;
    getService<ReplayServiceApi>().startRecording(match().localUserId);
    record<ShotStartedEvent>(currentShotIndex);
    const auto hole = presentHole();
    if (!hole) return goTo(ModeState::ERROR);
    if (!areBothInHole(*hole) && !shouldBeInWatchMode(*hole) && !presentShot().shotTimerStartedEvent) sendReady();
    goTo(ModeState::WAIT_FOR_TIMER_START);
}

void H2HSimultaneousGameModeController::stepWaitForTimer(Instant now) {
    if (goOnToTieBreaker()) return;
    if (isMatchComplete()) return goToResultsBehindMessage();
    const auto hole = presentHole();
    if (!hole) return goTo(ModeState::ERROR);
    if (areBothInHole(*hole) || shouldBeInWatchMode(*hole)) {
        preAimState->skipUI = true;
        gotoPreAimState();
        return goTo(ModeState::PREAIM_WAIT);
    }
    const auto timer = presentShot().shotTimerStartedEvent;
    if (!timer) return;
    if (currentShotIndex == 0) report.startOfHole(currentHoleIndex, getWindForShot(), *golfer->ball, computer.get());
    if (shot(currentShotIndex - 1).wasRejected() && !userDidNotTakeShot) {
        resetFromShotRejection();
        userElement->reset();
        userElement->setNumShots(sides.user.getStrokes());
    }
    // The message fills the time until the shot may be played. A player who comes late sees none.
    preAimState->skipUI = now > timer->inputEndTime;
    const double toStart = std::clamp(toSeconds(timer->inputStartTime - now), 0.0, longestWayToStart);
    opensAt = world().time.real + toStart;
    secondsToStart = now <= timer->inputStartTime ? std::optional(float(toStart)) : std::nullopt;
    gotoPreAimState();
    goTo(ModeState::PREAIM_WAIT);
}

void H2HSimultaneousGameModeController::stepPreAim(Instant now) {
    using enum ModeState;
    if (!preAimState->isComplete() || goOnToTieBreaker()) return;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    if (presentShot().wasRejected()) return goTo(END_OF_SHOT);
    const auto hole = presentHole();
    if (!hole) return goTo(ERROR);
    if (areBothInHole(*hole)) return goTo(END_OF_SHOT);
    if (shouldBeInWatchMode(*hole)) return goTo(WATCHING_OPPONENT);
    const auto timer = presentShot().shotTimerStartedEvent;
    if (timer && (timer->inputStartTime < now || world().time.real > opensAt)) goTo(PLAY_SHOT);
}

// A tap ends the first message, and the player can aim at once. The opponent has a clock of their own, and loses
// nothing.
void H2HSimultaneousGameModeController::hurry() {
    if (currentModeState != ModeState::PREAIM_WAIT || currentHoleIndex > 0 || currentShotIndex > 0) return;
    opensAt = 0;
    preAimState->hurry();
}

// --- a shot

static int wholeSeconds(const ShotTimerStartedEvent& timer) {
    return int(toSeconds(timer.inputEndTime - timer.inputStartTime));
}

void H2HSimultaneousGameModeController::showClock(const ShotTimerStartedEvent* timer) {
    if (!timer || shownEnd == timer->inputEndTime) return;
    shownEnd = timer->inputEndTime;
    userElement->setTimer(timer->inputEndTime, wholeSeconds(*timer));
}

bool H2HSimultaneousGameModeController::isTimeOver(const ShotTimerStartedEvent& timer, Instant now) const {
    return now >= timer.inputEndTime && now >= wokenAt + newsAfterSleep;
}

// Once the player has let go, the ball flies, however little time was left: the server judges whether that was in time.
void H2HSimultaneousGameModeController::stepPlayShot(Instant now, bool isEntry) {
    using enum ModeState;
    const auto timer = presentShot().shotTimerStartedEvent;
    if (isEntry) {
        gotoAimSwingOrPuttingState();
        shownEnd.reset();
    }
    const bool isFlying = gameStateMgr->getCurrentState() == ballFlightState.get();
    if (isFlying && ballFlightState->isComplete())
        return goTo(presentShot().shotInputCompleteEvent ? END_OF_SHOT : WAIT_FOR_SHOT_CONFIRMATION);
    if (isFlying) return;
    showClock(timer.get());  // the server moves it on when nobody could play for a while
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    if (isAnotherHoleStarted()) return goTo(END_OF_SHOT);
    if (followShot() || !timer || !isTimeOver(*timer, now)) return;
    const bool isNextOpen = match().ownEvents().getShotIndex() != currentShotIndex;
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

bool H2HSimultaneousGameModeController::hasShot() const {
    return lastModeState == ModeState::WAIT_FOR_SHOT_CONFIRMATION ||
           (lastModeState == ModeState::PLAY_SHOT && gameStateMgr->getCurrentState() == ballFlightState.get());
}

// The player's time has gone on meanwhile.
void H2HSimultaneousGameModeController::playAgain(const BallReturnedEvent& returned) {
    gameStateMgr->cancelCurrentGameState();
    shotIsOver(currentShotIndex);
    lastShotTaken = returned.ballSetupData;
    resetFromShotRejection();
    isBallReturned = true;
    goTo(ModeState::WAIT_FOR_INPUT_START);
}

void H2HSimultaneousGameModeController::stepTimesUp(Instant now, bool isEntry) {
    if (isEntry) {
        userDidNotTakeShot = true;
        gameStateMgr->cancelCurrentGameState();
        timesUpState->setGolfer(*golfer);
        gameStateMgr->setGameState(*timesUpState);
        return;
    }
    if (isMatchComplete()) return goTo(ModeState::MATCH_RESULTS);
    const ShotEvents judged = presentShot();
    if (!judged.shotInputCompleteEvent && judged.shotTimerStartedEvent &&
        now < judged.shotTimerStartedEvent->inputEndTime) {
        userDidNotTakeShot = false;  // the clock was moved on: there is time left to play
        return goTo(ModeState::WAIT_FOR_TIMER_START);
    }
    const bool isSeen = timesUpState->isComplete();
    const bool isJudged = presentShot().wasRejected() || (isSeen && presentShot().shotInputCompleteEvent);
    if (!isJudged && !isAnotherHoleStarted()) return;
    userElement->hideTimer();
    preAimState->enableQuickTransition = true;
    goTo(ModeState::END_OF_SHOT);
}

void H2HSimultaneousGameModeController::stepEndOfShot(bool isEntry) {
    using enum ModeState;
    if (isEntry) {
        sendAnalyticsEndOfShotData(match().matchInfo->id,
                                   report.endOfShot(currentHoleIndex, *golfer->ball, sides.user.getStrokes()));
        shotIsOver(currentShotIndex);
        wasShotRejected = presentShot().wasRejected();
        ++currentShotIndex;
    }
    if (goOnToTieBreaker()) return;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    const bool isHoled = golfer->ball->shotResultsData->isBallInCup && !wasShotRejected;
    if (isHoled || currentHoleIndex > 0) return goTo(WATCHING_OPPONENT);
    if (!isLocalGolferOutOfShots()) return goTo(WAIT_FOR_INPUT_START);
    const auto hole = match().log.lastHoleStartedEvent();
    goTo(hole && shouldBeInWatchMode(*hole) ? WATCHING_OPPONENT : WAIT_FOR_END);
}

// --- as the server has told it

bool H2HSimultaneousGameModeController::isLocalGolferOutOfShots() const {
    return sides.user.getStrokes() >= match().matchInfo->maxAllowedShots;
}
static bool isInHole(const std::string& userId, const HoleStartedEvent& hole) {  // when the event was sent
    const auto* state = hole.playerStates.get(userId);
    return state && state->lastShotInfo && state->lastShotInfo->ballInHole;
}
bool H2HSimultaneousGameModeController::areBothInHole(const HoleStartedEvent& hole) const {
    return isInHole(sides.user.userId, hole) && isInHole(sides.opponent.userId, hole);
}
bool H2HSimultaneousGameModeController::shouldBeInWatchMode(const HoleStartedEvent& hole) const {
    return !isInHole(sides.opponent.userId, hole) && (isInHole(sides.user.userId, hole) || isLocalGolferOutOfShots());
}

// --- the end

void H2HSimultaneousGameModeController::stepWatching(bool isEntry) {
    if (isEntry) return watchOpponent();
    if (!waitForGameCompleteState->isComplete() || goOnToTieBreaker()) return;
    if (isMatchComplete()) goTo(ModeState::WAIT_FOR_END);
}

void H2HSimultaneousGameModeController::stepResults(bool isEntry) {
    if (isEntry) {
        closeChat();
        matchResultsState->matchSession = h2hSession;
        matchResultsState->setGolfer(*golfer);
        gameStateMgr->setGameState(*matchResultsState);
    } else if (matchResultsState->isComplete()) {
        goTo(ModeState::DONE);
        const auto& rematch = matchResultsState->rematchMatchId;
        rematch ? report.rematch() : report.leaving(sides.user.getStrokes());
        rematch ? goToRematch(session(), *rematch) : goToMenusBehind(session());
    }
}

void H2HSimultaneousGameModeController::stepError(bool isEntry) {
    if (!isEntry) return;
    report.diagnostics("Error State Transition", currentHoleIndex, currentShotIndex);
    tell(translate("game", "alert.match-broken")).then(this, [this] { exitMode(); });
}

}
