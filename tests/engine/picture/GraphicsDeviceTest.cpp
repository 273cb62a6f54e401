/*
 * Draws one triangle into small targets and judges the result by the pixels read back. The fixture
 * gives its tests a fresh 16 by 8 device with that geometry and a program that paints either a
 * tint or a picture. Clearing and drawing go to whatever drawTo chose last, so a test picks its
 * target first and reads last. The final test needs no device and sends an image through PNG and
 * back.
 */
#include "engine/picture/GraphicsDevice.h"

#include <gtest/gtest.h>

namespace engine {

namespace {
constexpr auto flatVertex = R"(
layout(location = 0) in vec2 place;
out vec2 where;
void main() { where = place * 0.5 + 0.5; gl_Position = vec4(place, 0.0, 1.0); })";
constexpr auto flatFragment = R"(
uniform vec4 tint;
uniform sampler2D picture;
in vec2 where;
out vec4 color;
void main() {
#ifdef PICTURE
    color = texture(picture, where);
#else
    color = tint;
#endif
})";
// One triangle reaches past the screen. Its long edge runs from (3, -1) to (-1, 3) through (1, 1),
// so the whole square from -1 to 1 is covered without a seam.
const std::vector<Vec2> wholeScreen{{-1, -1}, {3, -1}, {-1, 3}};
}

struct GraphicsDeviceTest : testing::Test {
    GraphicsDevice device{{16, 8}};
    // The device must stay declared first, since geometry and program are made from it and have to
    // go before it does. One Vec2 takes 8 bytes.
    GeometryPointer screen = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, wholeScreen), 8, {{0, 2}}}});
    ProgramPointer flat = device.program("flat", flatVertex, flatFragment);
};

TEST_F(GraphicsDeviceTest, PlacesCountFromTheTopLeft) {
    auto target = device.target(16, 8);
    device.drawTo(target.get());
    device.clear(Color::rgb(0x000000));
    flat->set("tint", Vec4(1, 0, 0, 0.5f));
    // Half red over black gives 0.5 * 255, rounded to 128. The box covers columns 2 to 5 and rows
    // 1 to 3, so (5, 3) is its last pixel. Counted from the bottom it would cover rows 4 to 6, and
    // (2, 1) would stay black.
    device.draw(*screen, *flat, {.blend = Blend::Normal, .scissor = ScissorBox{2, 1, 4, 3}}, 0, 3);
    Image image = target->read();
    EXPECT_EQ(image.at(2, 1)[0], 128);
    EXPECT_EQ(image.at(5, 3)[0], 128);
    EXPECT_EQ(image.at(6, 3)[0], 0);
    EXPECT_EQ(image.at(5, 4)[0], 0);

    // The window reads as the target does, though its own rows begin at the bottom.
    device.drawTo(nullptr);
    device.clear(Color::rgb(0x000000));
    // It has the same name and sources as the fixture's program, yet the define must lead to the
    // branch that reads the picture.
    auto copy = device.program("flat", flatVertex, flatFragment, {"PICTURE"});
    copy->set("picture", target->color());
    device.draw(*screen, *copy, {}, 0, 3);
    EXPECT_LT(difference(device.read(), image).mean, 0.01);
}

TEST_F(GraphicsDeviceTest, ATargetThatIsGoneIsNoLongerDrawnTo) {
    auto target = device.target(16, 8);
    device.drawTo(target.get());
    target.reset();
    EXPECT_EQ(device.target(), nullptr);
}

TEST_F(GraphicsDeviceTest, AWindowThatIsBeingResizedLeavesFewPicturesBehind) {
    std::vector<std::weak_ptr<RenderTarget>> lent;
    for (int width = 100; width < 140; ++width) {
        // Just a weak pointer is kept, so a target that is still alive afterwards is held by the
        // device. Of 40 sizes, fewer than 8 may be.
        lent.push_back(device.borrow({.width = width, .height = 100}));
        device.show();
    }
    EXPECT_LT(std::ranges::count_if(lent, [](const auto& one) { return !one.expired(); }), 8);
    // The last one serves the next borrower.
    const auto last = lent.back().lock().get();
    EXPECT_EQ(device.borrow({.width = 139, .height = 100}).get(), last);
}

TEST_F(GraphicsDeviceTest, AFaultyShaderSaysWhereItFails) {
    try {
        // The name is not declared, so the fragment stage fails while the vertex stage is fine.
        // The message has to tell the program, the stage and the name.
        device.program("broken", flatVertex, "void main() {\n  nothing = 1;\n}");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find("broken (fragment)"), std::string::npos);
        EXPECT_NE(std::string(error.what()).find("nothing"), std::string::npos);
    }
}

TEST_F(GraphicsDeviceTest, TwoDevicesDrawSideBySide) {
    GraphicsDevice other({4, 4});
    auto theirs = other.target(4, 4), ours = device.target(4, 4);
    other.drawTo(theirs.get());
    device.drawTo(ours.get());
    // The calls alternate on purpose: a device that relied on being the current one would clear
    // the other's target here.
    other.clear(Color::rgb(0xff0000));
    device.clear(Color::rgb(0x0000ff));
    EXPECT_EQ(theirs->read().at(0, 0)[0], 255);
    EXPECT_EQ(ours->read().at(0, 0)[2], 255);
}

TEST(Image, SurvivesItsFileAndRefusesOthers) {
    Image image(3, 2);
    for (std::size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = std::uint8_t(i * 10);
    std::string file = encodePng(image);
    EXPECT_EQ(decodeImage(file).pixels, image.pixels);
    // The picture has 3 * 2 = 6 pixels, one more than the 5 given here.
    EXPECT_THROW(decodeImage(file, 5), std::runtime_error);
    // The PNG signature and header chunk take 33 bytes, so the cut at 40 falls into what follows
    // them.
    EXPECT_THROW(decodeImage(file.substr(0, 40)), std::runtime_error);
    EXPECT_THROW(decodeImage("no picture"), std::runtime_error);
}

}
