/*
 * Runs two linked state machines from update(): the mode state decides which game state is on and
 * when to move on, and the shot timer mode decides what the battle timer shows. A moved clock is
 * taken over first, then the mode takes a step, then the timer, so the timer follows a change of
 * mode in the same pass. Both compare their present value with the last one to do entry work once.
 * A stage goes through loading, intro, countdown, shots, time up and results, then back to loading
 * when a later one starts. Several tests compare ModeState values by order, so the order of that
 * enum matters.
 */
#include <numeric>

#include "core/time/TimeUtil.h"
#include "engine/interface/Group.h"
#include "features/battles/BattleHud.h"
#include "features/battles/play/BattleGameModeController.h"
#include "features/battles/play/BattleStageResultsState.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/matches/GhostBalls.h"
#include "features/replay/GameModeEvents.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/BaseGameStateUI.h"

// How a battle goes from one state to the next. The server never waits: the results of a stage and the start of the
// next one come whatever the player does.
namespace Game {

static constexpr Duration wordBeforeWindow = 2s;  // any shorter, and nobody could read it

// Hides the clock, the points, the meter and whose ball lies where: they would stand in front of the table.
static void showAroundTheHole(Node& mode, bool isWanted) {
    // The group is made transparent and deaf to touches rather than switched off. stepLoadStage()
    // brings it back before the next intro.
    auto& all = mode.getOrAdd<CanvasGroup>();
    all.setAlpha(isWanted ? 1 : 0);
    all.interactable = all.blocksRaycasts = isWanted;
}

void BattleGameModeController::update() {
    if (!battle || !golfer || !isLoaded || hasEnded) return;
    followClock();
    processModeState();
    // Asked again, because the step just taken may have ended the mode.
    if (hasEnded) return;
    processShotTimer();
    if (currentModeState > ModeState::LOAD_STAGE && place.update(isBallFlying())) writeShots();
}

// The server moves the stage's clock on when it was away itself. Whoever has seen the time run out plays on.
void BattleGameModeController::followClock() {
    using enum ModeState;
    // Stands for the states between the intro and the results, by their order in the enum. The
    // intro reads the times itself.
    const bool isInStage = currentModeState > STAGE_INTRO && currentModeState < STAGE_RESULTS;
    const auto input = isInStage ? told<BattleStageInputStartedEvent>() : nullptr;
    // The end time alone tells whether the clock was moved, so the same event read again in each
    // pass changes nothing.
    if (!input || input->inputEndTime == stageEndTime) return;
    stageInputStartTime = input->inputStartTime, stageEndTime = input->inputEndTime;
    // Forgetting the last mode makes processShotTimer() treat the present one as new, so the
    // battle timer is given the new times.
    lastShotTimerMode = ShotTimerMode::NONE;
    // With the results already told, a later end time gives nobody more shots.
    if (told<BattleStageResultsEvent>()) return;
    if (shotTimerMode == ShotTimerMode::TIMES_UP) shotTimerMode = ShotTimerMode::SHOW_TIMER;  // also over a flying ball
    // If the end moves from 60 to 75 seconds while this player is in TIMES_UP, the player gets a
    // new ball and plays on. In other states the shot in progress simply has more time.
    if (currentModeState != TIMES_UP) return;
    takeNextBall();
    goTo(PREAIM_WAIT);
}

void BattleGameModeController::processModeState() {
    const Instant now = TimeUtil::now();
    // True for one pass after a change. A goTo() within a step is therefore handled in the next
    // update, since the switch below works on the state noted at the start.
    const bool isEntry = currentModeState != lastModeState;
    if (isEntry)
        addDebugDumpItem(EventItem("ModeStateChange: " + std::string(enumText(lastModeState)) + " --> " +
                                   std::string(enumText(currentModeState))));
    lastModeState = currentModeState;
    using enum ModeState;
    // Stands before the switch, so a cancelled match ends from whatever state it is in. DONE is
    // set at once, which keeps the next pass from opening a second notice.
    if (const auto end = battle->getBattleMatchCompletedEvent(); end && end->cancelled && lastModeState != DONE) {
        goTo(DONE);
        raiseReadyToShow();
        return showEventCancelled([self = Ref<BattleGameModeController>(this)] {
            if (self) self->exitMode();
        });
    }
    switch (lastModeState) {
        case NONE:
            if (battle->getBattleMatchStartedEvent()) goTo(MATCH_STARTED);
            break;
        case MATCH_STARTED:
            // A started stage comes first. A player who comes back after being eliminated, or to a
            // finished match, has no stage to load and goes straight to the end pages.
            if (battle->getLastBattleStageEvent<BattleStageStartedEvent>())
                goTo(LOAD_STAGE);
            else if (isMatchComplete() || battle->isEliminated)
                goTo(ELIMINATED);
            break;
        case LOAD_STAGE: stepLoadStage(isEntry); break;
        case STAGE_INTRO: stepIntro(isEntry, now); break;
        case READY_GO: stepReadyGo(isEntry, now); break;
        case WAIT_FOR_INPUTTIME:
            // The time counts from here on, not from when the player is ready. Somebody who was
            // ready early is held until the input starts.
            if (now < stageInputStartTime) break;
            shotTimerMode = ShotTimerMode::SHOW_TIMER;
            goTo(STAGE_ACTIVE);
            break;
        case PREAIM_WAIT:
            // Reached when the input had already started, so the timer is left to stepActive().
            if (preAimState->isComplete()) goTo(STAGE_ACTIVE);
            break;
        case STAGE_ACTIVE: stepActive(isEntry, now); break;
        case TIMES_UP: stepTimesUp(isEntry); break;
        case STAGE_RESULTS: stepResults(); break;
        case ELIMINATED:
            if (isEntry) openEndFlow();
            break;
        case DONE: break;
    }
}

// True only for a later stage than the one at hand: at index 1, the start of stage 1 gives false
// and that of stage 2 gives true.
bool BattleGameModeController::isAnotherStageStarted() const {
    const auto stage = battle->getLastBattleStageEvent<BattleStageStartedEvent>();
    return stage && stage->stageIndex > currentHoleIndex;
}

// The server goes on after 12 seconds at most. When it was away itself, it gives the players 15 more to come back. Behind
// a stage, its results may have to wait on a slow line until all shots of the others are told.
std::optional<MatchMode::Wait> BattleGameModeController::waitsFor() const {
    using enum ModeState;
    // A step may take 12 + 15 = 27 seconds by the figures above, which 30 just covers.
    constexpr float stepTakes = 30, resultsTake = 45;  // seconds
    if (!isLoaded || hasEnded) return std::nullopt;
    const auto wait = [this](float atMost, std::size_t news = 0) {
        // The first part identifies what is waited for. In TIMES_UP it includes how much the log
        // has heard, so it changes while shots of the others still come in.
        return Wait{{int(currentModeState), currentHoleIndex, int(news)}, atMost};
    };
    switch (currentModeState) {
        case NONE:
        case MATCH_STARTED:
        case STAGE_INTRO: return wait(stepTakes);
        case TIMES_UP: return wait(resultsTake, match().log.heard());
        case STAGE_RESULTS: {  // whoever is out, or has come to the end, reads on
            const bool isClosed = told<BattleStageCompleteEvent>() || isMatchComplete();
            if (isClosed && (battle->isEliminated || isLastBattleStage())) return std::nullopt;
            return wait(resultsTake);
        }
        // The other states move on by the player's or the clock's doing, so no limit is set for
        // them.
        default: return std::nullopt;
    }
}

// --- before a stage

void BattleGameModeController::stepLoadStage(bool isEntry) {
    using enum ModeState;
    if (isEntry) {
        // The paths into LOAD_STAGE in this code have seen a started stage, so the event is there.
        // It is the last one, so a player who was away skips the stages in between.
        currentHoleIndex = battle->getLastBattleStageEvent<BattleStageStartedEvent>()->stageIndex;
        // A hole that is already loaded needs no loading screen, and the stage begins in this same
        // pass.
        if (loadedHoleIndex != currentHoleIndex) {
            GhostBalls::holeGoes();
            stageLoadingState->setGolfer(*golfer);
            gameStateMgr->setGameState(*stageLoadingState);
        }
        shotTimerMode = ShotTimerMode::NONE;
    }
    if (loadedHoleIndex != currentHoleIndex) {
        if (!stageLoadingState->isComplete()) return;  // the hole changes unseen
        chooseHole(currentHoleIndex);
        loadHole();
    }
    // Loading may take several passes. Until the hole is there, nothing of the stage may begin.
    if (!isHoleThere) return;
    // Asked after the loading, since the match may have ended or the player may have been
    // eliminated meanwhile.
    if (isMatchComplete() || battle->isEliminated) return goTo(ELIMINATED);
    shotTimerMode = ShotTimerMode::EMPTY;
    showAroundTheHole(node(), true);
    beginStage();
    goTo(STAGE_INTRO);
}

void BattleGameModeController::stepIntro(bool isEntry, Instant now) {
    using enum ModeState;
    const auto input = told<BattleStageInputStartedEvent>();
    if (isEntry) {
        shotTimerMode = ShotTimerMode::GET_READY;
        report.startOfStage(*wind);
        const auto& settings = battle->getStageSettings(currentHoleIndex);
        stageIntroState->setData({.stage = settings.stage,  // set also when there is no time to show it
                                  .secondsPerRound = settings.secondsPerRound,
                                  .cutLine = battle->getStageConfig(currentHoleIndex).cutLine,
                                  .finalStage = isLastBattleStage()});
        // The intro is only worth showing while the start of the input is still unknown. A player
        // who comes later goes straight on below.
        if (!input) {
            stageIntroState->setGolfer(*golfer);
            gameStateMgr->setGameState(*stageIntroState);
            showHud(false);
        }
    }
    // The server has moved past this stage already, so waiting for its input would be in vain.
    if (isAnotherStageStarted()) return goTo(LOAD_STAGE);
    if (!input) return;
    stageInputStartTime = input->inputStartTime, stageEndTime = input->inputEndTime;
    // With the start at 100, a player at 98 still has the two seconds and gets the countdown. At
    // 99 there is no time for it, so the ball is set and WAIT_FOR_INPUTTIME bridges the rest; at
    // 103 PREAIM_WAIT follows. Whoever is past the end goes to READY_GO as well, which deals with
    // being late.
    if (now > stageEndTime || now + wordBeforeWindow <= stageInputStartTime) return goTo(READY_GO);
    gotoPreAimState();
    showHud(true);
    goTo(now < stageInputStartTime ? WAIT_FOR_INPUTTIME : PREAIM_WAIT);
}

// The last seconds are counted down on the timer itself.
void BattleGameModeController::stepReadyGo(bool isEntry, Instant now) {
    using enum ModeState;
    if (isEntry) {
        if (now > stageEndTime) {  // the player came too late for this stage
            gotoPreAimState();
            shotTimerMode = ShotTimerMode::TIMES_UP;
        } else {
            record<ShotStartedEvent>(shotNumber);
            PreShotMessage& message = preAimState->preShotMessage();
            message.reset();
            message.messageType = PreShotMessage::MessageType::readySetGo;
            message.externalMessageField = battleTimer->getTimerTextMesh();
            // The message is held for exactly the time left until the input starts, so its end and
            // the start of play meet.
            message.holdTime = float(toSeconds(stageInputStartTime - now));
            preAimState->enableQuickTransition = false;
            GolfGameModeBaseDriver::gotoPreAimState();
            shotTimerMode = ShotTimerMode::READY_GO;
            showHud(true);
        }
    }
    // Whichever comes first ends the countdown. If the message is done early, WAIT_FOR_INPUTTIME
    // holds the player until the start; a late player goes from here to the results.
    if (!preAimState->isComplete() && now < stageInputStartTime) return;
    goTo(now > stageEndTime ? STAGE_RESULTS : WAIT_FOR_INPUTTIME);
}

// --- its shots

// A ball that was let go flies, however little time was left: the server judges whether it was in time.
void BattleGameModeController::stepActive(bool isEntry, Instant now) {
    using enum ModeState;
    if (isEntry) {
        // Nothing more can count once the results are told, so no new shot is offered.
        if (told<BattleStageResultsEvent>()) return goTo(TIMES_UP);
        shotTimerMode = ShotTimerMode::SHOW_TIMER;
        gotoAimSwingOrPuttingState();
        aimSwingStartTime = now;
    }
    // This has to stand before the test of the time. The other way round, the end of the stage
    // would cut off a ball in the air.
    if (isBallFlying()) return;
    if (now > stageEndTime) return goTo(TIMES_UP);
    // The flight is over but still the current state, so the next ball is set here. The mode stays
    // in STAGE_ACTIVE for the whole series of shots.
    if (gameStateMgr->getCurrentState() == ballFlightState.get()) takeNextBall();
}

// A finished flight does not count, even while it is still the current state. stepActive() relies
// on this to see that a ball has landed.
bool BattleGameModeController::isBallFlying() const {
    return gameStateMgr->getCurrentState() == ballFlightState.get() && !ballFlightState->isComplete();
}

void BattleGameModeController::takeNextBall() {
    gotoPreAimState();
    showHud(true);
    aimSwingStartTime = TimeUtil::now();
}

// Sets the shot number back to the given shot before the new ball is placed, so that shot is
// played and recorded under its own number.
void BattleGameModeController::playAgain(int shotIndex) {
    shotNumber = shotIndex;
    takeNextBall();
}

void BattleGameModeController::handleGameStateDone(GameState& state) {
    addDebugDumpItem(EventItem("GameStateDone: " + state.text()));
    // Outside the active stage the steps above watch isComplete() themselves. Passing the end of a
    // state on would move the game on a second time.
    if (hasEnded || currentModeState != ModeState::STAGE_ACTIVE) return;
    // Only ever switched on here; stepReadyGo() switches it off for the countdown.
    preAimState->enableQuickTransition |= aimSwingState->goBackToAimRequested;
    MatchMode::handleGameStateDone(state);
    if (&state != ballFlightState.get()) return;
    sendAnalyticsEndOfShotData(match().matchInfo->id, report.endOfShot(*golfer->ball, shotNumber, currentHoleIndex,
                                                                       shotScore.points, shotScore.inchesToLip));
    shotIsOver(shotNumber - 1);
    writeShots();
}

void BattleGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    MatchMode::handleGameStateChanged(from, to);
    addDebugDumpItem(EventItem("GameStateChanged: " + (from ? from->text() : "<null>") + " --> " + to.text()));
    // No former state means that this is the first one, so there is now something to show.
    if (!from) raiseReadyToShow();
    if (&to == preAimState.get()) golfer->ball->clearPreviousShot();
    if (&to != ballFlightState.get()) return;
    // The shot is recorded when the ball leaves, not when it lands, so it is known even if the
    // time runs out during the flight.
    record<TookShotEvent>(shotNumber);
    showHud(false);
}

// --- after a stage

void BattleGameModeController::stepTimesUp(bool isEntry) {
    using enum ModeState;
    if (isEntry) {
        shotTimerMode = ShotTimerMode::TIMES_UP;
        showHud(false);
        GameplayLayer::setVisible(false);
        // The next stage has begun already, so the message that the time is up is left out and the
        // results follow directly.
        if (isAnotherStageStarted()) return goTo(STAGE_RESULTS);
        gameStateMgr->cancelCurrentGameState();  // a finger may still hold the ball
        timesUpState->setGolfer(*golfer);
        gameStateMgr->setGameState(*timesUpState);
    }
    // The screen stays until the server has the results, or has gone on without this player seeing
    // them.
    if (told<BattleStageResultsEvent>() || isAnotherStageStarted()) goTo(STAGE_RESULTS);
}

// A player who goes on follows the server, even from the middle of the results. A player who is out can read them until
// the stage is closed.
void BattleGameModeController::stepResults() {
    using enum ModeState;
    if (isAnotherStageStarted() && !battle->isEliminated) return goTo(LOAD_STAGE);
    const bool isShown = gameStateMgr->getCurrentState() == stageResultsState.get();
    // Opened once, since isShown is true from then on. This may happen while the stage is still
    // open, so the closing is tested afterwards.
    if (told<BattleStageResultsEvent>() && !isShown) return gotoStageResultsState();
    const bool isClosed = told<BattleStageCompleteEvent>() || isMatchComplete() || isAnotherStageStarted();
    // Three things must come together: the stage is closed, the results are on screen, and the
    // player is done with them.
    if (!isClosed || !isShown || !stageResultsState->isComplete()) return;
    // After the last stage DONE merely stops the mode. If the results failed, there is no button
    // to press, so ELIMINATED opens the end pages instead.
    if (isLastBattleStage()) return goTo(stageResultsState->hasFailed() ? ELIMINATED : DONE);  // its button leads on
    // A player who is still in stays in the results until the first line sees the next stage
    // start.
    if (battle->isEliminated) goTo(ELIMINATED);
}

static void tellStats(const BattleMatchSession& battle) {
    // A player without a row on the leaderboard is told zeros.
    const auto row = battle.getCurrentStageLBEntry().value_or(BattleStageLeaderboard::Row());
    const float feet = std::accumulate(row.bestShotDistances.begin(), row.bestShotDistances.end(), 0.0f);
    // The mean aiming time per shot: 12 seconds over 4 shots give 3. Without any shot it is 0,
    // which avoids dividing by zero.
    const float averageTime = row.shotCount > 0 ? row.aimSwingTimeTotal / float(row.shotCount) : 0;
    eventBus().Publish(RoundStatsUpdateEvent(row.points, row.shotCount, row.holeOutCount, feet, averageTime,
                                             battle.lastBattleGlobalStats.scorePercentiles));
}

void BattleGameModeController::gotoStageResultsState() {
    using enum BattleRoundResultsLoadData::AdvancingState;
    // Who was away may have been in later stages: the results are those of the last one.
    while (const auto later = battle->getBattleStageEvent<BattleStageResultsEvent>(currentHoleIndex + 1)) {
        // Only stages in which the player stands on the board count. From index 0, with the player
        // in the results of 1 but not of 2, the loop ends at 1.
        if (!later->stageLeaderboard.find(match().localUserId)) break;
        ++currentHoleIndex;
    }
    tellStats(*battle);
    auto state = battle->isEliminated ? ELIMINATED : ADVANCING;
    // The last stage takes precedence over an elimination, so its results read as the end of the
    // round for everybody.
    if (isLastBattleStage()) state = ROUND_OVER;
    // For both endings the game is over for this player, and the report is closed before the
    // results of the stage are added.
    if (state != ADVANCING) {
        report.end(currentHoleIndex, state == ELIMINATED);
        eventBus().Publish(GameModeEndedEvent());
    }
    report.stageResults(currentHoleIndex, enumText(state));
    BattleRoundResultsLoadData data;
    data.battleId = config().id, data.battleName = config().name;
    data.stageSettings = battle->getStageSettings(currentHoleIndex);
    data.leaderboard = battle->lastBattleStageLeaderboard, data.userLBEntry = battle->getCurrentStageLBEntry();
    data.isLastStage = isLastBattleStage(), data.advancingState = state, data.numStages = battle->numStages();
    data.rewardToClaim = battle->rewardToClaim;
    data.isCrestalCupEnabled = config().zcPointsEnabled, data.guildBonusEnabled = config().guildBonusEnabled;
    data.featuredUserIds = config().featuredUserIds;
    data.matchSession = battle;
    stageResultsState->setGolfer(*golfer);
    stageResultsState->setData(std::move(data));
    showHud(false);
    // Hides the surroundings before the table opens.
    showAroundTheHole(node(), false);
    gameStateMgr->setGameState(*stageResultsState);
}

void BattleGameModeController::openEndFlow() {
    raiseReadyToShow();  // a player who comes back may be out already
    // isLastStage is true only for a player who lasted to the end; being eliminated in the last
    // stage does not count.
    openBattleEndFlow({.battleId = config().id,
                       .leaderboard = battle->lastBattleStageLeaderboard,
                       .userLBEntry = battle->getCurrentStageLBEntry(),
                       .bagTypeToClaim = bagOf(battle->rewardToClaim),
                       .stageCount = battle->numStages(),
                       .isCrestalCupEnabled = config().zcPointsEnabled,
                       .isLastStage = isLastBattleStage() && !battle->isEliminated});
}

// --- the clock

void BattleGameModeController::processShotTimer() {
    const bool isEntry = shotTimerMode != lastShotTimerMode;
    if (isEntry)
        addDebugDumpItem(EventItem("ShotClockMode [" + std::string(enumText(lastShotTimerMode)) + "] ---> [" +
                                   std::string(enumText(shotTimerMode)) + "]"));
    // Noted before the switch, so a mode set within it counts as new in the next pass.
    lastShotTimerMode = shotTimerMode;
    const bool isOver = TimeUtil::now() > stageEndTime;
    switch (lastShotTimerMode) {
        case ShotTimerMode::NONE: break;
        case ShotTimerMode::EMPTY:
            if (isEntry) battleTimer->setTimerEmpty();
            break;
        case ShotTimerMode::GET_READY:
            if (isEntry) battleTimer->setTimerGetReady(false);
            break;
        case ShotTimerMode::READY_GO:
            if (isEntry) battleTimer->setTimerReadyGo();
            break;
        case ShotTimerMode::SHOW_TIMER:
            // The clock runs out here even while a ball is in the air; the mode itself waits for
            // the ball to land.
            if (isOver)
                shotTimerMode = ShotTimerMode::TIMES_UP;
            else if (isEntry)
                battleTimer->setTimerStart(stageEndTime, stageEndTime - stageInputStartTime);
            break;
        case ShotTimerMode::TIMES_UP:
            // Asked for on entry only. When followClock() gives more time, it sets SHOW_TIMER
            // again, and the timer restarts with the new end.
            if (isEntry) battleTimer->setTimerTimesUp(false);
            break;
    }
}

}
