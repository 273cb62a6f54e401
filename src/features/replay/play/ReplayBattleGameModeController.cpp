/*
 * Lets somebody watch a player's battle while it goes on. Once the battle's info and the stream
 * are there, the newest stage event in the record decides which hole is loaded. From then on, each
 * recorded action is looked up in the table that the constructor fills, and drives the clock, the
 * points, the windows between the shots and the end. Actions that come late, as after a lost
 * connection, still update the figures, but most of what takes time to read is left out. The
 * opponents' shots come by a separate subscription and are delayed to match.
 */
#include "features/replay/play/ReplayBattleGameModeController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/battles/BattleHud.h"
#include "features/matches/GhostBalls.h"
#include "features/replay/SpectatorServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/ui/WindIndicator.h"

namespace Game {

static const ComponentClass<ReplayBattleGameModeController> replayBattleModeClass("ReplayBattleGameModeController");

static constexpr float resultsFollow = 4;  // seconds after the end: before that, there is something to say

void ReplayBattleGameModeController::describe(Fields<ReplayBattleGameModeController>& f) {
    using Mode = ReplayBattleGameModeController;
    f.inherit<SpectatingMode>();
    f("battleTimer", &Mode::battleTimer), f("battlePoints", &Mode::battlePoints), f("roundField", &Mode::roundField);
    f("player", &Mode::player);
}

// --- comes and goes

void ReplayBattleGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    // Without a battle this throws before anything has begun, so there is nothing to undo. What is
    // given is copied, because later calls still need the ids.
    const auto* given = data.as<WatchedBattle>();
    if (!given) throw std::logic_error("There is no battle to watch");
    watchedBattle = *given;
    // leave has the counterpart of this call.
    GhostBalls::begin(GhostBalls::goSoon);
    SpectatingMode::beginLoad(loadPromise, data, restoreState);
}

// A watcher may come as soon as the battle begins. Its player may need some seconds more, also after a break, so this
// asks again for a while.
Promise<std::string> ReplayBattleGameModeController::subscribe() {
    // The deadline is fixed once, in real time, and passed through all attempts, so repeating does
    // not extend it.
    constexpr double patience = 20;  // seconds
    const Promise<std::string> stream("somebody's battle");
    ask(stream, world().time.real + patience);
    return stream;
}

void ReplayBattleGameModeController::ask(const Promise<std::string>& stream, double until) {
    constexpr Seconds pause = 1s;
    if (isGoing()) return stream.rejectIfPending(NonFatalException("Nobody watches any more"));
    getService<BattleServiceApi>()
        .getBattleInfo(watchedBattle.battleId)
        .then(this,
              [this](const BattleInfoPointer& info) {
                  // The info is kept before the stream is asked for, since presentPlace gives no
                  // place without it.
                  battle = info;
                  return getService<SpectatorServiceApi>().subscribeBattleStream(watchedBattle.battleId,
                                                                                 watchedBattle.userId);
              })
        .then(this, [stream](const std::string& id) { stream.resolveIfPending(id); })
        .catchError(this, [this, stream, until, pause](const Failure& failure) {
            if (world().time.real + pause.count() > until) return stream.rejectIfPending(failure);
            callLater(this, pause, [this, stream, until] { ask(stream, until); }).onRealTime();
        });
}

void ReplayBattleGameModeController::createGameStates() {
    SpectatingMode::createGameStates();
    stageIntroState = gameStateMgr->createGameState<BattleStageIntroState>(this);
    timesUpState = gameStateMgr->createGameState<BattleTimesUpState>(this);
    replayCompleteState = gameStateMgr->createGameState<ReplayCompleteState>(this);
}
Ref<GameModeLoadingState> ReplayBattleGameModeController::makeLoadingState() {
    return gameStateMgr->createGameState<BattleStageLoadingState>(this);
}

// --- where the player is

std::optional<std::size_t> ReplayBattleGameModeController::presentPlace() const {
    // Even if the record already has a stage, there is no place until the battle's info has come:
    // the stage alone does not tell its hole.
    return battle ? lastPlaceOf<BattleStageIntroSetDataEvent>() : std::nullopt;
}

// The stage is chosen first. If that throws, no subscription is left behind.
void ReplayBattleGameModeController::choosePlace(const ReplayGameAction& begin) {
    chooseStage(dynamic_cast<const BattleStageIntroSetDataEvent&>(begin));
    BannerAdsChannel::set(ownPresent().hasBannerAds ? "battle" : "");
    // The id is remembered, because leave must unsubscribe from the very match that was subscribed
    // to here.
    followedMatch = matchId();
    const auto show = [this](const std::vector<MatchEventPointer>& events) {
        for (auto& event : events) showOthers(event);
    };
    getService<BattleServiceApi>().addBattleMatchEventsSubscriber(followedMatch, this, show);
}

void ReplayBattleGameModeController::leave() {
    // The mode may be left before a place was chosen, or when the service is gone already; in both
    // cases there is nothing to unsubscribe from.
    auto* battles = serviceIfAny<BattleServiceApi>();
    if (battles && !followedMatch.empty()) battles->removeBattleMatchEventsSubscriber(followedMatch, this);
    GhostBalls::end();
    SpectatingMode::leave();
}

void ReplayBattleGameModeController::chooseStage(const BattleStageIntroSetDataEvent& stage) {
    if (!division()) throw NonFatalException("The battle has no such division");
    // Recorded stages count from 1, the list and currentStage from 0: stage 3 is found at index 2.
    // A stage that the division does not have makes at() throw before any setting is changed.
    const auto& planned = division()->stages.at(std::size_t(stage.stage - 1));
    auto& settings = *GolfGameSettings::instance();
    const auto& course = planned.holeInfo.configItem;
    // A stage without a course of its own stays on the present course.
    chooseHole(course ? course->asset : settings.currentCourseAssetName, planned.holeInfo.hole, round()->manifestId);
    settings.currentHolePar = planned.holeInfo.par;
    settings.startingTee = 0;
    settings.startingPin = planned.shotDefns.empty() ? 0 : planned.shotDefns.front().pinIndex;
    // These two come last: beginStage compares with currentStage to see whether a new hole is
    // needed, and reset and showIntro read intro.
    intro = stage;
    currentStage = stage.stage - 1;
}

// --- between the shots

ReplayBattleGameModeController::ReplayBattleGameModeController() {
    // The table finds an action by its exact type, and a second entry for the same type would
    // replace the first. The lambdas read the members when an action is performed, so it does not
    // matter that the timer and the fields are not there yet.
    actions.on<BattleStageIntroSetDataEvent>([this](auto& stage) { beginStage(stage); });
    actions.on<BattleTimerEmptyEvent>([this](auto&) { battleTimer->setTimerEmpty(); });
    actions.on<BattleTimerGetReadyEvent>([this](auto& action) {
        // The clock is set however late the action is. The intro is shown only if it can still be
        // read and no shot would be interrupted.
        battleTimer->setTimerGetReady(false);
        if (isBetweenShots() && secondsLate(action) < tooLateToRead) showIntro();
    });
    actions.on<BattleTimerReadyGoEvent>([this](auto&) { battleTimer->setTimerReadyGo(); });
    actions.on<BattleShowTimerEvent>([this](auto& shown) { startTimer(shown); });
    actions.on<BattlePointsUpdateEvent>([this](auto& points) { takePoints(points); });
    actions.on<BattleTimerTimesUpEvent>([this](auto& action) {
        battleTimer->setTimerTimesUp(false);
        // The shots are stopped first, so that no further step leads away from the word shown
        // next. If the action is four seconds old or more, the word is skipped, because the
        // results are due by then.
        stopShots();
        if (secondsLate(action) < resultsFollow) showWord({});
    });
    actions.on<RoundStatsUpdateEvent>([this](auto& figures) { takeFigures(figures); });
    actions.on<GameModeEndedEvent>([this](auto&) { complete(); });
}

// The last ball comes to rest before its points count, and before the stage is over.
bool ReplayBattleGameModeController::waitsForBall(const ReplayGameAction& action) const {
    return dynamic_cast<const BattlePointsUpdateEvent*>(&action) ||
           dynamic_cast<const BattleTimerTimesUpEvent*>(&action) || dynamic_cast<const GameModeEndedEvent*>(&action);
}

// After a lost connection, stages may be over that the watcher has not seen: they are left out. If the player goes on
// after a break, the hole is still the same.
void ReplayBattleGameModeController::beginStage(const BattleStageIntroSetDataEvent& stage) {
    // Addresses are compared, not numbers, because the same stage can be recorded twice. If stages
    // 1, 2 and 3 are waiting, the first two return here and only the third is begun. There is a
    // place in any case, since this stage is itself in the record.
    if (round()->gameActions[*presentPlace()].get() != &stage) return;
    // The same stage again means that the player came back to it: the hole stays, and only shots,
    // points and texts begin anew.
    if (stage.stage - 1 == currentStage) return stopShots(), reset();
    chooseStage(stage);
    GhostBalls::holeGoes();
    bringHole();
}

void ReplayBattleGameModeController::reset() {
    // chooseStage must have run before, since the title comes from intro. A final stage has a
    // title without a number.
    SpectatingMode::reset();
    GhostBalls::holeIsThere();
    stagePoints = 0;
    battlePoints->setPointsUI(0);
    roundField->setText(
        intro.finalStage ? translate("battle", "intro-title-final-round")
                         : translate("battle", "intro-title-normal-round", {{"number", std::to_string(intro.stage)}}));
}

// The camera looks from where the player will stand.
void ReplayBattleGameModeController::showIntro() {
    const auto& places = division()->stages.at(std::size_t(currentStage)).shotDefns;
    // While a shot is shown, the ball belongs to it and is not moved. A stage without planned
    // shots leaves the ball where it is.
    if (!isShowingShot() && !places.empty()) {
        golfer->ball->node().setActive(true);
        placeBall(places.front().ballPos);
    }
    // Before the first shot no recorded wind is known, so a default one fills the gap for the
    // setup. The indicator is hidden after it, so that this wind is not shown as a real one.
    if (!wind) wind = Wind();
    setupShot(Lie::given);
    if (windIndicator) windIndicator->hide();
    setFlagVisibility(golfer.get());
    stageIntroState->setGolfer(*golfer);
    stageIntroState->setData(intro);
    gameStateMgr->setGameState(*stageIntroState);
}

// The watcher sees as much time left as the player did: both clocks go by the server's.
void ReplayBattleGameModeController::startTimer(const BattleShowTimerEvent& shown) {
    // Everything here happens `behind` seconds after the player saw it, so the end is moved by as
    // much. The duration stays the same.
    battleTimer->setTimerStart(shown.stageEndTime + seconds(FollowingClock::behind), shown.stageDuration);
}

void ReplayBattleGameModeController::takePoints(const BattlePointsUpdateEvent& update) {
    stagePoints = update.targetStagePoints;
    // When the watcher catches up on old updates, the sum is set at once. A recent one goes
    // through updatePointsUI, which also gets the points of the update itself.
    if (secondsLate(update) > longPast)
        battlePoints->setPointsUI(stagePoints);
    else
        battlePoints->updatePointsUI(stagePoints, update.stagePoints).ifPossible();
}

// --- behind a stage

void ReplayBattleGameModeController::showWord(const BattleStageOver& over) {
    // The state must have its data before it is entered.
    timesUpState->over = over;
    timesUpState->setGolfer(*golfer);
    gameStateMgr->setGameState(*timesUpState);
}

// If the round ends together with the figures, the player is out.
void ReplayBattleGameModeController::takeFigures(const RoundStatsUpdateEvent& figures) {
    lastRoundResultStatsUpdate = figures;
    // The last action known at this moment decides: if it is the end of the game, the player is
    // eliminated; if it is the next stage or the figures themselves, the player has advanced. The
    // list cannot be empty, since the figures are in it. After the final stage no word is shown,
    // and the figures wait for complete.
    const bool isOut = dynamic_cast<const GameModeEndedEvent*>(round()->gameActions.back().get());
    if (!intro.finalStage)
        showWord({.result = isOut ? BattleStageResult::ELIMINATED : BattleStageResult::ADVANCED,
                  .watchedPlayer = userName->text()});
}

void ReplayBattleGameModeController::complete() {
    constexpr Seconds wordIsRead = 2s;
    // From here on, silence in the stream is expected, and update no longer gives up because of
    // it.
    hasEnded = true;
    stopShots();
    if (!lastRoundResultStatsUpdate) return thankAndLeave(0s);  // the player has left before the end of the first stage
    // The pause leaves time for the word that takeFigures may have just shown. The watcher can
    // leave during it, so this is checked again before the results are opened.
    callLater(this, wordIsRead, [this] {
        if (isGoing()) return;
        replayCompleteState->setGolfer(*golfer);
        replayCompleteState->setData(round()->userId, *lastRoundResultStatsUpdate);
        gameStateMgr->setGameState(*replayCompleteState);
    }).onRealTime();
}

void ReplayBattleGameModeController::handleGameStateDone(GameState& state) {
    // Only the end of the results leads out of the mode. Other states may finish without effect,
    // because the next recorded action decides what follows.
    if (&state == replayCompleteState.get()) thankAndLeave(0s);
}

// --- the shots

// The last seconds before the window are counted on the clock itself.
void ReplayBattleGameModeController::beforeMessage(const PreShotMessage& message) {
    // This changes the message inside preAimState, which showMessage enters right after this call.
    // If the playback is too far behind, the message is filled in all the same, but its window is
    // skipped.
    PreShotMessage& shown = preAimState->preShotMessage();
    preAimState->skipUI = playback->secondsLate() > tooLateToRead;
    shown.messageType = message.messageType, shown.holdTime = message.holdTime;
    if (message.messageType == PreShotMessage::MessageType::readySetGo)
        shown.externalMessageField = battleTimer->getTimerTextMesh();
}

void ReplayBattleGameModeController::handleOnBallStopped(Golfer& player) {
    // Other golfers' balls, and a stop while no shot is presented, raise no result.
    if (&player == golfer.get() && presentShot())
        raiseShotResultsComplete(*player.ball, determineHoleResult(1), toldOfShot<ApproachShotData>(), 1);
}

// Others' balls come at once, the player's own some seconds later: here they fly side by side.
void ReplayBattleGameModeController::showOthers(const MatchEventPointer& event) {
    // Events that are not a user's action, or whose action is not a shot, end up as null here and
    // are dropped.
    const auto told = std::dynamic_pointer_cast<const UserMatchActionEvent>(event);
    const auto shot = told ? std::dynamic_pointer_cast<const UserShotTakenAction>(told->action) : nullptr;
    if (!shot) return;
    callLater(this, Seconds(FollowingClock::behind), [this, shot] {
        // During the delay the stage may have changed or the hole may be gone, so both are checked
        // when the ball is due, not when the event comes in.
        if (isHoleInPlay() && shot->stageIndex == currentStage) GhostBalls::show(*shot, user.get());
    }).onRealTime();
}

void ReplayBattleGameModeController::update() {
    constexpr double longestSilence = 60;  // seconds: a battle goes on without a pause
    SpectatingMode::update();
    // This is checked after the base's update, which may itself have begun to leave.
    if (!golfer || !gameStateMgr || isGoing()) return;
    if (!hasEnded && silence() > longestSilence) return giveUp();
    const bool hasPlace = isBeforeStroke() || isBetweenShots() || isIn(*preAimState);  // else something lies there
    // The exchange stores the new value and gives the old one, so a fade starts only in the frame
    // in which the value changes. Otherwise it would be started anew in every frame.
    if (std::exchange(isPlayerShown, hasPlace) != hasPlace) player->fadeTo(hasPlace ? 1 : 0, 0.18s);
}

}
