/*
 * Runs the start-up routine of the settings against published game data, frame by frame, and reads
 * the tuning back through the settings.
 */
#include "physics/shots/GolfGameSettings.h"

#include <gtest/gtest.h>

#include "core/events/EventHub.h"
#include "models/GameDataServiceApi.h"

using namespace Game;

TEST(GolfGameSettings, StartUpWaitsForTheTuningAndLaterDataReplacesIt) {
    World world;
    World::Scope scope(world);
    Node::create("hub").add<Game::EventHub>();
    // An event without data reaches the settings first; it must neither end the routine nor set a
    // tuning.
    Published<GlobalGameDataEvent> published{[](auto& tell) { tell({}); }};  // before the first login
    auto& settings = Node::create("settings").add<GolfGameSettings>();
    auto step = settings.startRoutine(settings.startupInitializer());
    for (int i = 0; i < 3; ++i) world.frame();
    EXPECT_TRUE(settings.isRunning(step));
    EXPECT_FALSE(settings.physicsTuningData());
    std::shared_ptr<PhysicsTuningData> tuning;
    // The first round ends the routine, the second shows that data published after its end still
    // replaces the tuning.
    for (int i = 0; i < 2; ++i) {
        auto data = std::make_shared<GlobalGameData>();
        data->physicsTuningsData = tuning = std::make_shared<PhysicsTuningData>();
        published.publish({.globalGameData = data});
        world.frame();
        world.frame();
        EXPECT_EQ(settings.physicsTuningData(), tuning);
        EXPECT_FALSE(settings.isRunning(step));
    }
    // A pin of -1 is printed with its sign, hence "pin-1".
    settings.currentCourseAssetName = "whisper", settings.currentHoleNumber = 3, settings.startingPin = -1;
    EXPECT_EQ(GolfGameSettings::getCurrentCourseHoleInfoString(), "[whisper-h3-par0-t0-pin-1]");
}
