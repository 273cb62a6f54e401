/*
 * Takes a golf mode from loading to unloading and moves it between the states of a shot. `created`
 * fetches the services and makes the course, `beginLoad` starts the gear and makes the states, and
 * `beginUnload` or `destroyed` ends it through `cleanup`, whose work is done once. In between, the
 * goto methods hand the golfer to a state and then make that state the current one, so they need
 * the states from `beginLoad` and a golfer. The remaining methods work out facts about a shot: its
 * result, what it counts as in the statistics, the message before it and where the next one
 * starts.
 */
#include "play/modes/GolfGameModeBaseDriver.h"

#include "analytics/FPSManager.h"
#include "assets/AssetManager.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/PlayersGear.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/HoleResult.h"
#include "models/User.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/ground/TerrainUtils.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/GameSoundManager.h"
#include "presentation/audio/GolfGameSounds.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/effects/Flag.h"

namespace Game {

namespace {

constexpr float soundFade = 0.25f;     // seconds
constexpr float flagOutForPutts = 15;  // feet to the hole
constexpr float holeOutReach = 1.2f;   // times the longest club

}

GolfGameModeBaseDriver::EventItem::EventItem(std::string eventData)
    : EventItem(std::move(eventData), TimeUtil::now()) {}
std::string GolfGameModeBaseDriver::EventItem::text() const { return toText(timeStamp) + ": " + eventData; }

// Gives null both when no mode runs and when the running one is not a golf mode, since the cast
// passes null through.
GolfGameModeBaseDriver* GolfGameModeBaseDriver::running() {
    return dynamic_cast<GolfGameModeBaseDriver*>(GameModeManager::getCurrentGameMode());
}

void GolfGameModeBaseDriver::created() {
    // Each mode makes a node of its own, which takes the hole along when it goes.
    courseMgr = Node::create("CourseManager").add<CourseManager>();
    cameraMgr = GolfCameraManager::instance();
    // May be null, so it is tested before each use.
    replayService = serviceIfAny<ReplayServiceApi>();
    // Arms `cleanup`, which returns at once as long as this is false.
    initialized = true;
    GameModeBaseDriver::created();
    auto* gameData = serviceIfAny<GameDataServiceApi>();
    // The references are updated just when the game data is already cached; nothing here waits for
    // it.
    if (user && gameData && gameData->getCachedGlobalGameData())
        updateInventoryReferences(*user->inventory, *gameData->getCachedGlobalGameData());
}

void GolfGameModeBaseDriver::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    CrashManager::leaveBreadcrumb("ENTER " + text());
    if (replayService && kind() != GameModeKind::ReplayShot) replayService->startup(getReplayGameModeData());
    GolfGameSounds::registerGolfGameSounds();
    // Runs before the states exist. A choice of gear that comes in this early may call
    // `forceIntoAimState`, which therefore tests `aimSwingState`.
    gearInPlay.begin();
    createGameStates();
    // Needs `aimSwingState`, so it has to follow `createGameStates`.
    followSubStates();
    isLogging = true;
    // Registered before the base class begins to load, so that the callback is in place by the
    // time the mode is ready to show.
    registerReadyToShowCB(this, [this] { startSounds(); });
    GameModeBaseDriver::beginLoad(loadPromise, data, restoreState);
}

void GolfGameModeBaseDriver::createGameStates() {
    aimSwingState = gameStateMgr->createGameState<AimSwingState>(this);
    puttingState = gameStateMgr->createGameState<PuttingState>(this);
    ballFlightState = gameStateMgr->createGameState<BallFlightState>(this);
    preAimState = gameStateMgr->createGameState<PreAimState>(this);
}

// The handlers hold a `Ref` and test it at each call instead of capturing a bare `this`, so a
// change of state that comes after the mode has gone is ignored.
void GolfGameModeBaseDriver::followSubStates() {
    auto aimSwing = std::make_shared<AimSwingSubStateChangeSubscription>();
    aimSwing->stateChangeHandler = [self = Ref<GolfGameModeBaseDriver>(this)](AimSwingSubState subState) {
        if (self) self->handleAimSwingSubStateChange(subState);
    };
    auto swing = std::make_shared<SwingSubStateChangeSubscription>();
    swing->stateChangeHandler = [self = Ref<GolfGameModeBaseDriver>(this)](SwingSubState subState) {
        if (self) self->handleSwingSubStateChange(subState);
    };
    aimSwingState->registerSubscription(std::move(aimSwing));
    aimSwingState->registerSubscription(std::move(swing));
}

void GolfGameModeBaseDriver::startSounds() {
    auto* sounds = SoundManager::instance();
    // An ambience that is already playing is the sign that the sounds have begun, which makes
    // repeated calls harmless.
    const auto* ambience = GameSoundManager::getSfxAudioSource(ambientClipType);
    // A match says that it can be seen at each of its states: its music goes on.
    if (!sounds || (ambience && ambience->isPlaying())) return;
    sounds->stopMusic(soundFade);
    // Waits as long as the fade above, 0.25 seconds, so that the old music has faded out before
    // the new starts. The handle is kept for `beginHide` to cancel.
    soundsBegin = callLater(this, Seconds(soundFade), [this] {
        // Fetched again, because the manager may have gone during the wait.
        auto* sounds = SoundManager::instance();
        if (!sounds) return;
        sounds->loopSfx(GameSoundManager::getClip(ambientClipType), soundFade);
        sounds->playMusic(GameSoundManager::getMusicClip(musicClipType), soundFade);
    });
    soundsBegin.onRealTime();
}

void GolfGameModeBaseDriver::beginHide() {
    // Has to come first: if the mode is hidden within the 0.25 seconds, the pending call would
    // otherwise start the ambience after it has been stopped below.
    soundsBegin.kill();
    if (auto* sounds = SoundManager::instance())
        if (auto* ambience = GameSoundManager::getSfxAudioSource(ambientClipType)) sounds->stopLoopingSfx(ambience);
    GameModeBaseDriver::beginHide();
}

void GolfGameModeBaseDriver::beginUnload(const ViewPromise& unloadPromise) {
    // Published before `cleanup`, so that listeners still find the course and the gear. The bus
    // itself may already be gone, hence the test.
    if (EventBusRef::instanceValid()) eventBus().Publish(GameModeEndedEvent());
    if (auto* sounds = SoundManager::instance())
        sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::music), soundFade);
    cleanup(Ending::unloaded);
    GameModeBaseDriver::beginUnload(unloadPromise);
}

void GolfGameModeBaseDriver::destroyed() {
    // No exception leaves this method; whatever is thrown is reported to the crash manager
    // instead.
    try {
        CrashManager::leaveBreadcrumb("LEAVE " + text());
        GameModeBaseDriver::destroyed();
        cleanup(Ending::destroyed);
    } catch (...) {
        CrashManager::fatalException(Failure::current());
    }
}

void GolfGameModeBaseDriver::cleanup(Ending ending) {
    // Whoever comes first does the work: after `beginUnload` the call from `destroyed` finds the
    // flag cleared and returns. The same holds for a mode whose `created` never got as far as
    // setting it.
    if (!std::exchange(initialized, false)) return;
    if (courseMgr) courseMgr->node().destroy();
    // When the mode is destroyed without having been unloaded, the channel is left as it is.
    if (ending == Ending::unloaded) BannerAdsChannel::set("");
    gearInPlay.end();
    if (auto* assets = AssetManager::instance()) assets->unloadUnusedStreamedAssetCache();
    GolfGameSounds::unRegisterGolfGameSounds();
    // The pointer was fetched in `created` and does not tell whether the services still exist, so
    // the locator is asked as well.
    if (replayService && ServiceLocator::instance()) replayService->shutdown();
    lastBallId.clear();
}

// --- the debugging text

void GolfGameModeBaseDriver::addDebugDumpItem(EventItem item) {
    // Items that come before `beginLoad` turns logging on are dropped.
    if (isLogging) eventItems.push_back(std::move(item));
}
void GolfGameModeBaseDriver::saveServerPromiseFailureToEventLog(const std::string& promiseString, bool isLocal) {
    addDebugDumpItem(EventItem(std::string("Failure to send message to server ") + (isLocal ? "LOCAL" : "OPPONENT") +
                               ": " + promiseString));
}
void GolfGameModeBaseDriver::applicationPaused(bool isPaused) {
    addDebugDumpItem(EventItem(isPaused ? "~~~~~~~~~~~~~~ PAUSED" : "~~~~~~~~~~~~~~ RESUME"));
}

std::string GolfGameModeBaseDriver::getFriendlyName() const {
    // Kinds not listed here, such as `ReplayShot`, come out as "UNKNOWN".
    switch (kind()) {
        case GameModeKind::SinglePlayer: return "single-player";
        case GameModeKind::Tournament: return "tournament";
        case GameModeKind::Battle: return "battle";
        case GameModeKind::HeadToHead: return "h2h";
        case GameModeKind::LuckyShot: return "lucky-shot";
        case GameModeKind::Tutorial: return "ftue";
        default: return "UNKNOWN";
    }
}

// --- from one state to the next

bool GolfGameModeBaseDriver::isInAimState() {
    // False without a manager, in any other state, and also within `AimSwingState` once it has
    // left the `AIM` sub-state.
    auto* states = GameStateManager::instance();
    auto* state = dynamic_cast<AimSwingState*>(states ? states->getCurrentState() : nullptr);
    return state && state->getAimSwingSubState() == AimSwingSubState::AIM;
}

void GolfGameModeBaseDriver::gotoPreAimState() {
    using enum PreShotMessage::MessageType;
    // Reads the message that was set up beforehand, so `determinePreAimStateMessage` or whatever
    // else chooses it must run before this method. The crowd is heard just for a tee shot with one
    // of the three messages below.
    const auto message = preAimState->preShotMessage().messageType;
    if (golfer->teeShot() && (message == readySetGo || message == closestToPin || message == tournamentHoleStart))
        GameSoundManager::play(SoundClipTypes::GP_CrowdTeeShot);
    // The golfer is handed over before the switch, so that the state has the right one from its
    // first moment. The other goto methods keep the same order.
    preAimState->setGolfer(*golfer);
    gameStateMgr->setGameState(*preAimState);
    if (auto* frames = FPSManager::instance()) frames->resetFPSCounters();
}

void GolfGameModeBaseDriver::gotoAimSwingOrPuttingState() {
    if (golfer->isPutting())
        gotoPuttingState();
    else
        gotoAimSwingState(AimSwingSubState::AIM);
}

void GolfGameModeBaseDriver::gotoAimSwingState(AimSwingSubState defaultState) {
    aimSwingState->setGolfer(*golfer);
    // Set before the state becomes current, so that it is known when the state begins.
    aimSwingState->defaultState = defaultState;
    gameStateMgr->setGameState(*aimSwingState);
}

void GolfGameModeBaseDriver::gotoPuttingState() {
    // Listeners hear of the putt while the former state is still the current one.
    eventBus().Publish(GoToPuttingEvent());
    puttingState->setGolfer(*golfer);
    gameStateMgr->setGameState(*puttingState);
}

void GolfGameModeBaseDriver::gotoBallFlightState() {
    ballFlightState->setGolfer(*golfer);
    gameStateMgr->setGameState(*ballFlightState);
}

void GolfGameModeBaseDriver::placeGolferAtPosition(const Vec3& position) {
    golfer->ball->shotResultsData = std::make_shared<ShotResultsDataModel>();  // otherwise a lost ball would go back
    golfer->ball->placeBallAtPosition(position);
    golfer->ball->enableShadow(true);
    // From here the shot no longer counts as a drive: `determineStatShotType` then gives either a
    // putt or nothing.
    golfer->shotSetupData->IsTeeShot = false;
    gotoPreAimState();
}

void GolfGameModeBaseDriver::forceIntoAimState() {
    // Does nothing in any other state, so a change of gear during putting or ball flight does not
    // throw the player back to aiming.
    if (aimSwingState && dynamic_cast<AimSwingState*>(gameStateMgr->getCurrentState()))
        aimSwingState->forceIntoAimState();
}

// --- ball and pins

const Inventory* GolfGameModeBaseDriver::inventory() const { return user ? user->inventory.get() : nullptr; }

std::string GolfGameModeBaseDriver::getPin(int pinPos) const {
    // The cast also catches negative positions: -1 becomes a huge number and fails the size test.
    // A position out of range and an empty slot both give an empty text.
    if (!golfer || !golfer->equippedPins || std::size_t(pinPos) >= golfer->equippedPins->size()) return {};
    auto& pin = (*golfer->equippedPins)[std::size_t(pinPos)];
    return pin ? pin->pinId : "";
}

Promise<> GolfGameModeBaseDriver::switchPractice(bool) {
    // Refuses through a rejected promise instead of throwing, so a caller deals with it where it
    // handles the promise.
    return Promise<>::rejected(NonFatalException("There is no practice here"));
}

// --- about a shot

HoleResult GolfGameModeBaseDriver::determineHoleResult(int strokes) {
    // The result is reached by counting from `Par`, so the enum must run without gaps from three
    // below it to ten above. With par 4, 3 strokes give -1, the value just before `Par`, while 15
    // strokes give 11 and thus `Over`. One stroke is settled first; on a par 5 it would be -4 and
    // come out as `Over` too.
    const int overPar = strokes - GolfGameSettings::instance()->currentHolePar;
    if (strokes == 1) return HoleResult::HoleInOne;
    return overPar < -3 || overPar > 10 ? HoleResult::Over : HoleResult(int(HoleResult::Par) + overPar);
}

StatShotType GolfGameModeBaseDriver::determineStatShotType(const ShotSetupDataModel& setup,
                                                           const BallSimulation& simulation) {
    // Away from the tee a putt qualifies wherever it ends. A tee shot is judged as a drive, even
    // with a putter, and has to come to rest on suitable terrain or in the hole.
    if (!setup.IsTeeShot) return setup.IsPutting() ? StatShotType::LongestPuttEligible : StatShotType::None;
    const TerrainType terrain = GolfPhysicsUtils::GetTerrainBelowPosition(simulation.lastState.position);
    return TerrainUtils::isLongestDriveTerrain(terrain) || simulation.isSunk() ? StatShotType::LongestDriveEligible
                                                                               : StatShotType::None;
}
StatShotType GolfGameModeBaseDriver::determineStatShotType(const Golfer& golfer) {
    // Without a simulation there is no end position to judge, so the shot counts for nothing.
    return golfer.ball->ballSimulation ? determineStatShotType(*golfer.shotSetupData, *golfer.ball->ballSimulation)
                                       : StatShotType::None;
}

bool GolfGameModeBaseDriver::canUseHoleOutMessage(const Golfer& golfer) {
    const float reach = ClubFinder::getMaxDistanceForTerrainType(golfer, golfer.ball->currentTerrainUnderBall());
    // The factor leaves some room beyond the club's reach: with a longest distance of 200 from
    // this terrain, the hole must be less than 240 away.
    return golfer.ball->distanceToOuterLip() < reach * holeOutReach;
}

void GolfGameModeBaseDriver::determinePreAimStateMessage(int strokes) {
    const bool isPutt = golfer->isPutting();
    PreShotMessage& message = preAimState->preShotMessage();
    message.messageType =
        isPutt ? PreShotMessage::MessageType::preDetermined : PreShotMessage::MessageType::determineMessage;
    // `strokes` counts those already made; the one added is the coming shot, supposing it goes in.
    // With par 4 and 2 strokes made, the result is that for 3 strokes, one under par.
    message.holeResult = determineHoleResult(strokes + 1);
    const std::string score = GolfTextUtil::getHoleResultText(message.holeResult);  // empty if it is far over par
    // A putt is told its result at any distance, another shot just when the hole is within reach.
    // Otherwise, or when there is no text for the score, the distance is shown.
    if (!score.empty() && (isPutt || canUseHoleOutMessage(*golfer)))
        message.message =
            translate("game", isPutt ? "message.putt-for-result" : "message.hole-out-result", {{"result", score}});
    else
        message.message =
            translate("game", "message.distance-to-hole",
                      {{"distance", GolfTextUtil::getFormattedDistance(golfer->ball->distanceToOuterLip(), false)}});
}

GolfGameModeBaseDriver::NextShot GolfGameModeBaseDriver::getBallPositionForNextShot(
    const Ball& ball, const ShotResultsDataModel& results) {
    // A shot that cannot be played from where it ended is repeated from its start, and this takes
    // precedence even if the ball is marked as in the cup.
    const bool isAgain = results.isNonPlayable();
    if (results.isBallInCup && !isAgain) return {results.stopPosition, false};  // no ground lies below a cup
    return {ball.getValidBallPosition(isAgain ? results.startPosition : results.stopPosition), isAgain};
}

void GolfGameModeBaseDriver::raiseShotResultsComplete(Ball& ball, HoleResult result, const ShotResultEvents::Data& data,
                                                      int shotNumber) {
    ShotResultEvents::current().onShotResultsComplete(ball, result, data, shotNumber);
}

void GolfGameModeBaseDriver::setFlagVisibility(Golfer* golferToUse) {
    Flag* flag = Flag::current();
    if (!flag) return;
    // Stays null without a golfer, for any shot but a putt, and once the ball is in the cup. In
    // these cases the flag is shown and has no ball to monitor.
    Ball* putted = golferToUse && golferToUse->isPutting() && !golferToUse->ball->shotResultsData->isBallInCup
                       ? golferToUse->ball.get()
                       : nullptr;
    flag->resetBallToMonitor(putted);
    // At 20 feet the flag stays in for the putt; at 15 feet or less it is hidden.
    flag->setIsVisible(!putted || putted->distanceToHole() > flagOutForPutts);
}

}
