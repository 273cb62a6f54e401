#include "features/tournaments/round/TournamentGameModeController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/matches/GhostBalls.h"
#include "features/replay/GameModeEvents.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/tournaments/RoundPanels.h"
#include "features/tournaments/TournamentHoleCompleteState.h"
#include "features/tournaments/TournamentModeEvents.h"
#include "features/tournaments/round/FeaturedPlayer.h"
#include "features/tournaments/round/RoundTerms.h"
#include "features/tournaments/service/RoundRules.h"
#include "models/User.h"
#include "net/services/DivoServiceApi.h"
#include "physics/course/CourseManager.h"
#include "play/states/MessageStates.h"
#include "play/states/TappedState.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/WindIndicator.h"

// A round's holes and shots.
namespace Game {

static const ComponentClass<TournamentGameModeController> tournamentModeClass("TournamentGameModeController");

static constexpr Seconds filmTime = 4s;

TournamentGameModeController::TournamentGameModeController() { holeAttempt = -1; }  // until the first hole has begun
TournamentGameModeController::~TournamentGameModeController() = default;

void TournamentGameModeController::describe(Fields<TournamentGameModeController>& f) {
    using Mode = TournamentGameModeController;
    f.inherit<MatchMode>();
    f("panels", &Mode::panels);
    f.optional("flagIcon", &Mode::flagIcon), f("pauseButton", &Mode::pauseButton);
    f.method("onPracticeButton", &Mode::onPracticeButton);
}

// --- comes and goes

// Loads the hole while the server is still asked where the round stands. Usually the card already names the right hole.
void TournamentGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                             const ViewData& restoreState) {
    tournamentInfo = data.shared<TournamentInfo>();
    if (!tournamentInfo || !tournamentInfo->config) throw std::logic_error("A round belongs to a tournament");
    const auto session = getService<TournamentServiceApi>().getCurrentMatchSession();
    enter(session);
    if (!session->division) throw std::runtime_error("There is no round to play");
    round = session;
    needleSpeed = division().needleSpeed;
    report = RoundReport(round, tournamentInfo);
    GhostBalls::begin(GhostBalls::stayUntilTheyFlyAgain);
    if (const ClubBagItem* lent = lentBagOf(*tournamentInfo)) {
        if (!lent->ballId.empty())
            fillWith(playWithCopy(), *lent);
        else if (!lent->clubItems.empty())
            fillWith(lentClubs.emplace(*user->inventory), *lent);
    }
    const auto& card = match().matchInfo->scorecard;
    const int next = card ? card->getCurrentHoleIndex(match().localUserId) : 0;
    currentHoleIndex = std::clamp(next, 0, std::max(0, stage().numHoles() - 1));
    chooseHole(currentHoleIndex);
    // Begins with the event that started the present hole, and goes on with what has come since.
    const auto& events = match().log.events();
    nextEvent = std::size_t(std::ranges::find(events, match().log.lastHoleStartedEvent()) - events.begin());
    if (nextEvent == events.size()) nextEvent = 0;
    BannerAdsChannel::set("tournament");
    MatchMode::beginLoad(loadPromise, data, restoreState);
    hear<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& event) {
        const DivoConfig* grace = event.configs ? event.configs->get("shotAckGracePeriodSeconds") : nullptr;
        shotAckGracePeriodSeconds = grace ? grace->floatVal : usualGracePeriod;
    });
    hear<InventorySpecialPinsUpdatedEvent>(this, [this](const auto&) { writePanels(); });
    auto& replays = getService<ReplayServiceApi>();
    replays.startRecording(match().localUserId);
    if (isWatched())
        replays.streamRound({user->inventory, golfer->totalMaxTrophies, division().divisionType, round->stageIndex});
    eventBus().Publish(GameModeStartedEvent(match().matchInfo->id));
}

// Asks the schedule, because the copy that the mode was given may be older than the round.
bool TournamentGameModeController::isWatched() const {
    const auto scheduled = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(tournamentInfo->id);
    return scheduled && scheduled->config->featuredUserIds.contains(match().localUserId) &&
           !scheduled->config->spectatorUserIds.empty();
}

std::shared_ptr<const ReplayGameModeData> TournamentGameModeController::getReplayGameModeData() const {
    auto data = std::make_shared<TournamentReplayGameModeData>();
    data->needleSpeed = getArrowSpeedModifier();
    data->tournamentName = tournamentInfo->config->displayName;
    data->logoImageUrl = tournamentInfo->config->imageUrl;
    data->divisionType = division().divisionType;
    return data;
}

void TournamentGameModeController::makeGolfers() {
    if (lentClubs)
        golfer = makeGolfer(*lentClubs, lentClubs->selectedBag(), user->h2hUserData->getTotalMaxTrophies());
    else
        MatchMode::makeGolfers();
    const auto& challenge = tournamentInfo->connectedChallenge;
    if (!challenge || challenge->challengeTournament.featuredUserResults.empty()) return;
    featuredPlayer = std::make_unique<FeaturedPlayer>(challenge, *golfer, [this](Ball& ball, int strokes) {
        raiseShotResultsComplete(ball, determineHoleResult(strokes), nullptr, strokes);
    });
}

void TournamentGameModeController::createGameStates() {
    MatchMode::createGameStates();
    holeCompleteState = gameStateMgr->createGameState<TournamentHoleCompleteState>(this);
    waitForGameCompleteState = gameStateMgr->createGameState<TournamentWaitForGameCompleteState>(this);
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    holeLoadingState = gameStateMgr->createGameState<GameModeLoadingState>(this);
}

// If the round turns out to be over already, the player only sees the loading screen on the way out, unless there is a
// notice to read.
void TournamentGameModeController::afterLoad() {
    MatchMode::afterLoad();
    if (isUnheard) return;  // the player waits behind the picture, and may leave
    reset();
    if (!isMatchComplete() || isTimeUp()) raiseReadyToShow();
}

void TournamentGameModeController::leave() {
    hasEnded = true;
    featuredPlayer = nullptr;
    GhostBalls::end();
    MatchMode::leave();
}

// --- the hole

void TournamentGameModeController::reset() {
    shotNumber = 0;
    shotGIR.reset();
    placeFlag();
    settleGear();
    placeBall();
    if (const auto& next = match().ownEvents().shotInputStartedEvent; next && isPresent(*next)) openShot(*next);
    golfer->shotSetupData->windIndicatorParameters = {
        .angleJitter = stage().windAngleJitter,
        .magnitudeJitter = stage().windSpeedJitter,
        .jitterSeed = seedOf(match().matchInfo->id + "-" + std::to_string(round->stageIndex) + "-" +
                             std::to_string(currentHoleIndex) + "-" + std::to_string(holeAttempt) + "-" +
                             std::to_string(shotNumber))};
    GhostBalls::holeIsThere();
    if (featuredPlayer) featuredPlayer->resetVipPlayer(currentHoleIndex);
    wind = getWindForShot();
    report.startOfHole(getFriendlyName(), *wind);
    const bool isAnew = shotNumber == 0 && holeAttempt <= 0;
    if (isAnew) prepareFilm(filmTime);
    if (isAnew && courseMgr->isFlyBySupported()) return showFilm();
    sayReady();
}

// Puts the ball where the last shot ended. The server remembers that, since the game may have been killed meanwhile.
void TournamentGameModeController::placeBall() {
    const auto& hole = match().log.lastHoleStartedEvent();
    const auto* own = hole && isPresent(*hole) ? hole->playerStates.get(match().localUserId) : nullptr;
    golfer->ball->reset();
    place(*golfer, own && own->lastShotInfo ? &own->lastShotInfo->ballSetupData : nullptr);
}

void TournamentGameModeController::showFilm() {
    const auto& course = stage().holeInfo.at(std::size_t(currentHoleIndex)).configItem;
    record<FlyByStartedEvent>(shotNumber);
    GameplayLayer::setVisible(true);
    showFilmOfHole(tournamentInfo->config->imageUrl, course ? course->getName() : "");
}

void TournamentGameModeController::sayReady() {
    saysReady = std::exchange(isFirstHole, false);
    if (featuredPlayer) featuredPlayer->playVipShot(shotNumber);
    gotoPreAimState();
    eventBus().Publish(TournamentReadyGoEvent());
}

// A hole is only complete once the server has opened its first shot, too. While nothing has been heard of the round,
// the mode does not wait for that: the player could not even leave.
void TournamentGameModeController::onHoleLoadedComplete(bool success) {
    isHoleThere = success;
    isUnheard = !isLoaded && match().log.events().empty();
    if (!success || isUnheard) MatchMode::onHoleLoadedComplete(success);
}

MatchHoleInfo TournamentGameModeController::holeAt(int holeIndex) const {
    const auto& planned = stage().holeInfo.at(std::size_t(holeIndex));
    const auto& holes = match().matchInfo->matchCourseInfo.holes;
    MatchHoleInfo hole = std::size_t(holeIndex) < holes.size() ? holes[std::size_t(holeIndex)] : MatchHoleInfo();
    hole.course = planned.course;
    hole.hole = planned.hole;
    hole.tee = int(division().teeType);
    return hole;
}

std::optional<MatchWindInfo> TournamentGameModeController::nextWind() const {
    const auto told = MatchMode::nextWind();
    if (!told || !isPractice()) return told;
    const int winds = int(holeAt(currentHoleIndex).wind.size());
    return PracticeWind{match().matchInfo->id, holeAttempt, shotNumber % winds}.vary(*told, stage());
}

// --- what the player plays with

static std::optional<TournamentUserData::ActiveMatchData> activeMatchOf(const TournamentInfo& tournament) {
    if (tournament.connectedChallenge) {
        const auto entry = getService<ChallengeServiceApi>().getActiveUserChallengeEntry(tournament.id);
        return entry ? entry->activeMatch : std::nullopt;
    }
    const auto entry = getService<TournamentServiceApi>().getActiveUserTournamentEntry(tournament.id);
    return entry ? entry->activeMatch : std::nullopt;
}

// A ball and pins that were used up for this hole stay in play, even after a break.
void TournamentGameModeController::settleGear() {
    const auto used = activeMatchOf(*tournamentInfo);
    const bool isBallUsed =
        used && used->consumedBallHoleIndex == currentHoleIndex && used->consumedBallAttempt == holeAttempt;
    const bool arePinsUsed = used && used->consumedPinsHoleIndex == currentHoleIndex &&
                             used->consumedPracticePinAttempt.value_or(holeAttempt) == holeAttempt;
    gear().beginHole();
    if (!isBallUsed && !arePinsUsed) return;
    const InventoryBag& bag = user->inventory->selectedBag();
    gear().setCorrectBallAndPublish(isBallUsed ? used->consumedBallId : bag.selectedBallId, true);
    gear().setCorrectPinAndPublish(arePinsUsed ? used->consumedPinIds : bag.selectedPinIds, true);
}

bool TournamentGameModeController::mayChangeClubs() const {
    return !lentClubs && gear().isPlayersOwn() && isUnlockedBySchool(QSchoolUnlock::ClubBag);
}

// --- a shot

// Writes the strokes into the match's card as well: the screen shows the same card that the server completes.
void TournamentGameModeController::updateShots(int shots) {
    shotNumber = shots;
    if (const auto& card = match().log.scorecard)
        if (auto* score = card->find(match().localUserId, currentHoleIndex)) score->strokes = shots;
}

void TournamentGameModeController::strike() {
    updateShots(shotNumber + 1);
    gotoBallFlightState();
}

void TournamentGameModeController::gotoPreAimState() {
    prepareShot();
    determinePreAimStateMessage(shotNumber);
    GameplayLayer::setVisible(true);
    MatchMode::gotoPreAimState();
}

void TournamentGameModeController::determinePreAimStateMessage(int strokes) {
    if (strokes > 0) return MatchMode::determinePreAimStateMessage(strokes);
    using enum PreShotMessage::MessageType;
    preAimState->preShotMessage().messageType = std::exchange(saysReady, false) ? readySetGo : tournamentHoleStart;
}

void TournamentGameModeController::gotoBallFlightState() {
    if (windIndicator) windIndicator->hide();
    GameplayLayer::setVisible(false);
    MatchMode::gotoBallFlightState();
}

// Only scores a shot that reaches the green or the cup.
std::optional<GIRData> TournamentGameModeController::scoreShot() const {
    const auto& points = tournamentInfo->config->tiebreakerPoints;
    if (!points || !reachesGreen()) return std::nullopt;
    const Ball& ball = *golfer->ball;
    Vec3 way = ball.holePosition - ball.ballSimulation->lastState.position;
    way.y = 0;
    const Approach approach{.strokes = shotNumber,
                            .par = GolfGameSettings::instance()->currentHolePar,
                            .isHoled = ball.ballSimulation->isSunk(),
                            .feetToInnerLip = glm::length(way) - Cup::innerLip};
    return approach.score(*points);
}

// Only the first shot that reaches the green is scored. Until the server has confirmed a shot, the ball flies on for a
// moment, and then waits in the air.
void TournamentGameModeController::handleShotComputed() {
    shotGIR = holeGIR.gir == GreenInRegulationType::NONE ? scoreShot() : std::nullopt;
    if (shotGIR) holeGIR = *shotGIR, report.tieBreakerScore = shotGIR->tieBreakerScore;
    Ball& ball = *golfer->ball;
    const auto isReceived = std::make_shared<bool>(false);
    ball.ballFlightPredicate = [this, isReceived, flying = &ball] {  // the ball ends with this mode
        return *isReceived || flying->replayElapsed < shotAckGracePeriodSeconds || shotAckGracePeriodSeconds <= 0;
    };
    sendShot(shotNumber - 1, shotGIR.value_or(GIRData())).then(this, [isReceived] { *isReceived = true; }).orTold();
    if (shotGIR)
        eventBus().Publish(
            GIRShotSetDataEvent(match().localUserId, shotNumber - 1, *shotGIR, currentHoleIndex, holeAttempt));
}

void TournamentGameModeController::handleOnBallStopped(Golfer& player) {
    if (&player != golfer.get() || hasEnded) return;
    const auto data = shotGIR ? std::make_shared<const GIRData>(*shotGIR) : nullptr;
    raiseShotResultsComplete(*golfer->ball, determineHoleResult(shotNumber), data, shotNumber);
}

// --- after a hole: the featured player plays on, then comes the card

void TournamentGameModeController::gotoWaitForGameCompleteState() {
    awaited = Awaited::Nothing;
    featuredPlayer->playToTheEnd();
    waitForGameCompleteState->setGolfer(*golfer);
    waitForGameCompleteState->setWatchData(currentHoleIndex, featuredPlayer->userId(), featuredPlayer->vipPlayer(), 0,
                                           shotNumber);
    gameStateMgr->setGameState(*waitForGameCompleteState);
}

void TournamentGameModeController::gotoHoleCompleteState() {
    awaited = Awaited::Nothing;
    if (featuredPlayer) featuredPlayer->completeHole();  // no ball flies behind the card
    holeCompleteState->setupHoleCompleteStateData(*round, !isPractice());
    holeCompleteState->tournamentInfo = tournamentInfo;
    holeCompleteState->currentHoleIndex = currentHoleIndex;
    holeCompleteState->setGolfer(*golfer);
    playSoundsOfCard();
    gameStateMgr->setGameState(*holeCompleteState);
}

// Without a featured player on the hole there is nothing to see.
void TournamentGameModeController::watchOpponent() {
    if (featuredPlayer && featuredPlayer->vipPlayer()) gotoWaitForGameCompleteState();
}
bool TournamentGameModeController::hasVipCompleteHole() const {
    return !featuredPlayer || featuredPlayer->isVipComplete();
}

}
