#include "debug/TestSinglePlayerGameModeController.h"

#include "models/User.h"
#include "physics/ground/WindManager.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/GameModeLoadingState.h"
#include "play/states/IntroFlybyState.h"
#include "play/states/MessageStates.h"
#include "play/states/PreAimState.h"
#include "play/states/PuttingState.h"
#include "play/ui/GameplayLayer.h"
#include "play/ui/WindIndicator.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<TestSinglePlayerGameModeController> testModeClass("TestSinglePlayerGameModeController");

constexpr float windAngle = 200, windSpeed = 0.1f;  // degrees from the hole's north
constexpr Seconds beforeNextRound = 10s;            // after the ball has dropped

// Opened alone, by a developer.
const ViewExample testModeExample("Screens/Gameplay/TestSinglePlayerGameMode", LayerType::Gameplay, [] {
    auto& settings = *GolfGameSettings::instance();
    if (settings.currentCourseAssetName.empty())
        settings.currentCourseAssetName = "heron", settings.currentHoleNumber = 3, settings.currentHolePar = 3;
    return ViewData();
});

}

void TestSinglePlayerGameModeController::describe(Fields<TestSinglePlayerGameModeController>& f) {
    f.inherit<HoleGameMode>();
    f("exitButton", &TestSinglePlayerGameModeController::exitButton);
    f.method("onBack", &TestSinglePlayerGameModeController::onBack);
}

void TestSinglePlayerGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    holeLoadingState = gameStateMgr->createGameState<GameModeLoadingState>(this);
    HoleGameMode::beginLoad(loadPromise, data, restoreState);
    exitButton->setActive(!user || !user->clientSettings || !user->clientSettings->toggleExitUI);
}

void TestSinglePlayerGameModeController::afterLoad() {
    HoleGameMode::afterLoad();
    reset();
    raiseReadyToShow();
}

Promise<> TestSinglePlayerGameModeController::onBackButton() {
    onBack();
    return Promise<>::resolved();
}

void TestSinglePlayerGameModeController::gotoHoleLoadingState() { gameStateMgr->setGameState(*holeLoadingState); }

void TestSinglePlayerGameModeController::reset() {
    wind.emplace();
    wind->setAngle(windAngle, courseMgr->CurrentHole->GetNorth());
    wind->setSpeed(windSpeed);
    if (auto* winds = WindManager::instance()) winds->setWind(wind);
    gear().setCorrectBallAndPublish(golfer->ball->ballId, false);
    shotNumber = 0;
    placeFlag();
    golfer->placeBallOnTee(startingTee(), true);

    preAimState->preShotMessage().reset();
    GameplayLayer::setVisible(true);
    if (!courseMgr->isFlyBySupported()) return gotoPreAimState();
    flybyState->detailsTitle = "TEST SINGLE PLAYER MODE";
    flybyState->detailsSubTitle = "Get your testing on!";
    gameStateMgr->setGameState(*flybyState);
}

void TestSinglePlayerGameModeController::handleGameStateDone(GameState& state) {
    if (&state == preAimState.get()) return gotoAimSwingOrPuttingState();
    if (&state == aimSwingState.get() && aimSwingState->goBackToAimRequested) return goBackToAim();
    if (&state == aimSwingState.get() || &state == puttingState.get()) {
        ++shotNumber;
        return gotoBallFlightState();
    }
    if (&state == ballFlightState.get() && golfer->ball->shotResultsData->isBallInCup) {
        gotoHoleLoadingState();
        callLater(this, beforeNextRound, [this] { loadHole(); }).onRealTime();
        return;
    }
    const bool isBetweenShots = &state == ballFlightState.get() || &state == flybyState.get() ||
                                dynamic_cast<PlaceGolferState*>(&state);
    if (isBetweenShots) gotoPreAimState();
}

void TestSinglePlayerGameModeController::gotoPreAimState() {
    golfer->ball->node().setActive(true);
    setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
    setFlagVisibility(golfer.get());
    GameplayLayer::setVisible(true);
    GolfGameModeBaseDriver::gotoPreAimState();
}

void TestSinglePlayerGameModeController::gotoBallFlightState() {
    if (windIndicator) windIndicator->hide();
    GameplayLayer::setVisible(false);
    GolfGameModeBaseDriver::gotoBallFlightState();
}
}
