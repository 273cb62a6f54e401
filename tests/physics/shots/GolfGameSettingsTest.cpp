#include "physics/shots/GolfGameSettings.h"

#include <gtest/gtest.h>

#include "models/GameDataServiceApi.h"

using namespace Game;

TEST(GolfGameSettings, StartUpWaitsForTheTuningAndLaterDataReplacesIt) {
    struct Publisher : Game::EventHubPublisher<GlobalGameDataEvent> {
        std::vector<GlobalGameDataEvent> generateInitialStateEvents(const GlobalGameDataEvent*) override {
            return {GlobalGameDataEvent(nullptr)};  // before the first login
        }
    } publisher;
    World world;
    World::Scope scope(world);
    auto& hub = Node::create("hub").add<Game::EventHub>();
    auto& published = hub.registerPublisher<GlobalGameDataEvent>(publisher);
    auto& settings = Node::create("settings").add<GolfGameSettings>();
    auto step = settings.startRoutine(settings.startupInitializer());
    for (int i = 0; i < 3; ++i) world.frame();
    EXPECT_TRUE(settings.isRunning(step));
    EXPECT_FALSE(settings.physicsTuningData());
    std::shared_ptr<PhysicsTuningData> tuning;
    for (int i = 0; i < 2; ++i) {
        auto data = std::make_shared<GlobalGameData>();
        data->physicsTuningsData = tuning = std::make_shared<PhysicsTuningData>();
        published.publishEvent(GlobalGameDataEvent(data));
        world.frame();
        world.frame();
        EXPECT_EQ(settings.physicsTuningData(), tuning);
        EXPECT_FALSE(settings.isRunning(step));
    }
    settings.currentCourseAssetName = "whisper", settings.currentHoleNumber = 3, settings.startingPin = -1;
    EXPECT_EQ(GolfGameSettings::getCurrentCourseHoleInfoString(), "[whisper-h3-par0-t0-pin-1]");
}
