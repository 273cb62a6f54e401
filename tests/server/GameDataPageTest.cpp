/*
 * Starts the client three times on one device and tells from its timing notes whether the game
 * data was sent or taken from the cache.
 */
#include "server/GameDataPage.h"

#include "core/time/TimingManager.h"
#include "engine/log/Log.h"
#include "models/GameDataService.h"
#include "net/LocalGame.h"

using namespace Game;

// The client's service against the real page, over three starts on one device.
TEST(GameDataPage, AKnownVersionIsNotSentTwice) {
    LogCapture log;
    LocalGame game;
    auto isSent = [&game] {
        // Clears the notes of the start before, whose cache entry would otherwise count for this
        // one.
        TimingManager::reset();
        auto data = getService<GameDataServiceApi>().getGlobalGameData(false);
        EXPECT_TRUE(game.runUntil([&] { return data.isResolved(); })) << data.failure().message();
        // The next start needs the hash file, which may appear after the data has resolved.
        game.runUntil([&] { return game.world.part<DataFolder>().exists(GameDataFiles::hashFile); }, 5);
        EXPECT_EQ(data.value()->ballProgressionConfig.size(), gameDataOf(game.server).ballProgressionConfig.size());
        return std::ranges::none_of(TimingManager::stop("end")->results, [](auto& moment) {
            return moment.what == "getGlobalGameData - loaded and using cached GlobalGameData";
        });
    };
    EXPECT_TRUE(isSent());
    game.start();
    EXPECT_FALSE(isSent());
    game.start();
    // The hash file still matches, so the client has to notice the damage in the data itself.
    game.world.part<DataFolder>().write(GameDataFiles::dataFile, "damaged");
    EXPECT_TRUE(isSent());
}
