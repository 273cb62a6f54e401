#pragma once
#include "../account/OnePlayer.h"
#include "PlayedHole.h"
#include "assets/AssetManager.h"
#include "assets/BlueprintPaths.h"
#include "camera/GolfCameraManager.h"
#include "core/events/SubscriptionList.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/AutoPromiseTimer.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "engine/input/Input.h"
#include "features/equipment/BallTemplates.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/WindManager.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/ShotSetupManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// The game data that lies in the project, as if the server had sent it.
struct GivenGameData : GameDataServiceApi {
    GameData data;
    GivenGameData() {
        auto given = std::make_shared<GlobalGameData>(PlayedHole::data());
        given->physicsTuningsData = sampleTuning();
        data = given;
    }
    Promise<GameData> getGlobalGameData(bool) override { return Promise<GameData>::resolved(data); }
    GameData getCachedGlobalGameData() const override { return data; }
    void deletePersistedGameData() override {}
};

// Somebody who practises on one hole: the real mode with all that it stands on, without start, server and menu. On a clock
// driven by hand.
struct PracticeRound {
    // With a screen and something to draw on, for whoever wants to look.
    explicit PracticeRound(std::shared_ptr<Device> device = plainDevice(),
                           std::shared_ptr<GraphicsDevice> graphics = nullptr,
                           std::shared_ptr<Clock> clock = std::make_shared<ManualClock>())
        : world{{.clock = std::move(clock), .device = std::move(device), .usesThreads = false}} {
        if (graphics) world.part<Graphics>().use(std::move(graphics));
        auto& services = managers.add<ServiceLocator>();
        managers.add<EventHub>();
        managers.add<EventBusRef>();
        managers.add<SubscriptionNotifier>();
        managers.add<AutoPromiseTimer>();
        managers.add<AssetManager>();
        auto gameData = std::make_shared<GivenGameData>();
        managers.add<GolfGameSettings>().setPhysicsTuningData(gameData->data->physicsTuningsData);
        auto& inventory = player->user->inventory = std::make_shared<Inventory>(PlayedHole::beginnersBag());
        auto& ball = inventory->balls["basic"] = std::make_shared<InventoryBall>();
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
        Blueprint::load(world, "Scenes/GameScene")->instantiate();
        world.frame();
    }

    // Resolved when the mode is ready to be shown.
    ViewPromise open(const std::string& course, int number, int par) {
        auto& settings = *GolfGameSettings::instance();
        settings.currentCourseAssetName = course;
        settings.currentHoleNumber = number;
        settings.currentHolePar = par;
        return UIManager::instance()->loadViewIntoLayer(BlueprintPaths::TestSinglePlayerGameMode, LayerType::Gameplay);
    }
    void leave() { UIManager::instance()->getUILayer(LayerType::Gameplay)->unloadAndHideCurrentView(); }

    bool runUntil(const std::function<bool()>& isTrue, double atMost = 60) {
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
        return isTrue();
    }
    void run(double seconds) {
        for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) world.frame();
    }

    TestSinglePlayerGameModeController* mode() {
        return dynamic_cast<TestSinglePlayerGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    template <class State>
    State* inState() {
        return dynamic_cast<State*>(GameStateManager::instance()->getCurrentState());
    }

    World world;
    World::Scope scope{world};
    Node& managers = Node::create("managers");
    std::shared_ptr<OnePlayer> player = std::make_shared<OnePlayer>();
};

}
