/*
 * Checks how GenericKeyboardController edits one text, either through the device's keyboard or
 * through a text field of the game's own. The fixture replaces the hook that opens the device
 * keyboard and writes each call into one string, so an expectation compares what happened and its
 * order together.
 */
#include "ui/modals/GenericKeyboardController.h"

#include "core/text/Translation.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct KeyboardTest : WidgetFixture {
    struct Phone final : TouchKeyboard {
        explicit Phone(std::string& story) : story(story) {}
        Status status() const override { return Status::visible; }  // slow to go
        std::string text() const override { return "typed"; }
        void hide() override { story += "hidden "; }
        std::string& story;
    };
    std::string story;
    GenericKeyboardController& keyboard = Node::create("keyboard", &root).add<GenericKeyboardController>();

    KeyboardTest() {
        world.part<TouchKeyboards>().open = [this](const std::string& text, int limit) {
            story += "open " + text + " " + std::to_string(limit) + " ";
            return std::make_unique<Phone>(story);
        };
    }
    auto tell() {
        return [this](bool isConfirmed, const std::string& text) { story += (isConfirmed ? "+" : "-") + text + " "; };
    }
};

}

TEST_F(KeyboardTest, IsGoodForOneText) {
    keyboard.EditText("Heron", tell(), {}, 20);
    // A second text is refused within the call with false and an empty text, which tell() writes
    // as "- ".
    keyboard.EditText("Lake", tell());
    run(0.1);
    EXPECT_EQ(story, "open Heron 20 - ");
    keyboard.ForceCancel();
    run(0.1);
    // The phone still reports visible after hide(), so Bay is refused even though Heron's answer
    // has been given.
    keyboard.EditText("Bay", tell());
    EXPECT_EQ(story, "open Heron 20 - hidden -typed - ");
}

TEST_F(KeyboardTest, IsAFieldWhereTheDeviceHasNone) {
    world.part<TouchKeyboards>().open = nullptr;
    world.part<Translation>().translate = [](auto, auto key, auto&) { return key == "ok" ? "Los" : "Halt"; };
    // With a limit of 6, Heron and ses end as Herons.
    keyboard.EditText("Heron", tell(), {}, 6);
    run(0.1);
    world.part<Input>().push({.kind = InputKind::Text, .text = "ses"});
    run(0.1);
    Node& ok = *root.findBelow<TextField>()->node().parent()->child("buttons/ok");
    EXPECT_EQ(ok.findBelow<Label>()->text(), "LOS");
    ok.get<Button>()->click();
    EXPECT_EQ(story, "+Herons ");
}

TEST_F(KeyboardTest, GoesWithItsScreen) {
    keyboard.EditText("Heron", tell());
    run(0.1);
    keyboard.node().destroy();
    run(0.1);
    EXPECT_EQ(story, "open Heron 0 hidden -typed ");
}
