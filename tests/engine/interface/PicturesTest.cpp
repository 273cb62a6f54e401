/*
 * Follows pictures from a file or from memory to the screen: how they share textures, when those
 * are let go, and what is seen while one is still being read. The fixture writes PNG files into a
 * folder that the world under test searches for content. Sprites can know their size before they
 * have a texture, so the tests ask for both apart. The last test counts coloured pixels to tell
 * emoji from plain letters.
 */
#include <gtest/gtest.h>

#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

struct PicturesTest : testing::Test {
    // Two worlds, because the folder has to exist before the settings of the second are made.
    // Declared first, the outer one also outlives it.
    World outer;  // keeps a folder for the pictures
    Folder folder = outer.part<DataFolder>();
    // Without threads, what is read beside the frames does not hang on the speed of the machine,
    // and the tests can count in frames.
    World world{{.contentFolders = {folder.at(""), "content"}, .usesThreads = false}};
    World::Scope scope{world};
    Node& root = Node::create("Canvas");
    Canvas& canvas = root.add<Canvas>();
    GraphicsDevice& device = world.part<Graphics>().device();
    Pictures& pictures = world.part<Pictures>();

    void write(const std::string& name, int width, int height) {
        Image image(width, height);
        for (std::size_t i = 0; i < image.pixels.size(); i += 4) image.pixels[i] = image.pixels[i + 3] = 255;  // red
        folder.write("pictures/" + name + ".png", encodePng(image));
    }
    Picture& show(const std::string& name) {
        Picture& shown = Node::create("Image", &root).add<Picture>();
        shown.setColor({1, 1, 1, 1});
        shown.setSprite(name);
        return shown;
    }
    void frames(int count, float each = FrameTime::fixedStep) {
        // Cleared before each frame, so that what the last one drew cannot pass for what this one
        // draws.
        for (int i = 0; i < count; ++i) device.clear({0, 0, 0, 1}), world.frame(each);
    }
};

}

// The screens of an hour share what one of them needs, and what none shows any more goes.
TEST_F(PicturesTest, WhatNobodyShowsMakesRoom) {
    constexpr int cards = 60;  // more than fit onto one sheet beside the others
    for (int i = 0; i < cards; ++i) write("card-" + std::to_string(i), 300, 200);
    write("coin", 60, 60);
    const Picture& coin = show("coin");
    // Weak, so that this list does not itself keep alive the textures whose end it waits for.
    std::vector<std::weak_ptr<Texture>> used;
    auto inUse = [&] { return std::ranges::count_if(used, [](auto& each) { return !each.expired(); }); };
    for (int screen = 0; screen < 4; ++screen) {
        std::vector<Node*> shown;
        for (int i = 0; i < cards; ++i) {
            Picture& card = show("card-" + std::to_string(i));
            shown.push_back(&card.node());
            const TexturePointer& texture = card.sprite()->texture;
            // Cards on one sheet share its texture, which is noted once. An expired entry locks to
            // null and equals none.
            if (std::ranges::none_of(used, [&](auto& each) { return each.lock() == texture; })) used.push_back(texture);
        }
        // Two on the first screen and no more on the later ones: what the cards before had used
        // has gone or is used again.
        EXPECT_EQ(inUse(), 2) << screen;
        for (Node* card : shown) card->destroy();
        // Long steps of 1 instead of the fixed step, to let enough time pass for unused sheets to
        // go.
        frames(14, 1);
    }
    EXPECT_EQ(inUse(), 1);
    // The first card came onto the sheet of the coin, which is still shown; so that sheet stays
    // and the other one goes.
    EXPECT_FALSE(used.front().expired());
    EXPECT_EQ(coin.sprite()->texture, used.front().lock());
}

TEST_F(PicturesTest, FilesAreDecodedBesideTheFrames) {
    write("card", 400, 300);
    write("torn", 400, 300);
    // The first 200 bytes still hold the head of the PNG with its size, but its pixels break off.
    folder.write("pictures/torn.png", folder.read("pictures/torn.png")->substr(0, 200));
    pictures.areReadBesideFrames = true;
    Picture& card = show("card");
    // Hidden and broken, it must not keep allRead() waiting for ever.
    show("torn").node().setActive(false);
    // The size is there at once, so a layout need not wait for the pixels; the texture comes
    // later.
    EXPECT_EQ(card.sprite()->size, Vec2(400, 300));
    EXPECT_FALSE(card.sprite()->texture);
    const Promise<> all = pictures.allRead();
    EXPECT_TRUE(all.isPending());
    frames(4);
    EXPECT_TRUE(all.isResolved());
    const Image seen = device.read();
    EXPECT_GT(seen.colorAt(seen.width / 2, seen.height / 2).r, 0.9f);
}

// A picture that is too large for one frame comes over several frames, a part in each. It is seen once it is whole.
TEST_F(PicturesTest, WhatComesFromElsewhereIsSeenOnceAllOfItHasCome) {
    // The upper half is red and the lower one green, so that parts that are missing or in the
    // wrong place show.
    const auto photo = std::make_shared<Image>(1600, 1500);
    for (int y = 0; y < photo->height; ++y)
        for (int x = 0; x < photo->width; ++x)
            photo->at(x, y)[y < photo->height / 2 ? 0 : 1] = photo->at(x, y)[3] = 255;
    pictures.areReadBesideFrames = true;
    Picture& shown = show("");
    shown.element().setSize({Extent::fixed(400), Extent::fixed(400)});
    shown.setSprite(pictures.make(photo, 4));
    // Four pixels to a unit: 1600 / 4 = 400 and 1500 / 4 = 375.
    EXPECT_EQ(shown.sprite()->size, Vec2(400, 375));
    const Promise<> all = pictures.allRead();
    int parts = 0;
    // The limit ends the loop when the picture never gets done.
    for (; all.isPending() && parts < 10; ++parts) {
        EXPECT_FALSE(shown.sprite()->texture);
        frames(1);
    }
    EXPECT_GT(parts, 2);
    // The loop ends when the last part is there; this frame draws the picture.
    frames(1);
    const Image seen = device.read();
    // Far enough from the middle, where red meets green, to hit one colour on each side.
    const int off = seen.width / 20;
    EXPECT_GT(seen.colorAt(seen.width / 2, seen.height / 2 - off).r, 0.9f);
    EXPECT_GT(seen.colorAt(seen.width / 2, seen.height / 2 + off).g, 0.9f);
}

TEST_F(PicturesTest, EmojiHaveTheirColours) {
    Label& label = Node::create("Label", &root).add<Label>();
    label.setFont("regular");
    label.setColor({1, 1, 1, 1});
    auto coloured = [&](const std::string& text) {
        label.setText(text);
        frames(3);
        const Image seen = device.read();
        int count = 0;
        for (int y = 0; y < seen.height; ++y)
            for (int x = 0; x < seen.width; ++x) {
                const std::uint8_t* point = seen.at(x, y);
                // White letters on black give greys, whose three channels are about equal. A
                // difference of more than 60 is a colour.
                const auto [low, high] = std::minmax({point[0], point[1], point[2]});
                count += high - low > 60;
            }
        return count;
    };
    EXPECT_EQ(coloured("Par 3"), 0);
    const int one = coloured("Par 3 \U0001F602");
    EXPECT_GT(one, 100);
    // Signs that are written together are one picture: a flag of two letters, a golfer of four.
    EXPECT_LT(coloured("\U0001F3CC\U0001F3FD\u200D\u2640\uFE0F"), one * 2);
    // Two letters drawn as two pictures would colour about twice as much as one emoji.
    EXPECT_LT(coloured("\U0001F1E8\U0001F1ED"), one * 2);
}
