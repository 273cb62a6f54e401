#include "core/events/Hear.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryEvents.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "features/tournaments/round/TournamentHoleCompleteState.h"
#include "features/tournaments/round/TournamentModeEvents.h"
#include "features/tournaments/round/TournamentWaitForGameCompleteState.h"
#include "net/services/DivoServiceApi.h"
#include "play/input/GolferEvents.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/IntroFlybyState.h"
#include "play/states/MessageStates.h"
#include "play/states/PreAimState.h"
#include "play/states/PuttingState.h"
#include "presentation/audio/GameSoundManager.h"

// From one state of the round to the next. The events of the match wait in the order of their arrival until the mode asks
// for one of them and the ball lies still: the next hole has begun on the server while the player reads his card. Of the
// events of a shot the latest one of each kind is enough, since the server never is ahead by more than one.
namespace Game {

static constexpr float soundFade = 0.25f, usualGracePeriod = 2;  // seconds

void TournamentGameModeController::followMatch() {
    const std::string matchId = match().matchInfo->id;
    auto receive = [this](const MatchEventPointer& event) {
        if (auto now = tournamentService->getCurrentMatchSession(); now && now->matchInfo->id == event->matchId)
            matchSession = now;
        receivedMatchEvents.push_back(event);
    };
    hear<TournamentMatchSessionUpdatedEvent>(
        this,
        [this, receive](const auto& event) {
            receive(event.matchEvent);
            matchEvents.push_back(event.matchEvent);
        },
        [matchId](const auto& event) { return event.matchEvent && event.matchEvent->matchId == matchId; });
    hear<TournamentShotEvent>(
        this, [receive](const auto& event) { receive(event.shotEvent); },
        [matchId](const auto& event) { return event.shotEvent && event.shotEvent->matchId == matchId; });
    hear<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& event) {
        const DivoConfig* grace = event.configs ? event.configs->get("shotAckGracePeriodSeconds") : nullptr;
        shotAckGracePeriodSeconds = grace ? grace->floatVal : usualGracePeriod;
    });
    hear<InventorySpecialPinsUpdatedEvent>(this, [this](const auto&) { writePanels(); });
    hear<GameUserMatchActionEvent>(this, [this](const auto& event) { showOthersShot(event); });
    hear<GolfersBallSimCompleteEvent>(this, [this](const auto& event) {
        if (event.golfer && event.golfer == golfer.get()) reportShot();
    });
}

void TournamentGameModeController::update() {
    if (!matchSession || !golfer || hasEnded) return;
    if (isTimeUp()) return endWithNotice();
    takeMatchEvents();
    if (hasEnded) return;
    goOnWithServer();
    updatePanels();
}

// --- what the server says of the match

bool TournamentGameModeController::isPresent(const HoleEvent& event) const {
    return event.holeIndex == currentHoleIndex && event.holeAttempt == holeAttempt;
}
bool TournamentGameModeController::isMatchOver() const {
    return std::ranges::any_of(matchEvents, [](auto& event) {
        return dynamic_cast<const MatchCompleteEvent*>(event.get()) != nullptr;
    });
}

// A ball that hangs in the air waits for the server itself.
void TournamentGameModeController::takeMatchEvents() {
    const Ball& ball = *golfer->ball;
    if (matchEvents.empty() || (ball.isBallInMotion() && !ball.flightPaused)) return;
    const MatchEventPointer event = matchEvents.front();
    if (takeMatchEvent(*event) && !matchEvents.empty()) matchEvents.pop_front();
}

// What was told before is told again to whoever subscribes anew.
bool TournamentGameModeController::takeMatchEvent(const MatchEvent& event) {
    using enum Awaited;
    if (auto* hole = dynamic_cast<const HoleStartedEvent*>(&event)) {
        const bool isKnown = holeAttempt >= 0 && std::pair(hole->holeIndex, hole->holeAttempt) <=
                                                     std::pair(currentHoleIndex, holeAttempt);
        if (isKnown) return true;
        if (awaited != Hole) return false;
        startHole(*hole);
    } else if (auto* ended = dynamic_cast<const HoleCompleteEvent*>(&event)) {
        if (!isPresent(*ended) || awaited == Hole) return true;
        if (awaited != HoleEnd && awaited != Shot && awaited != Timer) return false;
        completeHole(*ended);
    } else if (dynamic_cast<const MatchCompleteEvent*>(&event)) {
        if (!isLoaded) awaited = LoadedHole;  // its first shot will not open any more
        const GameState* now = gameStateMgr->getCurrentState();
        const bool isReadingCard =
            (now == holeCompleteState.get() || now == waitForGameCompleteState.get()) && awaited == Nothing;
        if (awaited == LoadedHole || isReadingCard) return false;
        endRound();
    }
    return true;
}

// --- what it says of the shots

const PlayerEvents& TournamentGameModeController::ownEvents() const {
    return match().getPlayerEvents(match().localPlayerIndex);
}

template <class E>
std::shared_ptr<const E> TournamentGameModeController::presentShot(std::shared_ptr<const E> latest,
                                                                   int shotIndex) const {
    return latest && isPresent(*latest) && latest->shotIndex >= shotIndex ? latest : nullptr;
}

void TournamentGameModeController::goOnWithServer() {
    using enum Awaited;
    const PlayerEvents& own = ownEvents();
    if (awaited == LoadedHole) {
        if (!isHoleThere || !(presentShot(own.shotInputStartedEvent, 0) || isMatchOver())) return;
        awaited = Nothing;
        HoleGameMode::onHoleLoadedComplete(true);
    } else if (awaited == Shot) {
        const auto next = presentShot(own.shotInputStartedEvent, shotNumber);
        if (!next) return;
        awaited = Nothing;
        openShot(*next);
        if (featuredPlayer) featuredPlayer->playVipShot(shotNumber);
        gotoPreAimState();
    } else if (awaited == Timer) {
        if (!presentShot(own.shotTimerStartedEvent, shotNumber)) return;
        awaited = Nothing;
        gotoAimSwingOrPuttingState();
    } else if (awaited == Verdict) {
        if (presentShot(own.shotInputCompleteEvent, shotNumber - 1)) judgeShot();
    }
}

void TournamentGameModeController::openShot(const ShotInputStartedEvent& shot) {
    updateShots(shot.shotIndex);
    eventBus().Publish(ShotStartedEvent(shot.userId, shot.shotIndex, shot.holeIndex, shot.holeAttempt));
    eventBus().Publish(PracticeToggleModeEvent(isPractising, holeAttempt));
}

// --- from state to state

void TournamentGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    HoleGameMode::handleGameStateChanged(from, to);
    addDebugDumpItem(EventItem("GameStateChanged: " + (from ? from->text() : "<null>") + " --> " + to.text()));
    if (&to == preAimState.get()) golfer->ball->clearPreviousShot();
    if (&to == ballFlightState.get())
        eventBus().Publish(TookShotEvent(match().localUserId, shotNumber, currentHoleIndex, holeAttempt));
}

void TournamentGameModeController::handleGameStateDone(GameState& state) {
    addDebugDumpItem(EventItem("GameStateDone: " + state.text()));
    if (hasEnded) return;
    if (&state == preAimState.get()) {
        awaited = Awaited::Timer;
        const auto& sent = ownEvents().shotReadyAction;
        const bool isSent = sent && sent->stageIndex == currentHoleIndex && sent->holeAttempt == holeAttempt &&
                            sent->shotIndex == shotNumber;
        if (isSent) return;
        addDebugDumpItem(EventItem("SendShotReadyAction: LOCAL HoleIndex=" + std::to_string(currentHoleIndex)));
        logFailure(tournamentService->sendShotReadyAction(*golfer, currentHoleIndex, holeAttempt),
                   "sendShotReadyAction");
    } else if (&state == aimSwingState.get() && aimSwingState->goBackToAimRequested) {
        goBackToAim();
    } else if (&state == aimSwingState.get() || &state == puttingState.get()) {
        updateShots(shotNumber + 1);
        gotoBallFlightState();
    } else if (&state == ballFlightState.get()) {
        endShot();
    } else if (&state == flybyState.get()) {
        eventBus().Publish(FlyByCompleteEvent(match().localUserId, shotNumber, currentHoleIndex, holeAttempt));
        sayReady();
    } else if (&state == waitForGameCompleteState.get()) {
        gotoHoleCompleteState();
    } else if (&state == holeCompleteState.get()) {
        playRoundSounds();
        awaited = Awaited::Hole;
    } else if (dynamic_cast<PlaceGolferState*>(&state)) {
        gotoPreAimState();
    }
}

// --- a shot has ended

// The flight ends after a while, whatever the ball does: who has put the game aside finds it where it came to rest.
void TournamentGameModeController::endShot() {
    if (golfer->ball->isBallInMotion()) golfer->ball->forceBallToEndOfReplayData();
    tellEndOfShot();
    eventBus().Publish(ShotCompleteEvent(match().localUserId, shotNumber - 1, currentHoleIndex, holeAttempt));
    awaited = Awaited::Verdict;
    if (!presentShot(ownEvents().shotInputCompleteEvent, shotNumber - 1))
        gameStateMgr->setGameState(*waitForShotConfirmationState);
}

void TournamentGameModeController::judgeShot() {
    const bool isHoled = golfer->ball->shotResultsData->isBallInCup;
    const bool isHoleOver = isHoled || shotNumber >= match().matchInfo->maxAllowedShots;
    if (isHoled && !isPractising && currentHoleIndex >= stage().numHoles() - 1) isLastHoled = true;
    awaited = isHoleOver ? Awaited::HoleEnd : Awaited::Shot;
}

void TournamentGameModeController::completeHole(const HoleCompleteEvent& event) {
    if (isPractising) return endPractice(event);
    const auto* player = match().matchInfo->getPlayer(match().localUserId);
    eventBus().Publish(TournamentHoleCompleteEvent(currentHoleIndex, match().matchInfo->id, match().matchScorecard,
                                                   player ? player->masteryPinTier : std::nullopt,
                                                   division().divisionType, shotNumber, holeAttempt));
    if (featuredPlayer && featuredPlayer->vipPlayer() && !featuredPlayer->isVipComplete())
        gotoWaitForGameCompleteState();
    else
        gotoHoleCompleteState();
}

void TournamentGameModeController::gotoWaitForGameCompleteState() {
    awaited = Awaited::Nothing;
    featuredPlayer->playToTheEnd();
    waitForGameCompleteState->setGolfer(*golfer);
    waitForGameCompleteState->setWatchData(currentHoleIndex, featuredPlayer->userId(), featuredPlayer->vipPlayer(), 0,
                                           shotNumber);
    gameStateMgr->setGameState(*waitForGameCompleteState);
}

// Without a featured player on the hole there is nothing to see.
bool TournamentGameModeController::toggleWatchMode() {
    isInDebugOpponentWatchMode = !isInDebugOpponentWatchMode;
    if (isInDebugOpponentWatchMode && featuredPlayer && featuredPlayer->vipPlayer()) gotoWaitForGameCompleteState();
    return isInDebugOpponentWatchMode;
}

// --- the card

void TournamentGameModeController::gotoHoleCompleteState() {
    awaited = Awaited::Nothing;
    if (featuredPlayer) featuredPlayer->completeHole();  // nothing of his flies behind the card
    holeCompleteState->setupHoleCompleteStateData(match(), !isPractising);
    holeCompleteState->tournamentInfo = tournamentInfo;
    holeCompleteState->currentHoleIndex = currentHoleIndex;
    holeCompleteState->setGolfer(*golfer);
    if (auto* sounds = SoundManager::instance()) {
        if (auto* ambience = GameSoundManager::getSfxAudioSource(ambientClipType)) sounds->stopLoopingSfx(ambience);
        sounds->playMusic(GameSoundManager::getMusicClip(SoundClipTypes::Golf_UI_Tournament_ScorecardMusicLoop),
                          soundFade);
    }
    gameStateMgr->setGameState(*holeCompleteState);
}

void TournamentGameModeController::playRoundSounds() {
    auto* sounds = SoundManager::instance();
    if (!sounds) return;
    sounds->loopSfx(GameSoundManager::getClip(ambientClipType), soundFade);
    sounds->playMusic(GameSoundManager::getMusicClip(musicClipType), soundFade);
}

}
