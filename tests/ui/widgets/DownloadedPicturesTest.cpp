/*
 * Loads ball pictures from bundles, and plain ones from an address, and checks which is on show at
 * which moment. Balls supplies the config that marks balls as temporary, the server holds bundles
 * for two of them, and ends moves the player on until a promise settles. Pictures differ in width,
 * so shownWidth tells them apart: 3 is the default, 10 sun and 20 rain.
 */
#include "assets/ContentServer.h"
#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"
#include "ui/widgets/CustomScreenshot.h"
#include "ui/widgets/GolfUIUtil.h"

using namespace Game;

namespace {

// "old" came with the game, "sun" and "rain" are in bundles.
struct Balls : GameDataServiceApi {
    std::shared_ptr<GlobalGameData> data = std::make_shared<GlobalGameData>();
    Balls() {
        for (std::string id : {"old", "sun", "rain"}) {
            auto ball = std::make_shared<BallProgressionItem>();
            // The refill type is what sets sun and rain apart from old in this config; nothing
            // else is filled in.
            if (id != "old") ball->refillType = RefillType::temporary;
            data->ballProgressionConfig[id] = ball;
        }
    }
    Promise<GameData> getGlobalGameData(bool) override { return Promise<GameData>::resolved(data); }
    GameData getCachedGlobalGameData() const override { return data; }
    void deletePersistedGameData() override {}
};

struct DownloadedPicturesTest : testing::Test {
    DownloadedPicturesTest() {
        for (auto [ball, width] : {std::pair<std::string, int>{"sun", 10}, {"rain", 20}})
            server.put("balls/" + ball,
                       {{"pictures/Blueprints/GolfBalls/" + ball + "/Images/ball.png", encodePng(Image(width, 4))}});
        server.release(7);
        player.start();
        Node::create("services").add<ServiceLocator>().registerService<GameDataServiceApi>(std::make_shared<Balls>());
        image.defaultImage = player.world.part<Pictures>().make(Image(3, 3));
        image.loadingImage = Node::create("dots");
    }
    int shownWidth() { return image.image->sprite() ? int(image.image->sprite()->size.x) : 0; }
    template <class T>
    bool ends(const Promise<T>& promise) {
        // False when the player gives up before the promise settles, hence the ASSERT around the
        // calls.
        return player.runUntil([&] { return !promise.isPending(); });
    }

    ContentServer server;
    World storage;
    ContentPlayer player{server, storage.part<DataFolder>().at("")};
    Node& portrait = Node::create("portrait");
    Picture& picture = portrait.add<Picture>();
    WebImage& image = portrait.add<WebImage>();
    LogCapture log;
};

}

TEST_F(DownloadedPicturesTest, ABallIsShownAsSoonAsItIsThere) {
    // A ball the config does not know counts as having its assets, just like one that came with
    // the game.
    for (const char* ball : {"old", "unknown"}) EXPECT_TRUE(GolfUIUtil::hasBallAssets(ball)) << ball;
    EXPECT_FALSE(GolfUIUtil::hasBallAssets("sun"));
    auto sun = GolfUIUtil::loadBallImageSetDefaultOnFail("sun", &image);
    // No frame has been run yet, so the default and the dots have to be there from the call
    // itself.
    EXPECT_EQ(shownWidth(), 3);
    EXPECT_TRUE(image.loadingImage->isActive());
    ASSERT_TRUE(ends(sun));
    EXPECT_EQ(shownWidth(), 10);
    EXPECT_FALSE(image.loadingImage->isActive());
    EXPECT_TRUE(GolfUIUtil::hasBallAssets("sun"));
    EXPECT_EQ(sun.value(), GolfUIUtil::getBallImagePath(false, "sun"));
}

TEST_F(DownloadedPicturesTest, TheBallAskedForLastStays) {
    ASSERT_TRUE(ends(GolfUIUtil::loadBallImageSetDefaultOnFail("sun", &image)));
    server.faults["balls/rain"] = {[](auto&, auto& reply) { reply.response.status = 404; }};
    for (bool isThere : {false, true}) {
        // Rain is asked for first and answers last. Whether it fails or arrives, it must not touch
        // the image: 3 would mean its failure brought back the default, 20 that its picture
        // replaced sun.
        auto rain = GolfUIUtil::loadBallImageSetDefaultOnFail("rain", &image);
        auto sun = GolfUIUtil::loadBallImageSetDefaultOnFail("sun", &image);
        EXPECT_TRUE(sun.isResolved());
        ASSERT_TRUE(ends(rain)) << isThere;
        EXPECT_EQ(shownWidth(), 10) << isThere;
    }
    // A null image is allowed, at least for a ball that came with the game.
    EXPECT_TRUE(GolfUIUtil::loadBallImageSetDefaultOnFail("old", nullptr).isResolved());
}

TEST_F(DownloadedPicturesTest, APictureFromAnAddressOrNone) {
    server.folder().write("shot.png", encodePng(Image(12, 4)));
    auto widthOf = [&](const std::string& name) {
        // Empty means no answer yet, 0 an answer without a texture; runUntil waits for either one.
        std::optional<int> width;
        player.assets->startRoutine(Game::CustomScreenshot::downloadImage(
            "http://images/content/android/" + name,
            [&](const Texture2D& texture) { width = texture ? texture->width : 0; }));
        player.runUntil([&] { return width.has_value(); });
        return width;
    };
    EXPECT_EQ(widthOf("shot.png"), 12);
    EXPECT_EQ(widthOf("missing.png"), 0);
}
