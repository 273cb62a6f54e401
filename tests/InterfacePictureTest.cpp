/*
 * Shows blueprints on a small screen and judges them by their pixels or by where an element lies.
 * A Shown has a world and a graphics device of its own, loads one blueprint below a canvas and
 * runs half a second of frames; then a test reads the device, or changes something and runs on.
 * The paths are relative, so the tests must start in the folder that holds content/ and tests/.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/Plan.h"
#include "engine/describe/Json.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

// A blueprint on a screen of half the size, as the kept pictures show it.
struct Shown {
    World world;
    World::Scope scope{world};
    std::shared_ptr<GraphicsDevice> device =
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 540, .height = 960});
    Node* root = nullptr;

    explicit Shown(const std::string& blueprint) {
        world.part<Graphics>().use(device);
        std::ifstream file("content/blueprints/Blueprints/Samples/en.lang");
        auto texts =
            readJson<std::map<std::string, std::string>>(std::string{std::istreambuf_iterator<char>(file), {}});
        // The texts lie in one flat map, so file and key are joined by a dot: "Menu" and "play"
        // look up "Menu.play". The function outlives this constructor and therefore keeps its own
        // copy of the map.
        world.part<TextSource>().find = [texts](std::string_view file,
                                                std::string_view key) -> std::optional<std::string> {
            auto found = texts.find(std::string(file) + "." + std::string(key));
            return found == texts.end() ? std::nullopt : std::optional(found->second);
        };
        Node& canvas = Node::create("Canvas");
        canvas.add<Canvas>();
        root = &Blueprint::load(world, blueprint)->instantiate(&canvas);
        run(0.5f);
    }
    // Runs at least one frame for any time above 0. Each begins on a cleared picture, so what is
    // read afterwards shows the last frame alone.
    void run(float seconds) {
        for (float time = 0; time < seconds; time += FrameTime::fixedStep) {
            device->clear({0, 0, 0, 1});
            world.frame();
        }
    }
};

}

// To renew one after a wanted change: render screen Samples/KitButtons tests/pictures/KitButtons.png --size 540x960
// --seconds 0.5
TEST(InterfacePicture, TheKitLooksAsItWasApproved) {
    for (std::string name : {"KitButtons", "MainMenu"}) {
        std::ifstream file("tests/pictures/" + name + ".png", std::ios::binary);
        Image kept = decodeImage(std::string{std::istreambuf_iterator<char>(file), {}});
        // The Shown is a temporary: it lives until its picture is read, and is gone before the
        // next blueprint is loaded.
        Image now = Shown("Samples/" + name).device->read();
        ImageDifference found = difference(kept, now);
        EXPECT_LT(found.mean, 1.5) << name;
        EXPECT_LT(found.strongShare, 0.01) << name;
        if (testing::Test::HasFailure()) writePng("build/" + name + ".png", now);
    }
}

// A canvas at rest is shown from a kept picture. After a change in one place, it must look as if it were drawn anew.
TEST(InterfacePicture, AMendedCanvasLooksLikeANewOne) {
    Shown shown("Samples/MainMenu");
    Label* changing = nullptr;
    for (Label* label : shown.root->findAllBelow<Label>())
        if (label->text() == "12,450") changing = label;
    ASSERT_TRUE(changing);
    changing->setText("99,451");
    shown.run(0.1f);
    Image mended = shown.device->read();
    // Makes the canvas build its picture from scratch in the next frame, as the measure for the
    // mended one.
    shown.root->findAbove<Canvas>()->structureChanged();
    shown.run(0.01f);
    Image whole = shown.device->read();
    EXPECT_LT(difference(mended, whole).strongShare, 0.0005);
    EXPECT_LT(difference(mended, whole).mean, 0.5);
}

TEST(InterfacePicture, AFlagSinksWhilePressedAndCallsWhoListens) {
    Shown shown("Samples/Leave");
    Button* flag = nullptr;
    // The name alone does not settle it: the wanted button also lies inside of a LayoutGroup.
    for (Button* button : shown.root->findAllBelow<Button>())
        if (button->node().name() == "PrimaryButton" && button->node().findAbove<LayoutGroup>()) flag = button;
    ASSERT_TRUE(flag);
    int clicks = 0;
    flag->onClick.subscribe(flag, [&] { ++clicks; });
    Element& cloth = *Element::of(flag->node().child("flag"));
    float rest = cloth.worldRect().center().y;
    // Input takes pixels, but worldRect() is in units of the canvas, so the place is converted
    // first.
    Vec2 at = flag->node().findAbove<Canvas>()->toPixels(flag->element().worldRect().center());
    shown.world.part<Input>().push({.kind = InputKind::PointerDown, .pointer = 1, .position = at});
    shown.run(0.2f);
    // Here y grows upwards: 12 less is 12 units lower.
    EXPECT_NEAR(cloth.worldRect().center().y, rest - 12, 0.1f);
    shown.world.part<Input>().push({.kind = InputKind::PointerUp, .pointer = 1, .position = at});
    shown.run(0.3f);
    EXPECT_NEAR(cloth.worldRect().center().y, rest, 0.1f);
    EXPECT_EQ(clicks, 1);
}
