#include "features/tutorial/play/TutorialGameModeController.h"

#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/ads/BannerAdsChannel.h"
#include "features/equipment/PlayersGear.h"
#include "features/progression/FtueServiceApi.h"
#include "features/tutorial/play/TutorialStates.h"
#include "physics/course/LoadHoleManager.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/ui/TutorialBox.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<TutorialGameModeController> tutorialModeClass("TutorialGameModeController");

// The wind's angle counts in degrees from the hole's north.
constexpr float windAngle = 200, windSpeed = 0.1f;
constexpr int oneStroke = 1;  // what every shot counts as: each ball that drops is an ace

// Lets a developer open this mode alone.
const ViewExample tutorialExample(tutorialGameMode);

}

void TutorialGameModeController::describe(Fields<TutorialGameModeController>& f) {
    f.inherit<HoleGameMode>();
    f("swingAdvice", &TutorialGameModeController::swingAdvice);
    f("puttAdvice", &TutorialGameModeController::puttAdvice);
}

// --- comes and goes

void TutorialGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    setDefaultInventory(playWithCopy());
    const CourseHoleInfo hole = getService<FtueServiceApi>().getTutorialCourseInfo();
    auto& settings = *GolfGameSettings::instance();
    chooseHole(hole.asset, hole.hole);
    settings.currentHolePar = hole.par;
    settings.startingTee = int(hole.tee);
    settings.startingPin = int(hole.pin);
    BannerAdsChannel::set("ftue");
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    eventBus().Subscribe<GolfersBallSimCompleteEvent>(this, [this](const GolfersBallSimCompleteEvent& event) {
        if (event.golfer == golfer.get() && golfer->isPutting()) adviseOnPutt();
    });
}

void TutorialGameModeController::createGameStates() {
    HoleGameMode::createGameStates();
    tutorialIntroState = gameStateMgr->createGameState<TutorialIntroState>(this);
    tutorialEndState = gameStateMgr->createGameState<TutorialEndState>(this);
}

void TutorialGameModeController::afterLoad() {
    HoleGameMode::afterLoad();
    preAimState->skipUI = true;
    puttingState->setTutorialMode(true);
    aimSwingState->setTutorialMode();
    // Players see their own picture for the first time when the lesson ends. It comes while they play.
    AssetManager::instance()->prefetchTextureIfNeeded(player().profilePicURL);
    reset();
    raiseReadyToShow();
}

void TutorialGameModeController::reset() {
    HoleGameMode::reset();
    wind = windFrom(windAngle, windSpeed);
    gear().beginHole();
    shotNumber = 0;
    placeFlag();
    golfer->placeBallOnTee(startingTee(), true);
    gameStateMgr->setGameState(*tutorialIntroState);
}

// --- from one moment to the next

void TutorialGameModeController::handleGameStateDone(GameState& state) {
    if (&state == tutorialIntroState.get()) return gotoAimSwingOrPuttingState();
    if (&state == ballFlightState.get()) return endShot();
    if (&state == tutorialEndState.get()) return exitTutorial();
    HoleGameMode::handleGameStateDone(state);
}

void TutorialGameModeController::handleGameStateChanged(GameState* from, GameState& to) {
    HoleGameMode::handleGameStateChanged(from, to);
    if (&to == preAimState.get()) golfer->ball->clearPreviousShot();
}

void TutorialGameModeController::gotoPreAimState() {
    initAimer();
    HoleGameMode::gotoPreAimState();
}
void TutorialGameModeController::gotoAimSwingOrPuttingState() {
    initAimer();
    HoleGameMode::gotoAimSwingOrPuttingState();
}
void TutorialGameModeController::gotoAimSwingState(AimSwingSubState) {
    HoleGameMode::gotoAimSwingState(AimSwingSubState::SWING);
}

// Computes the power before the swing begins, so that nobody can let go too early for it.
void TutorialGameModeController::initAimer() {
    setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
    auto& setup = *golfer->shotSetupData;
    setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, golfer->ball->position());
    setFlagVisibility(golfer.get());
}

void TutorialGameModeController::strike() {
    const bool isSwing = gameStateMgr->getCurrentState() == aimSwingState.get();
    HoleGameMode::strike();
    if (isSwing && ballFlightState->shotQuality() == SwingShotType::NORMAL)
        swingAdvice->show();  // it reaches the green all the same
}

void TutorialGameModeController::handleOnBallStopped(Golfer& player) {
    swingAdvice->hide();  // now the result speaks
    raiseShotResultsComplete(*player.ball, determineHoleResult(oneStroke), std::make_shared<TutorialShotData>(),
                             oneStroke);
}

void TutorialGameModeController::endShot() {
    puttAdvice->hide();
    Json::Object report = lies.endShot(*golfer->ball);
    report["SHOT_NUM"] = shotNumber;
    report["HOLE"] = GolfGameSettings::instance()->currentHoleNumber;
    sendAnalyticsEndOfShotData("none", report);
    if (golfer->ball->shotResultsData->isBallInCup) return endHole();
    placeGolferAtPosition(ballPosWhenPutting);
}

void TutorialGameModeController::endHole() {
    auto& stages = getService<FtueServiceApi>();
    if (!stages.hasStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE))  // if this fails, the next start begins here again
        stages.updateStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE).catchError([](const Failure&) { return false; });
    if (stages.hasStage(FtueServiceApi::H2H_STAGE_COMPLETE)) return exitTutorial();
    gameStateMgr->setGameState(*tutorialEndState);
}

void TutorialGameModeController::exitTutorial() {
    gameStateMgr->cancelCurrentGameState();
    FlowManager::instance()->tutorialStageComplete();
}

// --- the answer to a mistake

static std::string adviceOn(const BallSimulation& putt) {
    constexpr float tooFar = 3;                // times the way to the cup
    constexpr float middle = Cup::radius / 2;  // a ball that comes over it drops, unless it is too fast
    const Vec3 toCup = putt.holePos - putt.startPos, rolled = putt.position() - putt.startPos;
    const float far = glm::length(Vec2(toCup.x, toCup.z));
    const float rolledAhead = (rolled.x * toCup.x + rolled.z * toCup.z) / far;
    const float closest = putt.closestDistanceToHole;  // the lip may have thrown it back from there
    if (closest > Cup::outerLip && rolledAhead < far - Cup::outerLip) return translate("game", "tutorial.putt-again");
    if (closest < middle || rolledAhead > far * tooFar) return translate("game", "tutorial.putt-too-hard");
    const bool wasStraight = std::abs(putt.shotSetupData->playerParameters.pushPull) <= Ball::EPSILON;
    return translate("ftue", wasStraight ? "advice.beside" : "advice.needle");
}

// As soon as it is known where the putt will end, which is long before it does.
void TutorialGameModeController::adviseOnPutt() {
    const BallSimulation& putt = *golfer->ball->ballSimulation;
    if (putt.isSunk()) return;
    puttAdvice->setBodyText(adviceOn(putt));
    puttAdvice->onEnterSFXClip = "Golf_UI_FTUE_Negative";
    puttAdvice->show();
}

}
