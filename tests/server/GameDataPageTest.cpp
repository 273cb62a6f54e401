#include "server/GameDataPage.h"

#include "engine/log/Log.h"
#include "net/LocalGame.h"
#include "net/services/GameDataRequest.h"

using namespace Game;

// The client's service against the real page: asked whole, then by its version, then whole again for a damaged copy.
TEST(GameDataPage, AKnownVersionIsNotSentTwice) {
    LogCapture log;
    LocalGame game;
    auto& requests = getService<RequestServiceApi>();
    std::vector<std::string> asked;
    auto start = [&] {
        return std::make_unique<GameDataService>([&](std::optional<std::string> hash) {
            asked.push_back(hash.value_or("none"));
            return fetchGameData(requests)(hash);
        });
    };
    auto load = [&](GameDataService& service) {
        auto promise = service.getGlobalGameData(false);
        EXPECT_TRUE(game.runUntil([&] { return promise.isResolved(); })) << promise.failure().message();
        game.runUntil([&] { return game.world.part<DataFolder>().exists(GameDataFiles::hashFile); }, 5);
        EXPECT_EQ(promise.value()->ballProgressionConfig.size(), gameDataOf(game.server).ballProgressionConfig.size());
    };
    load(*start());
    load(*start());
    game.world.part<DataFolder>().write(GameDataFiles::dataFile, "damaged");
    load(*start());
    const std::string hash = gameDataOf(game.server).shaHash;
    EXPECT_EQ(asked, (std::vector<std::string>{"none", hash, hash, "none"}));
}
