#include "camera/GolfCameraManager.h"
#include "camera/sequences/ClosingCameraSequences.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/matches/GhostBalls.h"
#include "features/replay/GameModeEvents.h"
#include "features/tournaments/RoundPanels.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/TournamentModeEvents.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/info/TournamentWays.h"
#include "features/tournaments/rewards/TournamentResults.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/TournamentGameModeController.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/states/TappedState.h"
#include "ui/views/UIManager.h"

// How a round goes from one state to the next. The events of the match wait in the order of their arrival, until the
// mode asks for the next one and the ball lies still: for example, the next hole has already begun on the server while
// the player still reads the card. Of a shot's events only the latest one of each kind is looked at, since the server
// is never ahead by more than one.
namespace Game {

void TournamentGameModeController::update() {
    if (!round || !golfer || hasEnded) return;
    if (isTimeUp()) return endWithNotice();
    takeMatchEvents();
    if (hasEnded) return;
    goOnWithServer();
    updatePanels();
}

// --- what the server says of the match

// Events also wait while the ball flies, except when it hangs in the air: then the ball waits for the server.
void TournamentGameModeController::takeMatchEvents() {
    const auto& events = match().log.events();
    while (nextEvent < events.size() && dynamic_cast<const ShotEvent*>(events[nextEvent].get())) ++nextEvent;
    const Ball& ball = *golfer->ball;
    if (nextEvent >= events.size() || (ball.isBallInMotion() && !ball.flightPaused)) return;
    if (takeMatchEvent(*MatchEventPointer(events[nextEvent]))) ++nextEvent;
}

// Returns false when the event has to wait. After a new subscription the server repeats events; known ones are skipped.
bool TournamentGameModeController::takeMatchEvent(const MatchEvent& event) {
    using enum Awaited;
    if (auto* hole = dynamic_cast<const HoleStartedEvent*>(&event)) {
        const bool isKnown = holeAttempt >= 0 &&
                             std::pair(hole->holeIndex, hole->holeAttempt) <= std::pair(currentHoleIndex, holeAttempt);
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

// --- a hole begins

void TournamentGameModeController::startHole(const HoleStartedEvent& event) {
    const auto* own = event.playerStates.get(match().localUserId);
    currentHoleIndex = event.holeIndex;
    holeAttempt = event.holeAttempt;
    holeGIR = GIRData();
    if (own) holeGIR.tieBreakerScore = own->tiebreakerScore, holeGIR.gir = own->gir;
    practice = event.practice && canUsePracticeMode() ? Practice::Playing : Practice::None;
    GhostBalls::holeGoes();
    awaited = Awaited::LoadedHole;
    const bool isComing = loadedHoleIndex == currentHoleIndex;  // or is there already, after a practice
    if (!isComing) chooseHole(currentHoleIndex);
    eventBus().Publish(PracticeToggleModeEvent(isPractice(), holeAttempt));
    eventBus().Publish(TournamentLoadHole(currentHoleIndex, division().divisionType,
                                          GolfGameSettings::instance()->startingPin, round->stageIndex));
    if (isComing) return;
    if (isLoaded) gameStateMgr->setGameState(*holeLoadingState);
    loadHole();
}

// --- what the server says of the shots

template <class E>
std::shared_ptr<const E> TournamentGameModeController::presentShot(std::shared_ptr<const E> latest,
                                                                   int shotIndex) const {
    return latest && isPresent(*latest) && latest->shotIndex >= shotIndex ? latest : nullptr;
}

void TournamentGameModeController::goOnWithServer() {
    using enum Awaited;
    const ShotEvents& own = match().ownEvents();
    if (awaited == LoadedHole) {
        if (!isHoleThere || !(presentShot(own.shotInputStartedEvent, 0) || isMatchComplete())) return;
        if (isUnheard && !isLoaded) return;
        awaited = Nothing;
        MatchMode::onHoleLoadedComplete(true);
        if (std::exchange(isUnheard, false)) raiseReadyToShow();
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
    eventBus().Publish(PracticeToggleModeEvent(isPractice(), holeAttempt));
}

// Also while the ball hangs in the air.
std::optional<MatchMode::Wait> TournamentGameModeController::waitsFor() const {
    constexpr float patience = 20;  // seconds
    const bool isHoleComing = awaited == Awaited::LoadedHole && !isHoleThere;
    const bool isWaiting = awaited != Awaited::Nothing || (golfer && golfer->ball->flightPaused);
    if (!isWaiting || isHoleComing || hasEnded) return std::nullopt;
    return Wait{{int(awaited), currentHoleIndex, shotNumber}, patience};
}

// The tournament's screen leads back into the round, as the server has it. A new start of the game would not.
void TournamentGameModeController::endWait() {
    if (!isLoaded) return MatchMode::endWait();
    hasEnded = true;
    leaveRound(*tournamentInfo, RoundLeft::Waits);
}

// --- from state to state

void TournamentGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    MatchMode::handleGameStateChanged(from, to);
    addDebugDumpItem(EventItem("GameStateChanged: " + (from ? from->text() : "<null>") + " --> " + to.text()));
    if (&to == preAimState.get()) golfer->ball->clearPreviousShot();
    if (&to == ballFlightState.get()) record<TookShotEvent>(shotNumber);
}

void TournamentGameModeController::handleGameStateDone(GameState& state) {
    addDebugDumpItem(EventItem("GameStateDone: " + state.text()));
    if (hasEnded) return;
    if (&state == preAimState.get()) {
        awaited = Awaited::Timer;
        const std::array shot{currentHoleIndex, holeAttempt, shotNumber};
        if (std::exchange(readyFor, shot) != shot) sendReady();
    } else if (&state == ballFlightState.get()) {
        endShot();
    } else if (&state == flybyState.get()) {
        record<FlyByCompleteEvent>(shotNumber);
        sayReady();
    } else if (&state == waitForGameCompleteState.get()) {
        gotoHoleCompleteState();
    } else if (&state == holeCompleteState.get()) {
        playSoundsOfHole();
        awaited = Awaited::Hole;
    } else {
        MatchMode::handleGameStateDone(state);
    }
}

// --- a shot has ended

void TournamentGameModeController::endShot() {
    sendAnalyticsEndOfShotData(match().matchInfo->id,
                               report.endOfShot(*golfer->ball, shotNumber, currentHoleIndex, isPractice()));
    shotIsOver(shotNumber - 1);
    awaited = Awaited::Verdict;
    if (!presentShot(match().ownEvents().shotInputCompleteEvent, shotNumber - 1))
        gameStateMgr->setGameState(*waitForShotConfirmationState);
}

void TournamentGameModeController::playAgain(int shotIndex) {
    updateShots(shotIndex);
    awaited = Awaited::Shot;  // which is open already
}

void TournamentGameModeController::judgeShot() {
    const bool isHoled = golfer->ball->shotResultsData->isBallInCup;
    const bool isHoleOver = isHoled || shotNumber >= match().matchInfo->maxAllowedShots;
    if (isHoled && !isPractice() && currentHoleIndex >= stage().numHoles() - 1) isLastHoled = true;
    awaited = isHoleOver ? Awaited::HoleEnd : Awaited::Shot;
}

void TournamentGameModeController::completeHole(const HoleCompleteEvent& event) {
    if (isPractice()) return endPractice(event);
    const auto* player = match().matchInfo->getPlayer(match().localUserId);
    eventBus().Publish(TournamentHoleCompleteEvent(currentHoleIndex, match().matchInfo->id, match().log.scorecard.get(),
                                                   player ? player->masteryPinTier : std::nullopt,
                                                   division().divisionType, shotNumber, holeAttempt));
    if (featuredPlayer && featuredPlayer->vipPlayer() && !featuredPlayer->isVipComplete())
        gotoWaitForGameCompleteState();
    else
        gotoHoleCompleteState();
}

// --- a practice ends

void TournamentGameModeController::endPractice(const HoleCompleteEvent& event) {
    if (practice == Practice::Leaving) return restartHole(event);
    awaited = Awaited::Nothing;
    eventBus().Publish(TournamentPracticeCompleteEvent(event.holeIndex, shotNumber, holeAttempt));
    UIManager::instance()
        ->openGenericPopup(translate("pins", "practice.stop-message-title"),
                           translate("pins", "practice.stop-message-body"), false, translate("common", "continue"))
        .then(this, [this, event] {
            if (!hasEnded) restartHole(event);
        });
}

void TournamentGameModeController::restartHole(const HoleCompleteEvent& event) {
    practice = Practice::None;
    awaited = Awaited::Hole;
    eventBus().Publish(TournamentHoleRestartEvent(event.holeIndex, shotNumber, holeAttempt));
    eventBus().Publish(PracticeToggleModeEvent(false, holeAttempt));
}

// --- the round ends

// Asked at any moment, even while the ball flies. Only while a hole is loading the answer is no, so that there is
// something to see behind the notice.
bool TournamentGameModeController::isTimeUp() const {
    if (!isLoaded || awaited == Awaited::LoadedHole || isLastHoled) return false;
    const auto* end = dynamic_cast<const StrokePlayMatchCompleteEvent*>(match().log.matchCompleteEvent().get());
    return end && end->finalStatus == FinalMatchStatus::TIME_EXPIRED;
}

// The player has read the notice. If there is no prize, the home screen has nothing more to tell about the end.
static void forgetEndOf(const std::string& tournamentId) {
    const auto& service = getService<TournamentServiceApi>();
    const auto entry = service.getCompletedUserTournamentEntry(tournamentId);
    const auto grant = entry ? service.getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
    if (grant && grant->tournamentRewardDefn.place == 0) TournamentRewardsProcessor::processRewards(grant).ifPossible();
}

// Closes everything that lies over the hole first. If the notice cannot be opened, the round ends without it.
void TournamentGameModeController::endWithNotice() {
    hasEnded = true;
    if (isUnheard) raiseReadyToShow();
    report.end(getFriendlyName(), true);
    addDebugDumpItem(EventItem("MatchExpired: tournamentId=" + tournamentInfo->id));
    gameStateMgr->cancelCurrentGameState();
    updatePanels();
    auto* camera = cameraMgr->CreateSequence<MatchResultsCameraSequence>("Tournament-TimeUpCamera");
    camera->golfer = golfer.get(), camera->ball = golfer->ball;
    cameraMgr->CutToSequence(*camera);
    auto* popups = UIManager::instance()->getUILayer(LayerType::Popups);
    const Promise<> isRead("the notice that time is up");
    const auto& config = *tournamentInfo->config;
    const TournamentTimesUpLoadData notice{.hidePromise = isRead,
                                           .imageUrl = config.imageUrl,
                                           .tournamentId = tournamentInfo->id,
                                           .isTournamentStage = round->stageIndex + 1 < int(config.stages.size()),
                                           .tournamentStageIndex = {}};  // the cut is made later, and told at home
    popups->unloadAndHideAllViews()
        .ifPossible()
        .then(this, [notice] { return loadWindow(tournamentTimesUpModal, notice); })
        .catchError(this, [isRead](const Failure&) { isRead.resolveIfPending(); });
    isRead.then(this, [this] {
        addDebugDumpItem(EventItem("Ended: tournamentId=" + tournamentInfo->id));
        forgetEndOf(tournamentInfo->id);
        goBackToTournamentInfo();
    });
}

void TournamentGameModeController::endRound() {
    hasEnded = true;
    report.end(getFriendlyName(), false);
    goBackToTournamentInfo();
}

void TournamentGameModeController::goBackToTournamentInfo() {
    hasEnded = true;
    if (isChallengeTournament()) return goBackToChallenge(tournamentInfo->connectedChallenge);
    const bool isAllOver = isTimeUp() && round->stageIndex + 1 == int(tournamentInfo->config->stages.size());
    goBackToTournament(tournamentInfo->id, isAllOver ? RoundLeft::TimesUp : RoundLeft::Ended);
}

}
