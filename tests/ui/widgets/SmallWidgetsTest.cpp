/*
 * Checks small widgets: progress bars, counters, tweened sizes and colours, flip books, tips, page
 * dots, list entries and text colours. The tests mostly build a node from blueprint text, act on
 * its component by call or tap, let simulated time pass with run or world.frame, and then read
 * labels, colours, sizes or alpha. Sounds are checked by putting lambdas into the hooks of
 * UISounds, which note names. The battery test stands apart, with a world, clock and device of its
 * own.
 */
#include "core/text/Translation.h"
#include "engine/blueprint/KeyedTexts.h"
#include "engine/device/Device.h"
#include "engine/interface/Group.h"
#include "ui/lists/ListViewController.h"
#include "ui/modals/SortAndFilterWidget.h"
#include "ui/repertoire/ForTesters.h"
#include "ui/repertoire/LoopingAnimations.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/theme/GameColors.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/LabelWidgets.h"
#include "ui/widgets/ProgressBars.h"
#include "ui/widgets/ToggleControllers.h"
#include "ui/widgets/UIToolTipItem.h"
#include "ui/widgets/UIUtil.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct ProgressTest : WidgetFixture {
    Node& node = build(R"(
AmountBar  at=topLeft size=300,fit
)");
    ProgressBarController& bar = *node.get<ProgressBarController>();
    // Names of the sounds still playing, with a space after each: play appends one and stop takes
    // out the first match, so an empty string means that whatever began has also been stopped.
    std::string heard;  // now
    ProgressTest() {
        world.part<UISounds>().play = [this](std::string_view sound) { heard += std::string(sound) + " "; };
        // The space is part of the search, so that sfx_UI_Toaster_ScoreTick is not found at the
        // beginning of sfx_UI_Toaster_ScoreTickLoop. A name that is not there leaves heard as it
        // is.
        world.part<UISounds>().stop = [this](std::string_view sound) {
            if (auto at = heard.find(std::string(sound) + " "); at != std::string::npos)
                heard.erase(at, sound.size() + 1);
        };
    }
    float width() { return bar.bar->bar->node().isActive() ? bar.bar->bar->width() : 0; }
    const std::string& text() { return bar.progressAmountLabel->text(); }
};

}

TEST_F(ProgressTest, ShowsAmountsAtOnce) {
    // A small amount is drawn 40 wide rather than at its true share of 300: 1 of 100 would be 3,
    // and 1 of 8 would be 37.5. Nothing stays at 0, and 1500 of 1200 is cut both to the full 300
    // and to the text 1,200 / 1,200.
    struct {
        float end, max;
        bool asPercent;
        float width;
        const char* text;
    } cases[] = {
        {1, 100, false, 40, "1 / 100"}, {0, 100, false, 0, "0 / 100"}, {1500, 1200, false, 300, "1,200 / 1,200"},
        {50, 100, true, 150, "50%"},    {1, 8, true, 40, "12.5%"},
    };
    for (auto& each : cases) {
        EXPECT_TRUE(bar.setFillAmount(each.end, each.max, 0, true, Ease::linear, each.asPercent).isResolved());
        EXPECT_FLOAT_EQ(width(), each.width) << each.text;
        EXPECT_EQ(text(), each.text);
    }
    EXPECT_TRUE(bar.setFillAmount(5, 0).isResolved());  // nothing to reach changes nothing
    EXPECT_EQ(text(), "12.5%");
    bar.setFillAmountInstant(5, 0);
    run(0.05);
    EXPECT_EQ(width(), 0);
    // Here just the bar is cut to 300, while the percentage is written uncut.
    bar.setFillAmountInstant(150, 100, true);
    run(0.05);
    EXPECT_EQ(width(), 300);
    EXPECT_EQ(text(), "150%");
}

TEST_F(ProgressTest, RisesAndIsHeard) {
    // The second call takes the place of this one, whose promise is still pending when the bar has
    // come to rest. A caller must not count on it after a newer call.
    auto replaced = bar.setFillAmount(100, 100, 0, false);
    auto done = bar.setFillAmount(50, 100, 0, false, Ease::linear);
    run(0.5);
    // Half a bar takes one second, so after half of that it is a quarter full: 75 of 300.
    EXPECT_NEAR(width(), 75, 4);
    EXPECT_TRUE(done.isPending());
    run(0.55);
    EXPECT_TRUE(done.isResolved());  // half the way takes half the time
    EXPECT_TRUE(replaced.isPending());
    EXPECT_EQ(text(), "50 / 100");
    EXPECT_EQ(heard, "");
    (void)bar.setFillAmount(60, 100, 0, false);
    EXPECT_EQ(heard, "sfx_UI_rewards_meterRise ");
    // As a notification the bar ticks instead: with 10 as third argument, an end of 11.5 gives a
    // single tick and 12 the loop. That heard holds one name each time shows that the sound before
    // it was stopped.
    bar.isNotification = true;
    (void)bar.setFillAmount(11.5f, 100, 10, false);
    run(0.05);
    EXPECT_EQ(heard, "sfx_UI_Toaster_ScoreTick ");
    (void)bar.setFillAmount(12, 100, 10, false);
    run(0.05);
    EXPECT_EQ(heard, "sfx_UI_Toaster_ScoreTickLoop ");
    node.destroy();
    run(0.05);
    EXPECT_EQ(heard, "");  // a toast may close before its bar is full
}

TEST_F(ProgressTest, MayFillAPicture) {
    Node& ring =
        build("Node  size=100,100\n  + ProgressBarController\n  BarLook bar\n    Image filling  at=fill sprite=ball\n");
    auto& filled = *ring.get<ProgressBarController>();
    for (auto [end, share] : {std::pair(25.0f, 0.25f), {300.0f, 1.0f}}) {
        filled.setFillAmountInstant(end, 100);
        EXPECT_EQ(filled.bar->filling->fillAmount(), share);
    }
}

TEST_F(WidgetFixture, NumbersCountUp) {
    Label& label = *build("Label  at=topLeft size=400,60\n").get<Label>();
    auto after = [&](Tween tween) { return tween.finish(), label.text(); };
    EXPECT_EQ(after(UIUtil::tweenBetweenValues(0, 9'999, 1s, label, 6)), "9,999");
    EXPECT_EQ(after(UIUtil::tweenBetweenValues(0, 10'000, 1s, label, 6)), "10K");
    // 3,000,000,001 is more than a signed 32-bit integer holds and has no exact float, so this
    // fails if the end value is squeezed through either on its way to the text.
    EXPECT_EQ(after(UIUtil::tweenBetweenValues(0, 3'000'000'001, 1s, label, "{0} yards")), "3,000,000,001 yards");
    EXPECT_EQ(after(UIUtil::tweenBetweenValuesOrdinal(1, 3, 1s, label, "You are {0}")), "You are 3rd");

    auto& counter = label.node().add<TextCounter>();
    world.frame();
    EXPECT_EQ(label.text(), "You are 3rd");
    counter.setPrefix("+").setAmount(5000);
    run(0.5);
    // These are string comparisons, which work because the numbers in question all have four
    // digits. Half-way to 5,000 the text is near +2,500.
    EXPECT_GT(label.text(), "+2,3");
    EXPECT_LT(label.text(), "+2,6");
    run(0.55);
    EXPECT_EQ(label.text(), "+5,000");
    // A smaller amount is shown after one frame instead of being counted down to.
    counter.setAmount(800);
    world.frame();
    EXPECT_EQ(label.text(), "+800");
}

TEST_F(WidgetFixture, SizesChangeOverTime) {
    Element& bar = *Element::of(build("Node  at=topLeft size=400,60\n"));
    auto row = std::make_shared<ListViewItemData>("Row");
    // Both tweens run for the same second but write to different things, the bar's width and the
    // item's size. At a share s of the way these are 200s and 100s, so the item is the smaller
    // one.
    UIUtil::tweenAnchoredSize(0, 200, 1s, bar, Element::X);
    UIUtil::tweenListItemSize(&bar, 0, 100, 1s, row);
    run(0.5);
    EXPECT_GT(bar.width(), row->size());
    EXPECT_LT(bar.width(), 200);
    run(0.6);
    EXPECT_EQ(bar.extent(), Vec2(200, 60));
    EXPECT_EQ(row->size(), 100);
}

TEST_F(WidgetFixture, ATextSwellsAndSinks) {
    Node& text = build("Label  at=center text=\"Tap\"\n  + TextScaleAnimation\n");
    float least = 2, most = 0, lastSwell = 0, rounds = 0;
    for (int i = 0; i < 420; ++i) {  // seven seconds
        world.frame();
        float scale = text.localScale().x;
        least = std::min(least, scale), most = std::max(most, scale);
        // A swell counts once, as the scale passes 1.1 on its way up, the middle between 1 and
        // 1.2. Frames that stay above it add nothing.
        if (scale > 1.1f && lastSwell <= 1.1f) ++rounds;
        lastSwell = scale;
    }
    EXPECT_NEAR(most, 1.2f, 1e-3f);
    EXPECT_NEAR(least, 1, 1e-3f);
    EXPECT_EQ(rounds, 4);
}

TEST_F(WidgetFixture, ColoursGoRound) {
    Node& node = build("Image  at=topLeft size=60,60\n  + ColorCycle  colorChangeInterval=0.1\n");
    auto& cycle = *node.get<ColorCycle>();
    auto& image = *node.get<Picture>();
    Color red(1, 0, 0), green(0, 1, 0), blue(0, 0, 1), white(1, 1, 1);
    cycle.colors = {red, green, blue};
    cycle.nextColor();
    run(0.15);
    EXPECT_EQ(image.color(), red);
    cycle.nextColor();
    run(0.15);
    EXPECT_EQ(image.color(), green);
    cycle.startAutoCycle();
    EXPECT_TRUE(cycle.isCycling());
    // Starting again while it runs must not hurry the cycle. From green it is nearly blue after
    // 0.1 seconds and well on its way to red after 0.2, one colour per interval.
    cycle.startAutoCycle();
    run(0.1);
    EXPECT_GT(image.color().b, 0.9f);  // the third comes next
    run(0.1);
    EXPECT_GT(image.color().r, 0.7f);
    // During a cycle the new default is merely kept, and the picture turns to it after the stop.
    // At rest, as with red below, it is shown at once.
    cycle.setDefaultColor(white);
    EXPECT_NE(image.color(), white);
    cycle.stopAutoCycle();
    run(0.15);
    EXPECT_EQ(image.color(), white);
    EXPECT_FALSE(cycle.isCycling());
    cycle.setDefaultColor(red);
    EXPECT_EQ(image.color(), red);
}

TEST_F(WidgetFixture, AFlipBookSkipsPagesAfterALongFrame) {
    Node& node = build("Image  at=topLeft size=60,60\n  + SpriteAnimator  frameSeconds=0.03\n");
    auto& book = *node.get<SpriteAnimator>();
    book.sprites = {{"icons/flag"}, {"icons/close"}, {"icons/back"}, {"icons/golf"}};
    // 0.075 seconds are two and a half pages of 0.03, so page 1 is passed over and 0.015 seconds
    // are left. With the next 0.016 that makes 0.031, enough for page 3.
    world.frame(0.075f);
    EXPECT_EQ(book.frame(), 2);
    world.frame(0.016f);  // with the half page that was left
    EXPECT_EQ(book.frame(), 3);
    // Without loop the book stays on its last page, and the time spent there is not saved up: once
    // loop is set, 0.031 seconds turn one page, from 3 to 0, where some 0.23 would have turned
    // seven.
    run(0.2);
    EXPECT_EQ(book.frame(), 3);
    book.loop = true;
    world.frame(0.031f);
    EXPECT_EQ(book.frame(), 0);
    EXPECT_EQ(node.get<Picture>()->sprite()->path, "icons/flag");
}

TEST_F(WidgetFixture, ThingsTurnAndStayUpright) {
    Node& wheel = build("Node  at=center size=100,100\n  + RectSpinner\n  Node  at=fill\n    + ZeroRotation\n");
    // A quarter in 1.5 seconds means six for a whole turn. The child is turned back against its
    // parent, so its own up stays on y.
    run(1.5);
    EXPECT_NEAR(wheel.up().x, 1, 0.05f);  // a quarter, clockwise
    EXPECT_NEAR(wheel.children()[0]->up().y, 1, 0.03f);

    Node& card = build("Node  at=center size=100,100\n  + CardBackDisplay\n  Node cardFront\n  Node cardBack\n");
    for (auto [angle, isBack] : {std::pair(0.0f, false), {80.0f, false}, {100.0f, true}, {180.0f, true}}) {
        card.setLocalAngles({0, angle, 0});
        world.frame();
        EXPECT_EQ(card.child("cardBack")->isActive(), isBack) << angle;
        EXPECT_EQ(card.child("cardFront")->isActive(), !isBack) << angle;
    }
}

TEST_F(WidgetFixture, ATipClosesWithTheNextTouchOnceItIsOpen) {
    Node& node = build("Node  at=center size=300,100\n  + UIToolTipItem\n  Label toolTipTextLabel  at=fill\n");
    auto& tip = *node.get<UIToolTipItem>();
    auto& group = *node.get<CanvasGroup>();
    EXPECT_EQ(group.alpha(), 0);
    EXPECT_EQ(world.part<PointerInput>().nodeAt(middle(Element::on(node))), nullptr)
        << "it lies over what can be tapped";
    Node& anchor = build("Node  at=topLeft size=10,10\n");
    tip.setData("Wind", &anchor);
    tap({5, 5});  // still opening
    run(0.5);
    EXPECT_EQ(group.alpha(), 1);
    EXPECT_EQ(node.localScale().x, 1);
    EXPECT_EQ(node.position(), anchor.position());
    tap({5, 5});
    run(0.3);
    EXPECT_EQ(group.alpha(), 0);
    // New data for a tip that is still appearing starts the opening over from alpha 0.
    tip.setData("Wind", &anchor);
    run(0.15);  // another one while it appears
    tip.setData("Power", &anchor);
    world.frame();
    EXPECT_EQ(group.alpha(), 0);
}

TEST_F(WidgetFixture, PagesHaveDots) {
    Node& node = build(R"(
Node  at=topLeft size=400,100
  + SelectPageSlot
  Label pageLabel  at=top
  Node pageIndicators  at=bottom size=fit,32 layout=row

Face pageIndicator  size=32,32
)");
    auto& pages = *node.get<SelectPageSlot>();
    pages.setData(0, 5);
    // Pages count from 0, so page 2 of 3 reads 3 / 3. The five dots of the first call are kept and
    // the two left over are switched off, hence still five children.
    pages.setData(2, 3);
    EXPECT_EQ(pages.pageLabel->text(), "3 / 3");
    auto dots = pages.pageIndicators->children();
    ASSERT_EQ(dots.size(), 5u);
    for (std::size_t i = 0; i < 5; ++i) EXPECT_EQ(dots[i]->isActive(), i < 3);
    EXPECT_EQ(dots[2]->get<Graphic>()->color(), pages.currentPageColor);
    EXPECT_EQ(dots[0]->get<Graphic>()->color(), pages.otherPageColor);
}

TEST_F(WidgetFixture, OneEntryOfAListIsChosen) {
    Node& node = build("Toggle toggle  at=topLeft\n  + GeneralSelectionToggleController  \n  Label nameLabel\n");
    auto& entry = *node.get<GeneralSelectionToggleController>();
    int chosen = 0;
    std::string heard;
    world.part<UISounds>().play = [&](std::string_view sound) { heard += sound; };
    // Setting the data again must replace the callback, not add a second one, or a single tap
    // would count 2.
    for (int again : {1, 2}) (void)again, entry.setData("Windy", "windy", false, [&](auto&) { ++chosen; });
    tap({60, 40});
    EXPECT_EQ(chosen, 1);
    EXPECT_TRUE(entry.isOn());
    tap({60, 40});
    EXPECT_EQ(chosen, 1);
    EXPECT_EQ(heard, "UI_LanguageSwitch");
    // A name other than its own turns the entry off without calling back, after which a tap can
    // choose it again.
    entry.updateUI("calm");
    EXPECT_FALSE(entry.isOn());
    tap({60, 40});
    EXPECT_EQ(chosen, 2);
}

namespace {
struct TestBattery : Device {
    float level = -1;
    float batteryLevel() const override { return level; }
};
}

TEST(BatteryMonitorTest, TellsHowLongItLasts) {
    auto device = std::make_shared<TestBattery>();
    World world{{.clock = std::make_shared<ManualClock>(), .device = device}};
    World::Scope scope(world);
    Node& node = Node::create("battery");
    auto& label = node.add<Label>();
    auto& monitor = node.add<BatteryMonitor>();
    auto run = [&](int frames) {
        while (frames--) world.frame();
    };
    run(40);
    EXPECT_EQ(label.text(), "Battery status not supported on device");
    device->level = 0.5f;
    monitor.startTracking();
    run(40);
    EXPECT_NE(label.text().find("50.0% (down 0.0%)"), std::string::npos) << label.text();
    EXPECT_NE(label.text().find("DRAIN RATE: ---%"), std::string::npos) << label.text();
    monitor.startTracking();
    // Set after startTracking, so that the drop is counted from 0.5. A tenth in 10 seconds gives
    // 100 seconds for a full battery, and 100 / 3600 is 0.028 hours, written as 0.03.
    device->level = 0.4f;
    run(600);  // a tenth in ten seconds
    EXPECT_NE(label.text().find("LIFETIME FROM FULL: 0.03 hrs"), std::string::npos) << label.text();
}

TEST_F(WidgetFixture, PlacesWonAndLost) {
    Label& label = *build("Label  at=center\n  + PlacementChangeTextController\n").get<Label>();
    auto& change = *label.node().get<PlacementChangeTextController>();
    // No score takes the positive colour too. A loss is told by arrow and colour, so -3 is written
    // without its minus.
    struct {
        std::optional<int> score;
        const char* text;
        Color color;
    } cases[] = {
        {{}, "--", GameColors::positivePlacement},
        {4, "<sprite name=\"arrowUp\" tint=1> 4", GameColors::positivePlacement},
        {-3, "<sprite name=\"arrowDown\" tint=1> 3", GameColors::negativePlacement},
    };
    for (auto& each : cases) {
        change.setItemDefn(each.score);
        EXPECT_EQ(label.text(), each.text);
        EXPECT_EQ(label.color(), each.color);
    }
}

TEST_F(WidgetFixture, ColoursHaveNames) {
    EXPECT_FALSE(GameColors::getThemeByName("gold").borderColor == GameColors::getThemeByName("silver").borderColor);
    EXPECT_EQ(GameColors::getThemeByName("nobody").backgroundColor, Color(0, 0, 0));
    // A hex colour needs the # and six or eight digits, in upper or lower case: 0d, b3 and 00 are
    // 13, 179 and 0, and a final 80 is an alpha of 128. A missing #, four digits or a g give a
    // colour of four zeros.
    struct {
        const char* hex;
        Color color;
    } cases[] = {{"#0db300", GameColors::colorFromRGB(13, 179, 0)},
                 {"#0DB30080", GameColors::colorFromRGB(13, 179, 0, 128)},
                 {"0db300", {0, 0, 0, 0}},
                 {"#0db3", {0, 0, 0, 0}},
                 {"#0db30g", {0, 0, 0, 0}},
                 {"", {0, 0, 0, 0}}};
    for (auto& each : cases) EXPECT_EQ(GameColors::hexToColor(each.hex), each.color) << each.hex;
    // A text that cannot be read gives alpha 0, so an alpha of 1 proves that the division's hex
    // text is a valid one.
    for (auto& each : enumTable<DivisionType>())
        EXPECT_EQ(GameColors::hexToColor(GameColors::getBattleCustomDivisionHex(DivisionType(each.value))).a, 1)
            << each.name;
}

TEST_F(WidgetFixture, TextsMadeInCodeFollowTheLanguage) {
    Node& node = build("Node  at=fill\n  + SortAndFilterWidget\n  Label filterQuantityText\n");
    // The translation is put in place after the widget was built, so the label can read "de title"
    // only if the widget makes its text again on changeTexts.
    std::string language = "de";
    world.part<Translation>().translate = [&](auto, auto key, auto&) { return language + " " + std::string(key); };
    changeTexts(world);
    EXPECT_EQ(node.findBelow<Label>()->text(), "de title");
}

// A list may stand right on the turf, whose texts are bright.
TEST_F(WidgetFixture, WhatHasAFaceOfItsOwnIsReadableOnAnyGround) {
    for (std::string kind : {"ListRow", "Card", "SecondaryButton", "PriceTag", "TimerPill", "TextField"}) {
        auto colors = [&](const std::string& ground) {
            std::vector<Color> found;
            // A card is given a title so that there is a label to compare: without labels both
            // lists would be empty, and equal.
            const std::string inside = kind == "Card" ? "\n    Title  text=\"Robin\"\n" : "\n";
            for (Label* label : build("Node  at=fill\n" + ground + "  " + kind + inside).findAllBelow<Label>())
                found.push_back(label->color());
            return found;
        };
        EXPECT_EQ(colors("  + Ground  text=cream quiet=cream/86%\n"), colors("")) << kind;
    }
}
