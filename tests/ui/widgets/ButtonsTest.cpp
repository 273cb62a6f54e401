/*
 * Works buttons, toggles, a folding block and a number field, mostly by simulated touches, and
 * checks what they tell and how they look. Handlers add to strings, lists or counters that the
 * tests compare. A check straight after a tap catches what happens at once, and one after run what
 * needs time.
 */
#include "engine/interface/Group.h"
#include "ui/repertoire/ButtonKinds.h"
#include "ui/repertoire/OpeningParts.h"
#include "ui/repertoire/ShowAndDismiss.h"
#include "ui/widgets/SliderWithInput.h"
#include "ui/widgets/ToggleControllers.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

// Collects four events of a PressEffectButton in heard, in the order they come. take empties it,
// so a comparison covers just the time since the one before.
struct PressEffectTest : WidgetFixture {
    Node& node = build(R"(
SecondaryButton  at=topLeft size=400,120 text="Send"
  + PressEffectButton
)");
    PressEffectButton& button = *node.get<PressEffectButton>();
    std::string heard;

    PressEffectTest() {
        button.onDown.subscribe(&button, [this] { heard += "down "; });
        button.onPress.subscribe(&button, [this](auto*) { heard += "press "; });
        button.onRelease.subscribe(&button, [this] { heard += "release "; });
        button.onClick.subscribe(&button, [this] { heard += "click "; });
    }
    std::string take() { return std::exchange(heard, ""); }
    float scale() { return node.localScale().x; }
};

}

TEST_F(PressEffectTest, ShrinksAndSpringsBack) {
    tap({200, 60});
    EXPECT_EQ(take(), "down press click ");
    EXPECT_LT(scale(), 0.97f);
    run(0.1);
    tap({200, 60});  // begins anew
    EXPECT_LT(scale(), 0.97f);
    run(0.3);
    // The first tap's release never comes, because the second tap began 0.1 later, before the
    // spring-back was done.
    EXPECT_EQ(take(), "down press click release ");
    EXPECT_FLOAT_EQ(scale(), 1);

    // A finger lifted outside gives neither press nor click, and the size is back without waiting.
    touch(InputKind::PointerDown, {200, 60});
    touch(InputKind::PointerUp, {800, 700});  // slid off
    EXPECT_EQ(take(), "down ");
    EXPECT_FLOAT_EQ(scale(), 1);

    // A button that is not interactable still tells press and release, but no down and no click.
    button.setInteractable(false);
    tap({200, 60});
    run(0.3);
    EXPECT_EQ(take(), "press release ");
    // Without the animation the release follows within the tap, with no run in between.
    button.animationEnabled = false;
    tap({200, 60});
    EXPECT_EQ(take(), "press release ");
}

TEST_F(PressEffectTest, CanShrinkAPartAndAnswerAtOnce) {
    button.isImmediate = true;
    button.targetGraphic = Element::on(Node::create("face", &node));
    tap({200, 60});
    // An immediate button tells its release before the click, where the usual one clicks first and
    // releases after the spring-back.
    EXPECT_EQ(take(), "down press release click ");
    EXPECT_EQ(scale(), 1);
    EXPECT_LT(button.targetGraphic->node().localScale().x, 0.97f);
    // Presses with button 1 raise none of the four events, even with a frame of their own for down
    // and up.
    for (auto kind : {InputKind::PointerDown, InputKind::PointerUp}) {
        world.part<Input>().push({.kind = kind, .pointer = 1, .button = 1, .position = {200, 60}});
        world.frame();
    }
    EXPECT_EQ(take(), "");
}

TEST_F(PressEffectTest, ALockedButtonStillDeliversTheClickOfItsPress) {
    auto& lock = node.add<LockButtonOnPress>();
    tap({200, 60});
    EXPECT_EQ(take(), "down press click ");
    run(0.3);
    EXPECT_EQ(take(), "release ");
    // Locked is stricter than not interactable: here even press and release are missing.
    tap({200, 60});
    run(0.3);
    EXPECT_EQ(take(), "");
    lock.setEnabled(true);
    tap({200, 60});
    EXPECT_EQ(take(), "down press click ");
}

TEST_F(WidgetFixture, APlainButtonIsLockedByItsClick) {
    Node& node = build("Button  at=topLeft size=400,120\n  + LockButtonOnPress\n  Image  at=fill\n");
    int clicks = 0;
    node.get<Button>()->onClick.subscribe(&node, [&] { ++clicks; });
    // The lock takes hold with the first click, so the second tap, with no time run between them,
    // is already lost.
    tap({200, 60}), tap({200, 60});
    EXPECT_EQ(clicks, 1);
    node.get<LockButtonOnPress>()->setEnabled(true);
    tap({200, 60});
    EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetFixture, TwoFingersInAFrameCountOnce) {
    Node& node = build("SingleTouchButton  at=topLeft size=400,120\n  Image  at=fill\n");
    int clicks = 0;
    node.get<Button>()->onClick.subscribe(&node, [&] { ++clicks; });
    auto& input = world.part<Input>();
    // Both downs are queued before both ups, at x 100 and 200, and a single frame handles the
    // four.
    for (auto kind : {InputKind::PointerDown, InputKind::PointerUp})
        for (int finger : {1, 2})
            input.push({.kind = kind, .pointer = finger, .position = {100.0f * float(finger), 60}});
    world.frame();
    EXPECT_EQ(clicks, 1);
    tap({200, 60});
    EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetFixture, ATouchAnywhereDismisses) {
    Node& popup = Node::create("popup", &root);
    auto& atOnce = popup.add<DismissOnClick>();
    auto& atEnd = popup.add<DismissOnClickUp>();
    int dismissed = 0, lifted = 0;
    atOnce.onDismiss.subscribe(&atOnce, [&] { ++dismissed, popup.setActive(false); });
    atEnd.onDismiss.subscribe(&atEnd, [&] { ++lifted; });
    touch(InputKind::PointerDown, {5, 5});
    run(0.05);
    EXPECT_EQ(dismissed, 0);
    // The finger is still down: DismissOnClick waits a moment after the touch, more than 0.05, but
    // not for the lift.
    run(0.5);
    EXPECT_EQ(dismissed, 1);
    touch(InputKind::PointerUp, {5, 5});
    popup.setActive(true);
    // Kept out of the second half, or it would switch the popup off again during run(3).
    atOnce.setEnabled(false);
    run(0.1);
    lifted = 0;
    touch(InputKind::PointerDown, {5, 5});
    run(3);
    EXPECT_EQ(lifted, 0);
    touch(InputKind::PointerUp, {5, 5});
    run(0.1);
    EXPECT_EQ(lifted, 1);

    touch(InputKind::PointerDown, {5, 5});  // closed by something else meanwhile
    popup.setActive(false);
    touch(InputKind::PointerUp, {5, 5});
    popup.setActive(true);
    run(0.1);
    // The lift fell while the popup was inactive, and waking up must not make up for it.
    EXPECT_EQ(lifted, 1);
}

TEST_F(WidgetFixture, ButtonsHaveStandardColours) {
    Node& node =
        build("Node  at=center\n  + GameButtonController  buttonColor=NEGATIVE\n  Image bodyImage\n  Image outline\n");
    auto& look = *node.get<Game::GameButtonController>();
    EXPECT_EQ(look.bodyImage->color(), look.negativeColor);
    EXPECT_FALSE(look.outline->node().isActive());
    look.buttonColor = Game::ButtonColor::DISABLED, look.displayOutline = true;
    world.frame();
    EXPECT_EQ(look.bodyImage->color(), look.disabledColor);
    EXPECT_TRUE(look.outline->node().isActive());
    look.buttonColor = Game::ButtonColor(9);
    EXPECT_THROW(look.SetColorAndOutline(), std::out_of_range);
    // A frame applies the colour by itself, as above, so the unknown value must not stay behind to
    // throw there.
    look.buttonColor = Game::ButtonColor::WHITE;
}

TEST_F(WidgetFixture, ASwitchSlidesItsKnob) {
    Node& node = build(R"(
Toggle  at=topLeft
  + OnOffToggleController
)");
    auto& toggle = *node.get<OnOffToggleController>();
    std::vector<bool> told;
    toggle.create([&](bool isOn) { told.push_back(isOn); });
    // Meant for a knob at rest: position and track must agree on one end, so a look taken halfway
    // through the slide fails.
    auto isShownOn = [&] {
        const float left = node.child("ball")->get<Element>()->anchoredPosition().x;
        const float on = node.child("track/on")->get<CanvasGroup>()->alpha();
        EXPECT_TRUE((left > 50 && on == 1) || (left == 0 && on == 0)) << left << " " << on;
        return left > 50;
    };
    world.frame();
    EXPECT_FALSE(isShownOn());
    toggle.setState(true);
    EXPECT_TRUE(isShownOn());
    // setState moves the knob at once and tells nobody, unlike tap and toggle below.
    EXPECT_TRUE(told.empty());
    tap({70, 40});
    EXPECT_EQ(told, std::vector{false});
    run(0.2);
    EXPECT_FALSE(isShownOn());
    toggle.toggle();
    run(0.1);
    tap({70, 40});  // changes its mind on the way
    run(0.2);
    EXPECT_FALSE(isShownOn());
    EXPECT_EQ(told, (std::vector{false, true, false}));
}

TEST_F(WidgetFixture, ABlockFoldsAwayAndOpens) {
    Node& screen = build(R"(
Node  at=topLeft size=600,fit layout=column
  Button toggleButton  size=fill,96
    Label arrow  size=fit,fit
  Node block  size=fill,fit
    + CollapsibleLayout  fullHeight=300 toggleButton=toggleButton
)");
    Element& block = *Element::of(*screen.child("block"));
    Label& arrow = *screen.findBelow<Label>();
    EXPECT_EQ(block.height(), 300);
    EXPECT_EQ(arrow.text(), "↑");
    // The button is 96 high and lies above the block, so the same spot hits it whether the block
    // is open or folded.
    tap({300, 48});
    run(0.3);
    EXPECT_EQ(block.height(), 0);
    EXPECT_EQ(arrow.text(), "↓");
    tap({300, 48});
    run(0.3);
    EXPECT_EQ(block.height(), 300);
    EXPECT_EQ(arrow.text(), "↑");
}

TEST_F(WidgetFixture, AQuickTapLeavesNoButtonSunk) {
    Node& button = build("SecondaryButton  at=topLeft size=400,120 text=\"Send\"\n");
    Element& face = *Element::of(*button.child("face"));
    run(0.05);
    Vec2 rest = middle(face);
    world.part<Input>().push({.kind = InputKind::PointerDown, .pointer = 1, .position = {100, 50}});
    touch(InputKind::PointerUp, {100, 50});
    run(0.5);
    EXPECT_EQ(middle(face), rest);
}

TEST_F(WidgetFixture, ANumberIsWrittenOrSlid) {
    Node& node = build(R"(
Node  at=topLeft size=600,400 layout=column
  + SliderWithInput
  Slider slider  most=100
  TextField input
)");
    auto& both = *node.get<Game::SliderWithInput>();
    auto& field = *node.findBelow<TextField>();
    both.setValue(12.5f);
    EXPECT_EQ(field.text(), "12.5");
    field.focus();
    field.setText("40");
    EXPECT_EQ(both.value(), 12.5f);  // still being written
    field.leave();
    EXPECT_EQ(both.value(), 40);
    field.focus();
    // What is no number is dropped on leaving, and the field goes back to the last value, 40.
    field.setText("4x");
    field.leave();
    EXPECT_EQ(both.value(), 40);
    EXPECT_EQ(field.text(), "40");
}
