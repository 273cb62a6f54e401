/*
 * Runs what the modes for a single player share: it makes the golfer, loads the hole, prepares
 * shots and clears up. `beginLoad` starts it all, and the load waits on `holeLoadingPromise`,
 * which `onHoleLoadedComplete` settles once `loadHole` and `showHole` are through. `setupShot`
 * then writes the shot setup that wind, aim and the gear events work on. `leave` undoes this once,
 * from `beginUnload` or `destroyed`, whichever comes first.
 */
#include "play/modes/SoloGameMode.h"

#include "app/FatalMessageManager.h"
#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "assets/GameAssetManager.h"
#include "core/CrashManager.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryReferences.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "physics/course/GolfTee.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/WindManager.h"
#include "play/input/FDCAimer.h"
#include "play/input/GolfAimerPositionUtil.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/TargetAimer.h"
#include "play/states/AimSwingState.h"
#include "play/states/PreAimState.h"
#include "play/ui/GameplayLayer.h"
#include "play/ui/WindIndicator.h"
#include "presentation/course/HoleRehearsal.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/effects/Flag.h"

namespace Game {

void SoloGameMode::describe(Fields<SoloGameMode>& f) {
    f.inherit<UIScreen>();
    f.optional("windIndicator", &SoloGameMode::windIndicator);
}

// --- comes and goes

void SoloGameMode::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    makeGolfer();
    // The event tells of other balls as well, so only the golfer's own is passed on.
    Ball::events().onBallStopped.subscribe(this, [this](Ball& ball) {
        if (golfer && golfer->ball == &ball) handleOnBallStopped(ball);
    });
    // Must be there before `loadHole`: a promise that is still set tells `onHoleLoadedComplete`
    // that this is the first hole. Without it the end of the load would call `reset` instead.
    holeLoadingPromise = Promise<>("the hole of " + text());
    addLoadDependency(*holeLoadingPromise);
    loadHole();
    GolfGameModeBaseDriver::beginLoad(loadPromise, data, restoreState);
    followGear();
}

static void requireInventory(const std::shared_ptr<User>& user) {
    if (!user || !user->inventory) throw std::logic_error("Nobody plays without clubs and balls");
}

// Call this before `makeGolfer`, which takes ball, pins and clubs from `user`; a golfer made
// earlier would keep the gear of the original. The inventory is cloned on its own, and its
// references are renewed if the global game data is cached.
Inventory& SoloGameMode::playWithCopy() {
    requireInventory(user);
    user = std::make_shared<User>(*user);
    user->inventory = user->inventory->clone();
    if (auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        updateInventoryReferences(*user->inventory, *gameData);
    return *user->inventory;
}

// Throws if there is no inventory or the selected ball cannot be made. Ball, bag and tee hang
// below the golfer's node.
void SoloGameMode::makeGolfer() {
    golfer = Node::create("golfer").add<Golfer>();
    requireInventory(user);
    const Inventory& inventory = *user->inventory;
    const InventoryBag& bag = inventory.selectedBag();
    golfer->ball = Ball::createBall(bag.selectedBallId, false);
    if (!golfer->ball) throw std::runtime_error("There is no ball to play with");
    golfer->ball->node().setParent(&golfer->node());
    // If the selected ball is not among those owned, the golfer keeps the one made above, without
    // an inventory entry.
    if (auto owned = inventory.balls.find(bag.selectedBallId); owned != inventory.balls.end())
        golfer->setBall(owned->second, true);
    golfer->setPins(bag.selectedPinIds, {inventory.pins.begin(), inventory.pins.end()});
    if (user->h2hUserData) golfer->totalMaxTrophies = user->h2hUserData->getTotalMaxTrophies();
    golfer->clubBag = ClubFactory::createClubBag(inventory, *golfer);
    golfer->clubBag->node().setParent(&golfer->node());
    golfer->tee = Golfer::createDefaultTee();
    if (golfer->tee) golfer->tee->node().setParent(&golfer->node());
}

// Ball, bag and golfer go before the states and cameras that are about them.
void SoloGameMode::leave() {
    // First of all, so that a ball that stops during the clearing up no longer reaches the mode.
    // The checks below are needed because a failed load may have left some of these unmade.
    Ball::events().onBallStopped.unsubscribe(this);
    if (golfer) golfer->cleanup();
    golfer = nullptr;
    GameplayLayer::setVisible(true);
    if (courseMgr) courseMgr->cleanup();
    if (cameraMgr) cameraMgr->reset();
    if (gameStateMgr) gameStateMgr->reset();
}

void SoloGameMode::beginUnload(const ViewPromise& unloadPromise) {
    if (gameStateMgr) gameStateMgr->cancelCurrentGameState();  // a finger may still hold the ball
    // The flag is set before `leave` runs and is not taken back. After an unload, `destroyed`
    // finds it true and skips `leave`; after a failed load, `destroyed` finds it false and does
    // the work.
    if (!std::exchange(hasLeft, true)) leave();
    GolfGameModeBaseDriver::beginUnload(unloadPromise);
}

void SoloGameMode::destroyed() {
    if (!std::exchange(hasLeft, true)) leave();
    GolfGameModeBaseDriver::destroyed();
}

void SoloGameMode::gotoMainMenu() {
    if (auto* flow = FlowManager::instance())  // which tells the player when there is no way back
        flow->loadFrontEndScreen(BlueprintPaths::MainMenuScreen).catchError([](const Failure&) {});
}

// --- the hole

void SoloGameMode::loadHole() {
    // The routine runs on `courseMgr` and may outlast the mode, hence the `Ref` that is checked
    // before use.
    courseMgr->startRoutine(courseMgr->loadHole([self = Ref<SoloGameMode>(this)](bool success) {
        if (!self) return;
        if (success)
            self->startRoutine(self->showHole());
        else
            self->onHoleLoadedComplete(false);
    }));
}

// Its picture comes a little later than the hole itself.
Routine SoloGameMode::showHole() {
    auto* scenery = courseMgr->CurrentHole->node().findBelow<HoleScenery>();
    // With no scenery or no graphics device there is no picture to wait for, and the hole counts
    // as loaded at once. Otherwise the loop ends with a picture or a failure, and only the picture
    // is a success.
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

void SoloGameMode::onHoleLoadedComplete(bool success) {
    // Takes the promise away before it is settled, so that the next hole counts as a later one.
    // Success resolves the first load or resets the mode for a later hole; failure rejects the
    // first load or goes to the main menu.
    const auto first = std::exchange(holeLoadingPromise, std::nullopt);
    if (success) return first ? first->resolve() : reset();
    CrashManager::leaveBreadcrumb("Failed to load hole " + GolfGameSettings::getCurrentCourseHoleInfoString());
    fetchContentAnew();
    if (first)
        first->reject(std::runtime_error("The hole does not load"));
    else
        gotoMainMenu();
}

// --- a shot

void SoloGameMode::setupShot(Lie lie) {
    // Comes before wind and aim, which both read the setup made here. `wind` must have a value by
    // now.
    ShotSetupManager::instance()->setupInitialShot(*golfer, golfer->ball->position(), lie == Lie::checked, false);
    if (windIndicator) windIndicator->node().setActive(true);
    applyWind();
    aimAtSetup();
    preAimState->preShotMessage().reset();
    // A new shot does not return to the camera view that `goBackToAim` saves.
    preAimState->restoreAimingCameraInfo = false;
}

// Needs golfer, shot setup and `wind`. The indicator shows the wind in the golfer's shot setup,
// while flag and `WindManager` get that of the mode. Call it again when ball or pins change.
void SoloGameMode::applyWind() {
    golfer->setEffectiveWind(*wind);
    if (auto* winds = WindManager::instance()) winds->setWind(wind);
    if (windIndicator)
        windIndicator->setWind(*golfer->shotSetupData->wind, golfer->shotSetupData->windIndicatorParameters, false);
    if (auto* flag = Flag::current()) flag->setWind(*wind);
}

void SoloGameMode::aimAtSetup() {
    const Vec3 target = GolfAimerPositionUtil::computePositionOnGround(golfer->shotSetupData->aimPosition);
    if (auto* aimer = TargetAimer::current()) aimer->setPosition(target);
    if (auto* cursor = FDCAimer::current()) cursor->setPosition(target);
}

// The camera view is handed over before the state changes, so that it is there when aiming begins.
// `setupShot` is not called, which is why the shot stays as it was.
void SoloGameMode::goBackToAim() {
    preAimState->preShotMessage().reset();
    preAimState->restoreAimingCameraInfo = true;
    preAimState->aimingCameraInfo = aimSwingState->aimingCameraInfo;
    GolfGameModeBaseDriver::gotoPreAimState();
}

// This class does not count shots: the mode must have set `shotNumber`, from which the result is
// determined. `nullptr` means that the mode adds no data of its own.
void SoloGameMode::handleOnBallStopped(Ball& ball) {
    raiseShotResultsComplete(ball, determineHoleResult(shotNumber), nullptr, shotNumber);
}

void SoloGameMode::followGear() {
    auto* hub = EventHub::instance();
    hub->subscribe<SelectedGamePlayBallEvent>(this, [this](const SelectedGamePlayBallEvent& event) {
        // Until `wind` is set no shot has been prepared, and `applyWind` could not read it, so the
        // choice is passed over.
        if (!golfer || !wind || !event.inventoryBall) return;
        golfer->setBall(event.inventoryBall, false);
        applyWind();
        if (auto& config = event.inventoryBall->config)
            golfer->shotSetupData->ballParameters.updateBallConfig(event.inventoryBall->ballId, config->corMult);
    });
    hub->subscribe<SelectedGamePlayPinEvent>(this, [this](const SelectedGamePlayPinEvent& event) {
        if (!golfer || !wind) return;
        // An event without a list of pins counts as one with an empty list. The ids are read back
        // from the golfer below, after this update.
        golfer->updatePins(event.selectedInventoryPins.value_or(std::vector<std::shared_ptr<InventoryPin>>()));
        applyWind();
        golfer->shotSetupData->pinParameters.pinIds = golfer->getEquippedPinIds();
    });
}

}
