/*
 * Checks rows of tabs, a dropdown of nodes, an endless marquee and the shadows of a scrolling
 * view. The tests build them from blueprint text, tap or call them, let simulated time pass, and
 * compare which tab is on, what the events told and where elements have come to lie. Short runs
 * after nodes were built or changed let the layout settle, since taps aim at the middle of an
 * element.
 */
#include "engine/interface/Group.h"
#include "engine/interface/TabRow.h"
#include "ui/repertoire/ListDecorations.h"
#include "ui/repertoire/OpeningParts.h"
#include "ui/scrolling/MarqueeScroll.h"
#include "ui/widgets/UITabGroup.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct TabsTest : WidgetFixture {
    Node& track = build(R"(
Tabs  at=top margin=48 selected=1
  + UITabGroup
  Tab news  text="News"
  Tab rules  text="Rules"
  Tab rewards  text="Rewards"
)");
    UITabGroup& group = *track.get<UITabGroup>();
    // The indexes told by onTabSelected, in order, which sets presses apart from selections made
    // by code.
    std::vector<int> chosen;

    TabsTest() {
        group.onTabSelected.subscribe(&group, [this](int index, UISelectableBase*) { chosen.push_back(index); });
        run(0.05);
    }
    void press(int index) { tap(middle(*Element::of(group.getButtons()[std::size_t(index)]->node()))); }
    std::string selected() {
        std::string names;
        for (auto* button : group.getButtons())
            if (button->isOn()) names += button->node().name() + " ";
        return names;
    }
};

}

TEST_F(TabsTest, OnePressSelectsOneTab) {
    EXPECT_EQ(selected(), "rules ");
    // Rules is selected from the start, so pressing it tells nothing, and of the two presses on
    // Rewards the first alone counts: chosen holds a single 2.
    press(1);
    press(2);
    press(2);  // cannot be pressed again
    EXPECT_EQ(selected(), "rewards ");
    EXPECT_EQ(chosen, std::vector{2});

    track.get<ToggleGroup>()->tellsAgain = true;
    press(2);
    EXPECT_EQ(chosen, (std::vector{2, 2}));

    // An index without a tab is refused, yet the selection there was is cleared as well.
    EXPECT_FALSE(group.setSelected(7));
    EXPECT_EQ(selected(), "");
    track.get<ToggleGroup>()->allowsSeveral = true;
    group.setSelected(0), group.setSelected(1);
    EXPECT_EQ(selected(), "news rules ");
    EXPECT_EQ(chosen.size(), 2u);  // code says nothing

    // This takes the button out of the group but leaves its node in the row. It can still be
    // tapped, and the group no longer tells of it.
    EXPECT_EQ(group.removeButton(0)->node().name(), "news");
    tap(middle(*Element::of(*track.child("news"))));
    EXPECT_EQ(chosen.size(), 2u);
}

TEST_F(TabsTest, TheSelectedLookFadesIn) {
    auto* look = track.child("news")->child("face")->get<CanvasGroup>();
    auto& text = *track.child("news")->findBelow<Label>();
    Color cream = text.color();
    EXPECT_EQ(look->alpha(), 0);
    group.setSelected(0);
    run(0.1);
    EXPECT_GT(look->alpha(), 0);
    EXPECT_LT(look->alpha(), 1);
    run(0.3);
    EXPECT_EQ(look->alpha(), 1);
    EXPECT_NE(text.color(), cream);
    group.setSelected(1);
    run(0.4);
    EXPECT_EQ(text.color(), cream);
}

// Tabs may also be made from a list of texts, and made anew from another one.
TEST_F(WidgetFixture, TabsFromTextsKeepTheSelectedOne) {
    Node& track = build("Tabs  at=top margin=48 tabs=\"News\",\"Rules\",\"Rewards\" selected=2\n  + UITabGroup\n");
    auto& group = *track.get<UITabGroup>();
    int told = -1;
    group.onTabSelected.subscribe(&group, [&](int index, UISelectableBase*) { told = index; });
    EXPECT_EQ(group.currentSelection(), group.getButtons()[2]);
    tap(middle(group.getButtons()[1]->element()));
    EXPECT_EQ(told, 1);
    // The selection is kept by index: tab 1 stays selected although it now reads Two. The buttons
    // are fetched anew after this, while the subscription to the group lives on.
    track.get<TabRow>()->setTexts("\"One\",\"Two\"");
    ASSERT_EQ(group.getButtons().size(), 2u);
    EXPECT_EQ(group.currentSelection(), group.getButtons()[1]);
    run(0.1);
    tap(middle(group.getButtons()[0]->element()));
    EXPECT_EQ(told, 0);
    EXPECT_FALSE(group.getButtons()[1]->isOn());
}

TEST_F(WidgetFixture, ADropdownSlidesItsListIn) {
    Node& menu = build(R"(
Node  at=topLeft size=400,900
  Node viewport  at=top size=fill,100
    Node content  at=top size=fill,fit layout=column
      + UIDropdown  listItem=Entry viewportPadding=16 trigger=trigger
  Toggle trigger

Node Entry  size=fill,96
)");
    auto& dropdown = *menu.findBelow<UIDropdown>();
    std::vector<bool> toggles;
    dropdown.onDropDownToggled.subscribe(&dropdown, [&](bool isOpen) { toggles.push_back(isOpen); });
    run(0.05);
    Node& first = dropdown.addSceneNode();
    dropdown.addSceneNode();
    run(0.05);
    // Two entries of 96 and the padding of 16 make 208. While closed, the content lies off by just
    // that height, and opening slides it to 0.
    EXPECT_EQ(dropdown.viewport->height(), 2 * 96 + 16);
    EXPECT_EQ(dropdown.content->anchoredPosition().y, 208);
    dropdown.toggleDropDown();
    EXPECT_TRUE(dropdown.trigger->isOn());
    run(0.3);
    EXPECT_EQ(dropdown.content->anchoredPosition().y, 0);
    // Removing an entry while the list is open shrinks the viewport to 112 and leaves the content
    // at 0. Closing then moves it by 112, not by the old 208, and onDropDownToggled is not told of
    // the removal.
    dropdown.removeSceneNode(first);
    run(0.05);
    EXPECT_EQ(dropdown.viewport->height(), 96 + 16);
    EXPECT_EQ(dropdown.content->anchoredPosition().y, 0);
    dropdown.toggleDropDown();
    run(0.3);
    EXPECT_EQ(dropdown.content->anchoredPosition().y, 112);
    EXPECT_FALSE(dropdown.trigger->isOn());
    EXPECT_EQ(toggles, (std::vector{true, false}));
}

TEST_F(WidgetFixture, AMarqueeGoesOnWithoutEnd) {
    Node& window = build(R"(
Node  at=topLeft size=300,60 layout=column
  Node  size=fill,fill
    Node row  at=left size=fit,fill layout=row gap=10
      + MarqueeScroll  marqueeItemBlueprint=Item

Node Item  size=100,60
  + MarqueeItem
  Label textField  at=fill
)");
    auto& marquee = *window.findBelow<MarqueeScroll>();
    for (auto text : {"one", "two", "three", "four"}) marquee.addItem(text);
    Element& row = *Element::of(marquee.node());
    run(1);
    EXPECT_NEAR(row.anchoredPosition().x, -20, 0.5f);
    // At 20 units a second, 5.7 seconds come to 114. An item of 100 and its gap of 10 have left by
    // then, so the row is set back by 110 and stands at -4.
    run(4.7);  // 114 units: one item and its gap are out
    EXPECT_NEAR(row.anchoredPosition().x, -4, 0.7f);
    marquee.direction = MarqueeDirection::RIGHT;
    run(1);
    EXPECT_NEAR(row.anchoredPosition().x, 16, 0.7f);
    // To the right the limit is 300 + 110 = 410, so from 420 the row returns by 110 to 310.
    row.setAnchoredPosition({420, 0});  // the window, an item and its gap are behind it
    world.frame();
    EXPECT_NEAR(row.anchoredPosition().x, 310, 0.7f);
    marquee.clearItems();
    world.frame();
    EXPECT_TRUE(marquee.getItems().empty());
    EXPECT_TRUE(marquee.node().children().empty());
}

TEST_F(WidgetFixture, ShadowsTellOfWhatLiesBeyond) {
    Node& view = build(R"(
ScrollView  at=topLeft size=300,1000 viewport=window content=content
  + ScrollShadows
  Node window  at=fill
    Node content  at=top size=fill,3000
  Image topShadow  at=top size=fill,40
  Image bottomShadow  at=bottom size=fill,40
)");
    auto& shadows = *view.get<ScrollShadows>();
    auto& scroll = *view.get<ScrollView>();
    // Position 1 is the top of the content and 0 its end. The flags are compared with alpha as 0
    // and 1.
    struct {
        float position;
        bool hasTop, hasBottom;
    } cases[] = {{1, false, true}, {0.5f, true, true}, {0, true, false}};
    for (auto& each : cases) {
        scroll.setNormalizedPosition({0, each.position});
        run(0.3);
        EXPECT_NEAR(shadows.topShadow->alpha(), each.hasTop, 0.01f) << each.position;
        EXPECT_NEAR(shadows.bottomShadow->alpha(), each.hasBottom, 0.01f) << each.position;
    }
    // Content of 400 fits into the window of 1000, so nothing lies beyond it on either side.
    scroll.content->setSizeAlong(Element::Y, 400);
    run(0.3);
    EXPECT_NEAR(shadows.topShadow->alpha() + shadows.bottomShadow->alpha(), 0, 0.01f);
}
