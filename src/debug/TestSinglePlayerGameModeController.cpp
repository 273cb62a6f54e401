#include "debug/TestSinglePlayerGameModeController.h"

#include "account/UserServiceApi.h"
#include "app/FatalMessageManager.h"
#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "assets/GameAssetManager.h"
#include "core/services/ServiceLocator.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/WindManager.h"
#include "play/input/FDCAimer.h"
#include "play/input/GolfAimerPositionUtil.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/TargetAimer.h"
#include "play/states/AimSwingState.h"
#include "play/states/BallFlightState.h"
#include "play/states/GameModeLoadingState.h"
#include "play/states/IntroFlybyState.h"
#include "play/states/MessageStates.h"
#include "play/states/PreAimState.h"
#include "play/states/PuttingState.h"
#include "play/ui/GameplayLayer.h"
#include "play/ui/WindIndicator.h"
#include "presentation/course/HoleRehearsal.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/effects/Flag.h"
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

int inRange(int index, std::size_t count) { return std::clamp(index, 0, std::max(0, int(count) - 1)); }

}

void TestSinglePlayerGameModeController::describe(Fields<TestSinglePlayerGameModeController>& f) {
    f.inherit<UIScreen>();
    f.optional("windIndicator", &TestSinglePlayerGameModeController::windIndicator);
    f("exitButton", &TestSinglePlayerGameModeController::exitButton);
    f.method("onBack", &TestSinglePlayerGameModeController::onBack);
}

// --- comes and goes

void TestSinglePlayerGameModeController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                   const ViewData& restoreState) {
    flybyState = gameStateMgr->createGameState<IntroFlybyState>(this);
    holeLoadingState = gameStateMgr->createGameState<GameModeLoadingState>(this);
    makeGolfer();
    Ball::events().onBallStopped.subscribe(this, [this](Ball& ball) { handleOnBallStopped(ball); });
    holeLoadingPromise = Promise<>("the hole of " + text());
    addLoadDependency(*holeLoadingPromise);
    loadHole();
    GolfGameModeBaseDriver::beginLoad(loadPromise, data, restoreState);
    exitButton->setActive(!user || !user->clientSettings || !user->clientSettings->toggleExitUI);
    followGear();
}

void TestSinglePlayerGameModeController::makeGolfer() {
    golfer = Node::create("golfer").add<Golfer>();
    if (!user || !user->inventory) throw std::logic_error("Nobody plays without clubs and balls");
    const Inventory& inventory = *user->inventory;
    const InventoryBag& bag = inventory.selectedBag();
    golfer->ball = Ball::createBall(bag.selectedBallId, false);
    if (!golfer->ball) throw std::runtime_error("There is no ball to play with");
    golfer->ball->node().setParent(&golfer->node());
    if (auto owned = inventory.balls.find(bag.selectedBallId); owned != inventory.balls.end())
        golfer->setBall(owned->second, true);
    golfer->setPins(bag.selectedPinIds, {inventory.pins.begin(), inventory.pins.end()});
    if (user->h2hUserData) golfer->totalMaxTrophies = user->h2hUserData->getTotalMaxTrophies();
    golfer->clubBag = ClubFactory::createClubBag(inventory, *golfer);
    golfer->clubBag->node().setParent(&golfer->node());
    golfer->tee = Golfer::createDefaultTee();
    if (golfer->tee) golfer->tee->node().setParent(&golfer->node());
}

void TestSinglePlayerGameModeController::afterLoad() {
    GolfGameModeBaseDriver::afterLoad();
    reset();
    raiseReadyToShow();
}

// Ball, bag and golfer go before the states and cameras that are about them. When the mode has failed to load, nobody asks
// it to unload.
void TestSinglePlayerGameModeController::leave() {
    if (std::exchange(hasLeft, true)) return;
    Ball::events().onBallStopped.unsubscribe(this);
    if (golfer) golfer->cleanup();
    golfer = nullptr;
    GameplayLayer::setVisible(true);
    if (courseMgr) courseMgr->cleanup();
    if (cameraMgr) cameraMgr->reset();
    if (gameStateMgr) gameStateMgr->reset();
}

void TestSinglePlayerGameModeController::beginUnload(const ViewPromise& unloadPromise) {
    if (gameStateMgr) gameStateMgr->cancelCurrentGameState();  // a finger may still hold the ball
    leave();
    GolfGameModeBaseDriver::beginUnload(unloadPromise);
}

void TestSinglePlayerGameModeController::destroyed() {
    leave();
    GolfGameModeBaseDriver::destroyed();
}

void TestSinglePlayerGameModeController::onBack() {
    if (auto* flow = FlowManager::instance())  // which tells the player when there is no way back
        flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).catchError([](const Failure&) {});
}

Promise<> TestSinglePlayerGameModeController::onBackButton() {
    onBack();
    return Promise<>::resolved();
}

// --- the hole

void TestSinglePlayerGameModeController::loadHole() {
    courseMgr->startRoutine(courseMgr->loadHole([self = Ref<TestSinglePlayerGameModeController>(this)](bool success) {
        if (!self) return;
        if (success) self->startRoutine(self->showHole());
        else self->onHoleLoadedComplete(false);
    }));
}

// Its picture comes a little later than the hole itself.
Routine TestSinglePlayerGameModeController::showHole() {
    auto* scenery = courseMgr->CurrentHole->node().findBelow<HoleScenery>();
    const bool isSeen = scenery && world().part<Graphics>().hasDevice();
    if (isSeen) rehearseHole(world().part<Scenery>());
    while (isSeen && !scenery->picture() && !scenery->hasFailed()) co_await nextFrame();
    onHoleLoadedComplete(!isSeen || scenery->picture());
}

// What has been damaged on the device since it came is fetched anew with the next start, which the player is told.
static void fetchContentAnew() {
    auto* assets = GameAssetManager::instance();
    const auto& settings = *GolfGameSettings::instance();
    const std::string hole =
        LoadHoleManager::constructHolePath(false, settings.currentCourseAssetName, settings.currentHoleNumber);
    if (!assets || !assets->shouldPullFromBundles(hole)) return;
    assets->deleteAssetBundles();
    FatalMessageManager::instance()->showFatalDLCMessage(std::runtime_error("The hole does not load"));
}

void TestSinglePlayerGameModeController::onHoleLoadedComplete(bool success) {
    const auto first = std::exchange(holeLoadingPromise, std::nullopt);
    if (success) return first ? first->resolve() : reset();
    fetchContentAnew();
    if (first) first->reject(std::runtime_error("The hole does not load"));
    else onBack();
}

void TestSinglePlayerGameModeController::gotoHoleLoadingState() { gameStateMgr->setGameState(*holeLoadingState); }

void TestSinglePlayerGameModeController::reset() {
    const Hole& hole = *courseMgr->CurrentHole;
    auto& settings = *GolfGameSettings::instance();
    wind.emplace();
    wind->setAngle(windAngle, hole.GetNorth());
    wind->setSpeed(windSpeed);
    if (auto* winds = WindManager::instance()) winds->setWind(wind);
    setCorrectBallAndPublish(golfer->ball->ballId, false);
    shotNumber = 0;

    settings.startingTee = inRange(settings.startingTee, hole.Tees.size());
    settings.startingPin = inRange(settings.startingPin, hole.Pins.size());
    golfer->placeBallOnTee(hole.Tees.at(std::size_t(settings.startingTee))->position(), true);
    golfer->ball->holePosition = hole.Pins.at(std::size_t(settings.startingPin))->position();
    courseMgr->CurrentHole->PlaceFlagAtPin(settings.startingPin, courseMgr->flag.get());

    preAimState->preShotMessage().reset();
    GameplayLayer::setVisible(true);
    if (!courseMgr->isFlyBySupported()) return gotoPreAimState();
    flybyState->detailsTitle = "TEST SINGLE PLAYER MODE";
    flybyState->detailsSubTitle = "Get your testing on!";
    gameStateMgr->setGameState(*flybyState);
}

// --- the round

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

// The shot stays as it was set up.
void TestSinglePlayerGameModeController::goBackToAim() {
    preAimState->preShotMessage().reset();
    preAimState->restoreAimingCameraInfo = true;
    preAimState->aimingCameraInfo = aimSwingState->aimingCameraInfo;
    GolfGameModeBaseDriver::gotoPreAimState();
}

void TestSinglePlayerGameModeController::gotoPreAimState() {
    golfer->ball->node().setActive(true);
    ShotSetupManager::instance()->setupInitialShot(*golfer, golfer->ball->position(), shotNumber > 0, false);
    if (windIndicator) windIndicator->node().setActive(true);
    applyWind();
    setFlagVisibility(golfer.get());
    aimAtSetup();
    GameplayLayer::setVisible(true);
    preAimState->preShotMessage().reset();
    preAimState->restoreAimingCameraInfo = false;
    GolfGameModeBaseDriver::gotoPreAimState();
}

void TestSinglePlayerGameModeController::gotoBallFlightState() {
    if (windIndicator) windIndicator->hide();
    GameplayLayer::setVisible(false);
    GolfGameModeBaseDriver::gotoBallFlightState();
}

void TestSinglePlayerGameModeController::applyWind() {
    golfer->setEffectiveWind(*wind);
    if (auto* winds = WindManager::instance()) winds->setWind(wind);
    if (windIndicator)
        windIndicator->setWind(*golfer->shotSetupData->wind, golfer->shotSetupData->windIndicatorParameters, false);
    if (auto* flag = Flag::current()) flag->setWind(*wind);
}

void TestSinglePlayerGameModeController::aimAtSetup() {
    const Vec3 target = GolfAimerPositionUtil::computePositionOnGround(golfer->shotSetupData->aimPosition);
    if (auto* aimer = TargetAimer::current()) aimer->setPosition(target);
    if (auto* cursor = FDCAimer::current()) cursor->setPosition(target);
}

void TestSinglePlayerGameModeController::handleOnBallStopped(Ball& ball) {
    if (golfer && golfer->ball == &ball)
        raiseShotResultsComplete(ball, determineHoleResult(shotNumber), nullptr, shotNumber);
}

void TestSinglePlayerGameModeController::followGear() {
    auto* hub = EventHub::instance();
    hub->subscribe<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        if (!golfer || !wind || !event.inventoryBall) return;
        golfer->setBall(event.inventoryBall, false);
        applyWind();
        if (auto& config = event.inventoryBall->config)
            golfer->shotSetupData->ballParameters.updateBallConfig(event.inventoryBall->ballId, config->corMult);
    });
    hub->subscribe<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (!golfer || !wind) return;
        golfer->updatePins(event.selectedInventoryPins.value_or(std::vector<std::shared_ptr<InventoryPin>>()));
        applyWind();
        golfer->shotSetupData->pinParameters.pinIds = golfer->getEquippedPinIds();
    });
}

}
