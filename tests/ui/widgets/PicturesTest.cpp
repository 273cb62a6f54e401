/*
 * Checks how pictures are turned into sprites, captioned, saved as screenshots and named in their
 * variants. The sprite tests queue requests and read, frame by frame, which ones were finished, so
 * the share of a frame and the order among sources show in short strings. The other tests look at
 * sizes, single pixels, file names and addresses.
 */
#include "assets/WebImage.h"
#include "core/CoreFixture.h"
#include "engine/interface/Label.h"
#include "engine/interface/Pictures.h"
#include "models/GameDataServiceApi.h"
#include "ui/repertoire/ForTesters.h"
#include "ui/widgets/CustomScreenshot.h"
#include "ui/widgets/GolfUIUtil.h"

using namespace Game;

namespace {

// Makes an opaque square of one colour, with four bytes to a pixel.
Texture2D picture(int size = 4, Color color = Color(1, 1, 1)) {
    auto made = std::make_shared<Image>(size, size);
    for (int i = 0; i < size * size; ++i) {
        std::uint8_t* at = &made->pixels[std::size_t(i) * 4];
        at[0] = std::uint8_t(color.r * 255), at[1] = std::uint8_t(color.g * 255), at[2] = std::uint8_t(color.b * 255),
        at[3] = 255;
    }
    return made;
}

struct SpriteTest : CoreFixture {
    SpriteLoadManager& sprites = manager<SpriteLoadManager>();
    std::string made;
    // Notes the name once the sprite is made, or the name with "!" if that fails. Requests without
    // a source take turns with the others as one more source.
    void ask(const std::string& name, Texture2D texture, const Object* source = nullptr) {
        sprites.createSpriteAsync(std::move(texture), source)
            .then(&managers, [this, name](const SpritePointer&) { made += name; })
            .catchError(&managers, [this, name](const Failure&) { made += name + "!"; });
    }
    // Runs one frame and hands back what it finished, leaving the string empty for the next.
    std::string frame() { return world.frame(), std::exchange(made, ""); }
};

}

TEST_F(SpriteTest, TwoAFrameAndSourcesInTurn) {
    for (auto name : {"1", "2", "3", "4", "5"}) ask(name, picture());
    EXPECT_EQ(frame(), "12");
    EXPECT_EQ(frame(), "34");
    EXPECT_EQ(frame(), "5");

    ask("a", picture(), &managers);
    for (auto name : {"1", "2", "3"}) ask(name, name[0] == '2' ? nullptr : picture());
    EXPECT_EQ(frame(), "a1");
    // The failed request does not use up one of the two places in the frame, so 3 still comes.
    EXPECT_EQ(frame(), "2!3");  // a picture that is gone keeps nobody waiting
    EXPECT_EQ(frame(), "");

    for (auto name : {"a", "b", "c"})
        ask(name, picture(), &managers), ask(name, picture(), &sprites), ask(name, picture());
    std::string order;
    // Nine requests at two a frame take five frames, the last with a single one.
    for (int i = 0; i < 5; ++i) order += frame();
    EXPECT_EQ(order, "aaabbbccc");  // nor does a third source
}

TEST_F(CoreFixture, ACaptionIsWrittenOverAPicture) {
    EXPECT_FALSE(CustomScreenshot::overlayText(nullptr, "x"));
    auto* target = world.part<Graphics>().device().target();
    auto plain = CustomScreenshot::overlayText(picture(300, Color(0, 0, 1)));
    // The device must draw to the same target after the call as before it.
    EXPECT_EQ(world.part<Graphics>().device().target(), target);
    ASSERT_TRUE(plain);
    EXPECT_EQ(plain->width, 300);
    EXPECT_EQ(plain->height, 300);
    // The corners are still blue, so the picture fills the result up to its edges.
    for (int corner : {2, 297}) EXPECT_NEAR(plain->colorAt(corner, corner).b, 1, 0.02f);
    auto written = CustomScreenshot::overlayText(picture(300, Color(0, 0, 1)), "WIND");
    EXPECT_GT(difference(*plain, *written).strongShare, 0.02);
    auto large = CustomScreenshot::overlayText(picture(1500, Color(0, 1, 0)));
    EXPECT_EQ(large->width, 1500);
    EXPECT_NEAR(large->colorAt(3, 1496).g, 1, 0.02f);
}

TEST_F(CoreFixture, TestersKeepNumberedPicturesOfTheScreen) {
    auto& folder = world.part<DataFolder>();
    auto& tool = managers.add<SimpleScreenshot>();
    tool.desktop = folder.at("desktop");
    // Two captures within one frame still get a file and a number each.
    tool.CaptureScreenshot(), tool.CaptureScreenshot();
    world.frame();
    tool.CaptureScreenshot();
    world.frame();
    EXPECT_EQ(folder.inside("desktop/Screenshots").files(),
              (std::vector<std::string>{"screenshot_1.png", "screenshot_2.png", "screenshot_3.png"}));
    auto kept = folder.read("desktop/Screenshots/screenshot_3.png");
    ASSERT_TRUE(kept);
    EXPECT_EQ(decodeImage(*kept).width, world.part<Graphics>().device().width());
}

TEST(TournamentImage, HasVariants) {
    TournamentConfigItem config;
    struct {
        const char *url, *wide;
    } cases[] = {
        {"https://x.test/a/logo.png", "https://x.test/a/logo_wide.png"},
        {"https://x.test/a.png/logo.png", "https://x.test/a_wide.png"},
        {"logo", "_wide"},
    };
    // The name is cut where its ending occurs first, not last, and what follows is dropped.
    // Without an ending nothing of the name is left in front of the variant.
    for (auto& each : cases) {
        config.imageUrl = each.url;
        EXPECT_EQ(GolfUIUtil::getTournamentImage(&config, "wide"), each.wide);
    }
    config.imageUrl = "";
    EXPECT_FALSE(GolfUIUtil::getTournamentImage(&config, "wide"));
    // A missing config is allowed and gives no address.
    EXPECT_FALSE(GolfUIUtil::getTournamentImage(nullptr, "wide"));
}
