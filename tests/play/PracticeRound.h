#pragma once
#include "../account/OnePlayer.h"
#include "PlayedHole.h"
#include "assets/AssetManager.h"
#include "camera/GolfCameraManager.h"
#include "core/events/SubscriptionList.h"
#include "core/services/ServiceLocator.h"
#include "core/tasks/TaskManager.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "engine/input/Input.h"
#include "features/equipment/BallTemplates.h"
#include "models/GameDataServiceApi.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/ground/Wind.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/ShotSetupManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// The game data that lies in the project, as if the server had sent it.
struct GivenGameData : GameDataServiceApi {
    GameData data;
    GivenGameData();
    Promise<GameData> getGlobalGameData(bool) override { return Promise<GameData>::resolved(data); }
    GameData getCachedGlobalGameData() const override { return data; }
    void deletePersistedGameData() override {}
};

// Somebody who practises on one hole: the real mode with all that it stands on, without start, server and menu. On a
// clock driven by hand.
struct PracticeRound {
    // With a screen and something to draw on, for tests that want to look.
    explicit PracticeRound(std::shared_ptr<Device> device = plainDevice(),
                           std::shared_ptr<GraphicsDevice> graphics = nullptr,
                           std::shared_ptr<Clock> clock = std::make_shared<ManualClock>());

    // Resolved when the mode is ready to be shown.
    ViewPromise open(const std::string& course, int number, int par);
    void leave();

    bool runUntil(const std::function<bool()>& isTrue, double atMost = 60);
    void run(double seconds);

    TestSinglePlayerGameModeController* mode();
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
