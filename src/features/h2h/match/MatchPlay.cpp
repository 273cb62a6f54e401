#include "features/h2h/match/MatchPlay.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/input/Input.h"
#include "features/h2h/match/MatchStates.h"
#include "features/h2h/match/WaysOutOfMatch.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/ui/GolfTextUtil.h"
#include "play/ui/PlayerHudElementController.h"
#include "ui/views/UIManager.h"

namespace Game {

static constexpr Duration longestFrame = 2s;    // a longer one means that the machine has slept
static constexpr Duration newsAfterSleep = 1s;  // the server's news may take so long then: it may have slept, too

static void closeWindows() { UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews(); }

void MatchPlay::enter(H2HMatchSessionPointer session) {
    MatchMode::enter(session);
    h2hSession = std::move(session);
    sides.begin(h2hSession);
    report = MatchReport(h2hSession, getFriendlyName());
    const auto& begun = match().log.lastHoleStartedEvent();  // a match that goes on may be at a tie-breaker
    chooseHole(begun ? begun->holeIndex : 0);
    UserInfoManager::instance()
        ->getSocialUserInfoData(sides.opponent.userId)
        .then(this, [this](const SocialUserInfo& info) { opponentName = info.name; })
        .ifPossible();  // then nothing is told of how the opponent has won
    world().part<Input>().happened.subscribe(this, [this](const InputEvent& event) {
        if (event.kind == InputKind::PointerDown) hurry();
    });
}

void MatchPlay::createGameStates() {
    MatchMode::createGameStates();
    holeCompleteState = gameStateMgr->createGameState<HoleCompleteState>(this);
    matchResultsState = gameStateMgr->createGameState<MatchResultsState>(this);
    waitForGameCompleteState = gameStateMgr->createGameState<H2HWaitForGameCompleteState>(this);
    loadTieBreakerHoleState = gameStateMgr->createGameState<H2HLoadTieBreakerHoleState>(this);
    timesUpState = gameStateMgr->createGameState<TimesUpState>(this);
}

// --- from state to state

void MatchPlay::update() {
    sides.hearMatch();  // has the last word on strokes and clocks
    const Instant now = TimeUtil::now();
    if (now - std::exchange(lastFrameAt, now) > longestFrame) wokenAt = now;
    if (!isInDebugOpponentWatchMode) step(now);
}

void MatchPlay::step(Instant now) {
    using enum ModeState;
    switch (state) {
        case NONE:
            if (const auto& hole = match().log.lastHoleStartedEvent()) {
                enterHole(*hole);
                goTo(hole->holeIndex == 0 ? LOAD_REGULATION_HOLE : LOAD_TIEBREAKER_HOLE);
            } else if (isMatchComplete()) {
                goTo(MATCH_RESULTS);
            }
            break;
        case LOAD_REGULATION_HOLE:
        case LOAD_TIEBREAKER_HOLE: bringHole(); break;
        case WAIT_FOR_INPUT_START:
            if (!leaveHole(SKIP_TO_MATCH_RESULTS)) awaitShot();
            break;
        case WAIT_FOR_TIMER_START:
            if (!leaveHole(SKIP_TO_MATCH_RESULTS)) awaitClock(now);
            break;
        case PREAIM_WAIT:
            if (hasSeen(*preAimState) && !leaveHole()) takeTurn(now);
            break;
        case PLAY_SHOT: stepShot(now); break;
        case WAIT_FOR_SHOT_CONFIRMATION:
            if (isMatchComplete() || isAnotherHoleStarted() || presentShot().shotInputCompleteEvent) goTo(END_OF_SHOT);
            break;
        case TIMES_UP: stepTimesUp(now); break;
        case END_OF_SHOT:
            if (!leaveHole()) goOnAfterShot();
            break;
        case WATCHING_OPPONENT:
            if (hasSeen(*waitForGameCompleteState)) leaveHole(WAIT_FOR_END);
            break;
        case WAIT_FOR_END: leaveHole(); break;
        case SHOW_TIE_RESULTS:
            if (isMatchComplete()) {
                goTo(MATCH_RESULTS);
            } else if (holeCompleteState->isComplete()) {
                closeWindows();
                goTo(LOAD_TIEBREAKER_HOLE);
            }
            break;
        case SKIP_TO_MATCH_RESULTS:
            if (hasSeen(*preAimState)) goTo(MATCH_RESULTS);
            break;
        case MATCH_RESULTS:
            if (matchResultsState->isComplete()) goTo(DONE);
            break;
        case DONE:
        case ERROR: break;
    }
}

// What a state begins with.
void MatchPlay::goTo(ModeState next) {
    using enum ModeState;
    addDebugDumpItem(
        EventItem("ModeStateChange: " + std::string(enumText(state)) + " --> " + std::string(enumText(next))));
    report.enter(enumText(next), int(next));
    switch (state = next) {
        case LOAD_REGULATION_HOLE:
        case LOAD_TIEBREAKER_HOLE:
            if (loadedHoleIndex == currentHoleIndex) break;
            chooseHole(currentHoleIndex);
            gameStateMgr->setGameState(*loadTieBreakerHoleState);
            loadHole();
            break;
        case SKIP_TO_MATCH_RESULTS:
            preAimState->skipUI = true;
            gotoPreAimState();
            break;
        case WAIT_FOR_INPUT_START: golfer->ball->clearPreviousShot(); break;
        case PREAIM_WAIT: gotoPreAimState(); break;
        case PLAY_SHOT: gotoAimSwingOrPuttingState(); break;
        case WAIT_FOR_SHOT_CONFIRMATION: gameStateMgr->setGameState(*waitForShotConfirmationState); break;
        case TIMES_UP:
            gameStateMgr->cancelCurrentGameState();
            timesUpState->setGolfer(*golfer);
            timesUpState->isLastShot = isLastChance();
            gameStateMgr->setGameState(*timesUpState);
            break;
        case END_OF_SHOT: endShot(); break;
        case WATCHING_OPPONENT: watchOpponent(); break;
        case SHOW_TIE_RESULTS:
            report.tie(sides, currentHoleIndex - 1);
            showResults(*holeCompleteState);
            break;
        case MATCH_RESULTS:
            matchResultsState->lastWord = howOpponentHasWon();
            showResults(*matchResultsState);
            break;
        case DONE: leaveResults(); break;
        case ERROR:
            report.diagnostics("Error State Transition", currentHoleIndex, currentShotIndex);
            tell(translate("game", "alert.match-broken")).then(this, [this] { exitMode(); });
            break;
        case NONE:
        case WAIT_FOR_TIMER_START:
        case WAIT_FOR_END: break;
    }
}

bool MatchPlay::leaveHole(ModeState whenMatchIsOver) {
    if (session().didMatchEndInTie() && isAnotherHoleStarted()) {
        enterHole(*match().log.lastHoleStartedEvent());
        goTo(ModeState::SHOW_TIE_RESULTS);
    } else if (isMatchComplete()) {
        goTo(whenMatchIsOver);
    } else {
        return false;
    }
    return true;
}

// Whoever has given up sees the results at once: neither a ball nor a message nor a further hole is worth waiting for.
bool MatchPlay::isGivenUp() const { return session().hasLocalUserLeft && isMatchComplete(); }
bool MatchPlay::hasSeen(const GameState& shown) const { return shown.isComplete() || isGivenUp(); }

// Where the time is up, the server waits for a late shot; where the match is decided, until the last ball lies still.
// Whoever watches hears of each step of the other player, who may have to be worked out, or may stay away for a minute;
// unless the server itself awaits a shot, or has ended the hole.
std::optional<MatchMode::Wait> MatchPlay::waitsFor() const {
    using enum ModeState;
    constexpr float lastBallTakes = 5, residentTakes = 60, personTakes = 95;
    const auto wait = [this](float atMost, std::size_t news = 0) {
        return Wait{{int(state), currentShotIndex, int(news)}, atMost};
    };
    if (!isLoaded || state == MATCH_RESULTS || state == DONE) return std::nullopt;
    if (session().hasLocalUserLeft && !isMatchComplete()) return Wait{{int(MATCH_RESULTS)}, answerTakes};
    switch (state) {
        case NONE:
        case WAIT_FOR_TIMER_START:
        case WAIT_FOR_SHOT_CONFIRMATION: return wait(answerTakes);
        case TIMES_UP:
        case WAIT_FOR_INPUT_START:
        case WAIT_FOR_END: return wait(lastBallTakes + answerTakes);
        case WATCHING_OPPONENT: {
            const bool isAwaited = presentShot().shotInputStartedEvent && !presentShot().shotInputCompleteEvent;
            const auto& over = match().log.lastHoleCompleteEvent();
            const bool isCutShort = over && over->holeIndex == currentHoleIndex && !isMatchComplete();
            if (isAwaited || (isCutShort && !isAnotherHoleStarted())) return wait(answerTakes);
            return wait((session().isOpponentABot ? residentTakes : personTakes) + answerTakes, match().log.heard());
        }
        default: return std::nullopt;
    }
}

// The results would open over what comes next.
void MatchPlay::exitMode() {
    state = ModeState::DONE;
    MatchMode::exitMode();
}

// --- to a hole

void MatchPlay::enterHole(const HoleStartedEvent& hole) {
    currentHoleIndex = sides.user.holeIndex = hole.holeIndex;
    if (!session().isOpponentABot) sides.opponent.holeIndex = hole.holeIndex;
    currentShotIndex = 0;
    lastPlayed = {};
    firstIndex.reset();
}

void MatchPlay::bringHole() {
    const bool isCovered = gameStateMgr->getCurrentState() == loadTieBreakerHoleState.get();
    if (isHoleThere && (!isCovered || loadTieBreakerHoleState->isComplete())) {
        placeFlag();
        placePlayers(*presentHole());
        addDebugDumpItem(EventItem("Hole loaded: " + GolfGameSettings::getCurrentCourseHoleInfoString()));
        goTo(ModeState::WAIT_FOR_INPUT_START);
    } else if (isGivenUp()) {
        goTo(ModeState::MATCH_RESULTS);
    }
}

// A player who has given up meanwhile sees the hole behind the results only.
void MatchPlay::reset() {
    if (state != ModeState::MATCH_RESULTS) return;
    placeFlag();
    matchResultsState->circleHole();
}

std::shared_ptr<const HoleStartedEvent> MatchPlay::presentHole() const {
    return match().log.last<HoleStartedEvent>(currentHoleIndex);
}

bool MatchPlay::isOnHole() const {
    using enum ModeState;
    return state != NONE && state != LOAD_REGULATION_HOLE && state != ERROR;
}

bool MatchPlay::hasHoledOut(const MatchSides::Side& side) const {
    const auto& card = match().log.scorecard;
    return card && card->isPlayComplete(side.userId, currentHoleIndex);
}
bool MatchPlay::isOutOfShots() const { return sides.user.getStrokes() >= match().matchInfo->maxAllowedShots; }

// --- to a shot

void MatchPlay::awaitShot() {
    const int open = match().ownEvents().getShotIndex();
    if (open < currentShotIndex) return;  // that one was played
    currentShotIndex = open;
    const ShotEvents next = presentShot();
    if (!next.shotInputStartedEvent) return;
    if (!presentHole()) return goTo(ModeState::ERROR);
    if (!firstIndex) firstIndex = currentShotIndex;
    getService<ReplayServiceApi>().startRecording(match().localUserId);
    record<ShotStartedEvent>(currentShotIndex);
    if (!hasFinishedHole() && !next.shotTimerStartedEvent) sendReady();
    goTo(ModeState::WAIT_FOR_TIMER_START);
}

// A message fills the time until the shot may be played. A player who comes late sees none.
void MatchPlay::awaitClock(Instant now) {
    const auto timer = presentShot().shotTimerStartedEvent;
    const bool isToPlay = !hasFinishedHole();
    if (isToPlay && !timer) return;
    if (isToPlay && currentShotIndex == 0) report.startOfHole(currentHoleIndex, getWindForShot(), *golfer->ball);
    if (isToPlay && wasTooLate()) {
        golfer->ball->reset();
        place(*golfer, &lastPlayed.from);
        beginPanelAnew();
    }
    opensAt = world().time.real + secondsToStart();
    preAimState->skipUI = !isToPlay || now > timer->inputEndTime;
    goTo(ModeState::PREAIM_WAIT);
}

double MatchPlay::secondsToStart() const {
    constexpr double longestWay = 6;  // from the server's word to the start of a clock
    const auto timer = presentShot().shotTimerStartedEvent;
    return timer ? std::clamp(toSeconds(timer->inputStartTime - TimeUtil::now()), 0.0, longestWay) : 0;
}

// A tap ends the first message, and the player can aim at once. The opponent has a clock of their own, and loses
// nothing.
void MatchPlay::hurry() {
    if (state != ModeState::PREAIM_WAIT || currentHoleIndex > 0 || currentShotIndex > 0) return;
    opensAt = 0;
    preAimState->hurry();
}

void MatchPlay::takeTurn(Instant now) {
    using enum ModeState;
    const ShotEvents shot = presentShot();
    if (shot.wasRejected()) return goTo(END_OF_SHOT);
    if (hasFinishedHole()) return goTo(hasHoledOut(sides.opponent) ? WAIT_FOR_END : WATCHING_OPPONENT);
    if (wasMissedAway() && !hasSeen(*preAimState)) return;  // they read first what has happened
    const auto& timer = shot.shotTimerStartedEvent;
    if (timer && (timer->inputStartTime < now || world().time.real > opensAt)) goTo(PLAY_SHOT);
}

// --- a shot

void MatchPlay::handleGameStateDone(GameState& done) {
    addDebugDumpItem(EventItem("GameStateDone: " + done.text()));
    if (state != ModeState::PLAY_SHOT) return;
    if (&done == aimSwingState.get() && aimSwingState->goBackToAimRequested)
        preAimState->enableQuickTransition = preAimState->skipUI = true;
    MatchMode::handleGameStateDone(done);
}

// Once the player has let go, the ball flies, however little time was left: the server judges whether that was in time.
void MatchPlay::stepShot(Instant now) {
    using enum ModeState;
    const ShotEvents shot = presentShot();
    if (gameStateMgr->getCurrentState() == ballFlightState.get()) {
        if (hasSeen(*ballFlightState)) goTo(shot.shotInputCompleteEvent ? END_OF_SHOT : WAIT_FOR_SHOT_CONFIRMATION);
        return;
    }
    const auto& timer = shot.shotTimerStartedEvent;
    if (timer) sides.user.showClock(*timer);  // the server moves it on when nobody could play for a while
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    if (isAnotherHoleStarted()) return goTo(END_OF_SHOT);
    if (!timer || now < timer->inputEndTime || now < wokenAt + newsAfterSleep) return;
    if (match().ownEvents().getShotIndex() == currentShotIndex) return goTo(TIMES_UP);
    sides.user.panel->hideTimer();  // the next one is open already
    goTo(END_OF_SHOT);
}

void MatchPlay::handleShotComputed() {
    const Ball& ball = *golfer->ball;
    lastPlayed.index = currentShotIndex;
    lastPlayed.from = {.pos = ball.shotResultsData->startPosition, .teeShot = ball.shotSetupData->IsTeeShot};
    GIRData result;
    const bool isInTime = sides.user.getStrokes() <= GolfGameSettings::instance()->currentHolePar - 2;
    if (reachesGreen()) result.gir = isInTime ? GreenInRegulationType::SUCCEEDED : GreenInRegulationType::FAILED;
    sendShot(currentShotIndex, result);
}

bool MatchPlay::wasTooLate() const {
    return lastPlayed.index == currentShotIndex - 1 && shot(lastPlayed.index).wasRejected();
}

bool MatchPlay::wasTimeUp() const {
    return currentShotIndex > 0 && shot(currentShotIndex - 1).wasRejected() && !wasTooLate();
}

bool MatchPlay::wasMissedAway() const { return wasTimeUp() && firstIndex == currentShotIndex; }

// Whether the player has no further shot on this hole if the present one is missed: by what the opponent has, by the
// limit of strokes, or as the second one in a row.
bool MatchPlay::isLastChance() const {
    const int strokes = currentShotIndex + 1;
    const bool isBeaten = hasHoledOut(sides.opponent) && strokes >= sides.opponent.getStrokes();
    const bool isSecond = currentShotIndex > 0 && shot(currentShotIndex - 1).wasRejected();
    return currentHoleIndex > 0 || strokes >= match().matchInfo->maxAllowedShots || isBeaten || isSecond;
}

// The player's time has gone on meanwhile.
void MatchPlay::playAgain(int) {
    beginPanelAnew();
    goTo(ModeState::WAIT_FOR_INPUT_START);
}

// The ball may have dropped, and doesn't lie there any more.
void MatchPlay::beginPanelAnew() {
    sides.user.panel->reset();
    sides.user.panel->setNumShots(sides.user.getStrokes());
}

void MatchPlay::stepTimesUp(Instant now) {
    using enum ModeState;
    if (isMatchComplete()) return goTo(MATCH_RESULTS);
    const ShotEvents shot = presentShot();
    const auto& timer = shot.shotTimerStartedEvent;
    const bool isJudged = shot.shotInputCompleteEvent != nullptr;
    if (!isJudged && timer && now < timer->inputEndTime) return goTo(WAIT_FOR_TIMER_START);  // it was moved on
    const bool isSeen = timesUpState->isComplete() || shot.wasRejected();
    if (!(isJudged && isSeen) && !isAnotherHoleStarted()) return;
    sides.user.panel->hideTimer();
    preAimState->enableQuickTransition = true;
    goTo(END_OF_SHOT);
}

void MatchPlay::endShot() {
    sendAnalyticsEndOfShotData(match().matchInfo->id,
                               report.endOfShot(currentHoleIndex, *golfer->ball, sides.user.getStrokes()));
    shotIsOver(currentShotIndex);
    ++currentShotIndex;
}

void MatchPlay::goOnAfterShot() {
    using enum ModeState;
    const bool isHoled = golfer->ball->shotResultsData->isBallInCup && !shot(currentShotIndex - 1).wasRejected();
    if (isHoled || currentHoleIndex > 0) return goTo(WATCHING_OPPONENT);
    if (!isOutOfShots()) return goTo(WAIT_FOR_INPUT_START);
    goTo(hasHoledOut(sides.opponent) ? WAIT_FOR_END : WATCHING_OPPONENT);
}

// --- after the last one

void MatchPlay::watchOpponent() {
    waitForGameCompleteState->setGolfer(*golfer);
    waitForGameCompleteState->setWatchData(currentHoleIndex, sides.opponent.userId, sides.opponent.golfer.get(),
                                           sides.opponent.getStrokes(), sides.user.getStrokes());
    gameStateMgr->setGameState(*waitForGameCompleteState);
}

// Whoever has watched the opponent has seen the last ball drop, and on a tie-breaker the nearer ball wins. All others
// would lose without a word.
std::string MatchPlay::howOpponentHasWon() const {
    const bool hasWatched = gameStateMgr->getCurrentState() == waitForGameCompleteState.get();
    const bool hasLost = session().winningUserId() == sides.opponent.userId && session().forfeitUserId().empty();
    const auto& hole = match().log.lastHoleCompleteEvent();
    const auto* card = hole ? hole->scores.get(sides.opponent.userId) : nullptr;
    if (!hasLost || hasWatched || currentHoleIndex > 0 || !card || opponentName.empty()) return {};
    const int par = GolfGameSettings::instance()->currentHolePar;
    return translate("game", "message.opponent-in",
                     {{"name", opponentName}, {"result", GolfTextUtil::getScoreText(card->strokes, par)}});
}

void MatchPlay::showResults(MatchScreenState& results) {
    closeWindows();
    results.matchSession = h2hSession;
    results.setGolfer(*golfer);
    gameStateMgr->setGameState(results);
}

void MatchPlay::leaveResults() {
    if (const auto& rematch = matchResultsState->rematchMatchId) {
        report.rematch();
        goToRematch(session(), *rematch);
    } else {
        report.leaving(sides.user.getStrokes());
        goToMenusBehind(session());
    }
}

}
