/*
 * Checks which picture a WebImage shows when requests overtake each other, fail or find nothing.
 * Every picture has a width of its own, so shownWidth() tells which one is on the screen. The
 * tests turn the player's frames by hand, which lets them look at the moment between a request and
 * its answer. The last test goes to the SpriteLoadManager directly and checks how it shares out
 * its work.
 */
#include "assets/WebImage.h"

#include "assets/ContentServer.h"
#include "core/Failures.h"
#include "engine/blueprint/Blueprint.h"

using namespace Game;

namespace {

struct WebImageTest : testing::Test {
    WebImageTest() {
        for (int width : {10, 20}) server.folder().write(std::to_string(width) + ".png", encodePng(Image(width, 4)));
    }
    float shownWidth() { return image->image->sprite() ? image->image->sprite()->size.x : 0; }
    std::string urlOf(int width) { return "http://images/content/android/" + std::to_string(width) + ".png"; }

    // The order matters: the player needs the server and its folder, the nodes need the player's
    // open scope, and the Picture is on the node before the WebImage is added.
    ContentServer server;
    World storage;
    ContentPlayer player{server, storage.part<DataFolder>().at("")};
    Node& node = Node::create("portrait");
    Picture& picture = node.add<Picture>();
    WebImage* image = &node.add<WebImage>();
    LogCapture log;
};

}

TEST_F(WebImageTest, OnlyTheLastPictureAskedForIsShown) {
    auto first = image->setImageUrl(urlOf(10));
    auto second = image->setImageUrl(urlOf(20));
    EXPECT_TRUE(image->isFetching());
    ASSERT_TRUE(player.runUntil([&] { return second.isResolved(); }));
    EXPECT_EQ(shownWidth(), 20);
    // Gives the overtaken request time to arrive. Its promise stays pending for good instead of
    // being resolved or rejected.
    for (int i = 0; i < 20; ++i) player.world.frame();
    EXPECT_TRUE(first.isPending());
    EXPECT_EQ(shownWidth(), 20);

    // So does one from the web after a picture that was at hand.
    auto third = image->setImageUrl(urlOf(10));
    image->setTexture(std::make_shared<const Image>(9, 9));
    EXPECT_FALSE(image->isFetching());
    for (int i = 0; i < 20; ++i) player.world.frame();
    EXPECT_EQ(shownWidth(), 9);

    // A sprite that is still being made comes too late, too.
    auto sprite = player.world.part<Pictures>().make(Image(7, 7));
    // The texture still has to be made into a sprite, while the 7 wide one is set at once. Five
    // frames would be enough for the late one to show up as 10.
    image->setTexture(std::make_shared<const Image>(10, 4));
    image->setSprite(sprite);
    for (int i = 0; i < 5; ++i) player.world.frame();
    EXPECT_EQ(shownWidth(), 7);
}

TEST_F(WebImageTest, WithoutAPictureTheDefaultOneStays) {
    image->defaultImage = player.world.part<Pictures>().make(Image(3, 3));
    auto none = image->setImageUrl("");
    // Rejected at once, before any frame has run.
    EXPECT_TRUE(none.isRejected() && none.failure().as<Game::NonFatalException>());
    none.ifPossible();
    auto missing = image->setImageUrl("http://images/content/android/missing.png");
    // A picture that the server lacks still resolves here, with the default one shown. replaceBy()
    // rejects in the same case.
    ASSERT_TRUE(player.runUntil([&] { return missing.isResolved(); }));
    EXPECT_EQ(shownWidth(), 3);
    auto nowhere = image->setImageWithDownloadSupport("none", "none", std::nullopt);
    EXPECT_EQ(nowhere.failure().message(), "Can't find image to download.");
    nowhere.ifPossible();
}

TEST_F(WebImageTest, WhatIsShownStaysUntilAnotherPictureIsThere) {
    image->defaultImage = player.world.part<Pictures>().make(Image(3, 3));
    image->setSprite(player.world.part<Pictures>().make(Image(7, 7)));
    auto missing = image->replaceBy("http://images/content/android/missing.png");
    missing.ifPossible();
    EXPECT_TRUE(player.runUntil([&] { return missing.isRejected(); }));
    // Still 7 and not 3: a failed replacement does not fall back to the default picture.
    EXPECT_EQ(shownWidth(), 7);
    auto found = image->replaceBy(urlOf(20));
    // No frame has run since the call, so the old picture has to be there still.
    EXPECT_EQ(shownWidth(), 7);
    EXPECT_TRUE(player.runUntil([&] { return found.isResolved(); }));
    EXPECT_EQ(shownWidth(), 20);
}

TEST_F(WebImageTest, ABlueprintNamesTheDefaultOne) {
    storage.part<DataFolder>().write("blueprints/Blueprints/Row.blueprint",
                                     "Node\n  Image portrait\n    + WebImage  defaultImage=player-1\n");
    // Has the test's folder for the blueprint and the usual content beside it.
    World world{{.contentFolders = {storage.part<DataFolder>().at(""), "content"}, .usesThreads = false}};
    World::Scope scope(world);
    Node& row = Blueprint::load(world, "Row")->instantiate();
    // Only the name is compared and no frame is run, so it must be set by the time the blueprint
    // is instantiated.
    EXPECT_EQ(row.findBelow<Picture>()->spriteName().path, "player-1");
}

TEST_F(WebImageTest, SourcesTakeTurnsAtTwoSpritesAFrame) {
    auto& manager = *SpriteLoadManager::instance();
    // The two objects serve only as the identities of two sources.
    Object screen, row;
    std::vector<Promise<SpritePointer>> ofScreen, ofRow;
    auto texture = std::make_shared<const Image>(2, 2);
    for (int i = 0; i < 3; ++i) ofScreen.push_back(manager.createSpriteAsync(texture, &screen));
    ofRow.push_back(manager.createSpriteAsync(texture, &row));
    auto done = [](auto& promises) {
        return std::ranges::count_if(promises, [](auto& promise) { return promise.isResolved(); });
    };
    // The first frame makes one sprite for each source, although the screen asked for three before
    // the row asked at all. In the second the row has nothing left, so both places go to the
    // screen, which makes three.
    player.world.frame();
    EXPECT_EQ(done(ofScreen), 1);
    EXPECT_EQ(done(ofRow), 1);
    player.world.frame();
    EXPECT_EQ(done(ofScreen), 3);
}
