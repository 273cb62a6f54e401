/*
 * Builds the world a practice mode needs: managers, the services for game data and user, then the
 * game scene. open() names the hole in the settings and loads the mode's window; after that run()
 * and runUntil() step the world frame by frame. Both go by the world's real time, which moves with
 * the clock that was handed in.
 */
#include "PracticeRound.h"

#include "menu/ModeSelectScreenController.h"

namespace Game {

GivenGameData::GivenGameData() {
    // A copy, since PlayedHole::data() is shared and constant, while the tuning is replaced here.
    auto given = std::make_shared<GlobalGameData>(PlayedHole::data());
    given->physicsTuningsData = sampleTuning();
    data = given;
}

PracticeRound::PracticeRound(std::shared_ptr<Device> device, std::shared_ptr<GraphicsDevice> graphics,
                             std::shared_ptr<Clock> clock)
    : world{{.clock = std::move(clock), .device = std::move(device), .usesThreads = false}} {
    if (graphics) world.part<Graphics>().use(std::move(graphics));
    auto& services = managers.add<ServiceLocator>();
    managers.add<EventHub>();
    managers.add<EventBusRef>();
    managers.add<SubscriptionNotifier>();
    managers.add<AutoPromiseTimer>();
    managers.add<AssetManager>();
    auto gameData = std::make_shared<GivenGameData>();
    auto& settings = managers.add<GolfGameSettings>();
    settings.setPhysicsTuningData(gameData->data->physicsTuningsData);
    settings.debugSettings.wind.emplace().setSpeed(0.1f);  // what fingers aim at they reach
    auto& inventory = player->user->inventory = std::make_shared<Inventory>(PlayedHole::beginnersBag());
    auto& ball = inventory->balls["basic"] = std::make_shared<InventoryBall>();
    // The ball's id, its key in the inventory and the bag's choice have to agree, or the selected
    // ball would not be found.
    ball->ballId = inventory->bags[0].selectedBallId = "basic";
    player->user->clientSettings = std::make_shared<GlobalSettings>();
    player->user->h2hUserData = std::make_shared<H2HUserData>();
    services.registerService<GameDataServiceApi>(gameData);
    services.registerService<UserServiceApi>(player);
    managers.add<SimulationManager>();
    managers.add<LoadHoleManager>();
    managers.add<WindManager>();
    managers.add<GameStateManager>();
    managers.add<GameModeManager>();
    managers.add<GolfCameraManager>();
    managers.add<ShotSetupManager>();
    managers.add<BallTemplates>();
    // Comes after the managers and services, so that what the scene creates can find them.
    Blueprint::load(world, "Scenes/GameScene")->instantiate();
    world.frame();
}

ViewPromise PracticeRound::open(const std::string& course, int number, int par) {
    auto& settings = *GolfGameSettings::instance();
    // The hole is set before the window is loaded, so the mode finds it there.
    settings.currentCourseAssetName = course;
    settings.currentHoleNumber = number;
    settings.currentHolePar = par;
    return loadWindow(testSinglePlayerGameMode);
}

void PracticeRound::leave() { UIManager::instance()->getUILayer(LayerType::Gameplay)->unloadAndHideCurrentView(); }

bool PracticeRound::runUntil(const std::function<bool()>& isTrue, double atMost) {
    // Asks before it steps: what is already true costs no frame, and what comes true in the last
    // one still counts.
    for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
    return isTrue();
}

void PracticeRound::run(double seconds) {
    // The small allowance takes up rounding: sixty steps of a sixtieth may add up to a hair less
    // than 1, and run(1) would then step once more.
    for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) world.frame();
}

TestSinglePlayerGameModeController* PracticeRound::mode() {
    // Null when there is no mode or when another kind is running.
    return dynamic_cast<TestSinglePlayerGameModeController*>(GameModeManager::getCurrentGameMode());
}

}
