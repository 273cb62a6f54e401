/*
 * Checks buttons, toggles, sliders and a progress ring by the order of what they report. Events
 * and sounds go into one story, sounds in brackets, and told hands it over and empties it. Sounds
 * are recorded once hear has replaced the player, so a test that wants them calls it first.
 */
#include "ui/theme/UISounds.h"
#include "ui/widgets/ProgressBars.h"
#include "ui/widgets/QorControls.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct ControlsTest : WidgetFixture {
    std::string story;
    Object listener;
    void listen(Event<>& event, std::string name) {
        event.subscribe(&listener, [this, name = std::move(name)] { story += name + " "; });
    }
    void hear() {
        world.part<UISounds>().play = [this](std::string_view name) { story += "(" + std::string(name) + ") "; };
    }
    std::string told() { return std::exchange(story, {}); }
};

}

TEST_F(ControlsTest, APressIsFeltHeardAndTold) {
    hear();
    Node& node = build(R"(
QorButton  at=topLeft size=400,120
  + AudioStateManager  pressSound=down releaseSound=click
  + UIMaterialSwitcher  imagesAndText=face
  Image face  at=fill
)");
    auto& button = *node.get<QorButton>();
    listen(button.onClick, "click");
    button.pointerEvents.onPointerDown.subscribe(&listener, [this](const PointerEvent&) { story += "down "; });
    button.pointerEvents.onPointerClick.subscribe(&listener, [this](const PointerEvent&) { story += "clicked "; });
    const Vec2 place = middle(button.element());
    touch(InputKind::PointerDown, place);
    EXPECT_FLOAT_EQ(node.localScale().x, 0.95f);
    touch(InputKind::PointerUp, place);
    run(0.6);
    EXPECT_FLOAT_EQ(node.localScale().x, 1);
    // At each step the sound comes before the pointer event, and onClick closes the row.
    EXPECT_EQ(told(), "(down) down (click) clicked click ");
    button.SetInteractable(false);
    tap(place);
    EXPECT_EQ(told(), "");
    EXPECT_TRUE(node.child("face")->get<Graphic>()->isGreyed());
    button.SetInteractable(true);
    EXPECT_FALSE(node.child("face")->get<Graphic>()->isGreyed());
    touch(InputKind::PointerDown, place);
    // No time is run before the check, so switching off must itself restore the size.
    node.setActive(false);  // must not stay small
    EXPECT_FLOAT_EQ(node.localScale().x, 1);
}

TEST_F(ControlsTest, AToggleTellsWhateverChangedIt) {
    hear();
    Node& node = build(R"(
QorToggle  at=topLeft size=400,120 isOn=true
  + AudioStateManager  toggleSound=switch
  Image  at=fill
)");
    auto& toggle = *node.get<QorToggle>();
    listen(toggle.isOnEvents.onIsOnTrue, "on");
    listen(toggle.isOnEvents.onIsOnFalse, "off");
    listen(toggle.isOnEvents.onPointerClickIsOnFalse, "clicked off");
    listen(toggle.pointerEvents.onPointerClick, "click");
    run(0.1);
    // Starting out as on is no change, so nothing is told.
    EXPECT_EQ(told(), "");
    tap(middle(toggle.element()));
    EXPECT_EQ(told(), "click (switch) off clicked off ");
    toggle.setOn(true);
    EXPECT_EQ(told(), "(switch) on ");
    // Being switched off this way counts as told: enabling the toggle again has nothing to add.
    toggle.SetIsOnToOffWithoutNotification();
    toggle.setEnabled(false), toggle.setEnabled(true);
    EXPECT_EQ(told(), "");
    // Here the last thing told is still off, so enabling finds a difference and tells on.
    toggle.SetIsOnWithoutNotify(true);
    toggle.setEnabled(false), toggle.setEnabled(true);
    EXPECT_EQ(told(), "on ");  // brought into line, without a sound
}

TEST_F(ControlsTest, ASliderGoesToItsTarget) {
    auto& slider = *build("QorSlider  at=topLeft size=400,96 most=10\n").get<QorSlider>();
    listen(slider.valueTweenSettings.onValueTweenComplete, "there");
    listen(slider.valueTweenSettings.onValueHitMax, "full");
    slider.SetSliderTargetValue(5);
    slider.TweenValue();
    run(0.5);
    // Halfway through a tween of about one second from 0 to 5.
    EXPECT_NEAR(slider.value(), 2.5f, 0.2f);
    run(0.6);
    EXPECT_EQ(told(), "there ");
    slider.SetSliderTargetValue(10);
    slider.TweenValue();
    run(0.3);
    // Setting a value by hand ends the running tween, so neither event comes. The target of 10
    // stays, and the next tween goes there from 1.
    slider.SetValue(1);
    run(1);
    EXPECT_EQ(told(), "");
    slider.TweenValue();
    run(1.1);
    EXPECT_EQ(told(), "there full ");
}

TEST_F(ControlsTest, ARingShowsItsShare) {
    Node& node = build(R"(
Node  at=center size=200,200
  + RadialProgressBar  inProgressColor=mown maxColor=brass
  Image radialFillImage  at=fill fill=clockwise
  Node tipRotationRect  at=center size=10,10
  Label valueLabel  at=center size=fit,fit
)");
    auto& ring = *node.get<RadialProgressBar>();
    listen(ring.tweenSettings.onValueHitMax, "full");
    // Halves are rounded to the even number, so 12.5 gives 12% and 37.5 gives 38%. 150 of 100 is
    // held at 100%, and 350 of 700 is written as it is when no percentage is wanted.
    struct {
        float value;
        int most;
        bool isPercentage;
        const char* text;
        Color color;
    } cases[] = {{37, 100, true, "37%", Palette::mown},    {12.5f, 100, true, "12%", Palette::mown},
                 {37.5f, 100, true, "38%", Palette::mown}, {350, 700, false, "350", Palette::mown},
                 {100, 100, true, "100%", Palette::brass}, {150, 100, true, "100%", Palette::brass}};
    for (auto& each : cases) {
        ring.showAsPercentage = each.isPercentage;
        ring.UpdateProgress(each.value, each.most, false);
        EXPECT_EQ(ring.valueLabel->text(), each.text);
        EXPECT_EQ(ring.radialFillImage->color(), each.color) << each.text;
    }
    // One for 100 and one for 150: a ring that is already full tells again on the next update that
    // fills it.
    EXPECT_EQ(told(), "full full ");
    ring.UpdateProgress(25, 100, false);
    EXPECT_NEAR(ring.tipRotationRect->localAngles().z, 270, 0.01f);  // a quarter, clockwise
    // With true the ring moves there over time, and the event still comes just once.
    ring.UpdateProgress(100, 100, true);
    run(1.1);
    EXPECT_EQ(ring.valueLabel->text(), "100%");
    EXPECT_EQ(told(), "full ");
}
