/*
 * Checks what moves when a finger drags nested or shared scroll views, how running texts cross
 * their window, and how a list glides to an item. The fixtures build small views from blueprint
 * text whose sizes make the expected positions easy to work out. Finger helpers feed input, the
 * world is run for a time where something has to go on by itself, and then the content's anchored
 * position is compared. A drag leaves the finger down until a PointerUp follows, whereas a swipe
 * lets go, and several tests depend on that difference.
 */
#include "engine/interface/Button.h"
#include "engine/tween/MotionSetting.h"
#include "ui/repertoire/Drags.h"
#include "ui/repertoire/MarqueeScrollDrag.h"
#include "ui/repertoire/OpeningParts.h"
#include "ui/scrolling/DragRelay.h"
#include "ui/scrolling/MarqueText.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct DragLog : Component, DragHandler {
    int began = 0, moved = 0, ended = 0;
    void dragBegan(PointerEvent&) override { ++began; }
    void dragged(PointerEvent&) override { ++moved; }
    void dragEnded(PointerEvent&) override { ++ended; }
    static void describe(Fields<DragLog>&) {}
};
const ComponentClass<DragLog> dragLog("DragLog");
// Also says that its pages turn sideways, which lets ScrollKeeper leave it out of upright drags.
struct TestPages : DragLog, PageSnap {
    ScrollDirection pageDirection() const override { return ScrollDirection::HORIZONTAL; }
    static void describe(Fields<TestPages>&) {}
};
const ComponentClass<TestPages> testPages("TestPages");

// Pages side by side, the first of which is a list.
struct NestedScrollTest : WidgetFixture {
    Node& screen = build(R"(
ScrollView pages  at=topLeft size=1000,1000 viewport=window content=row horizontal=true vertical=false movement=clamped inertia=false
  Node window  at=fill
    + Mask
    Node row  at=left size=3000,fill
      Scroll list  at=left size=1000,fill movement=clamped inertia=false
        + PassDrag  passTo=log
        Button card  size=fill,400
          Image  at=fill
        Node  size=fill,4600
      Node log  at=topLeft size=0,0
        + DragLog
)");
    ScrollView& pages = *screen.get<ScrollView>();
    ScrollView& list = *screen.child("window/row/list")->get<ScrollView>();
    DragLog& log = *screen.findBelow<DragLog>();
    Button& card = *screen.findBelow<Button>();
    int clicks = 0;
    NestedScrollTest() {
        card.onClick.subscribe(&card, [this] { ++clicks; });
    }
};

}

TEST_F(NestedScrollTest, ASwipeAndATapReachTheRightOne) {
    tap({500, 200});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(list.content->anchoredPosition(), Vec2(0));

    swipe({500, 390}, {500, 90});
    // The finger goes 300; the wide tolerance allows for the way before the drag counts.
    EXPECT_NEAR(list.content->anchoredPosition().y, 240, 61);
    EXPECT_EQ(pages.content->anchoredPosition(), Vec2(0));
    EXPECT_EQ(log.moved, 0);  // the list has the drag
    // The log hears of the beginning before it is clear who takes the drag, and then of no move
    // because the list keeps it.
    EXPECT_EQ(log.began, 1);

    float down = list.content->anchoredPosition().y;
    // Sideways the list leaves the drag to others, so both the pages and the log now hear its
    // moves.
    swipe({700, 50}, {200, 50});
    EXPECT_LT(pages.content->anchoredPosition().x, -300);
    EXPECT_EQ(list.content->anchoredPosition().y, down);
    EXPECT_GT(log.moved, 0);
    EXPECT_EQ(log.ended, 2);
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(pages.isDragHandled());
}

TEST_F(NestedScrollTest, PagesStillTurnAfterTheirListWentUnderTheFinger) {
    // The finger stays down while the list is switched off, so the release finds the list gone.
    drag({500, 390}, {500, 90}, 5);
    list.node().setActive(false);
    touch(InputKind::PointerUp, {500, 90});
    swipe({900, 50}, {500, 50});  // counts from where it begins, not from where the other one did
    EXPECT_LT(pages.content->anchoredPosition().x, -250);
}

TEST_F(WidgetFixture, WhatScrollsSidewaysIsAsWideAsItsContent) {
    Node& view = build(R"(
ScrollView  at=topLeft size=300,100 horizontal=true vertical=false inertia=false
  Node  at=left size=fit,fill layout=row
    Button  size=200,fill
    Button  size=200,fill
)");
    ScrollView& scroll = *view.get<ScrollView>();
    // Two buttons of 200 in a window of 300 leave 100 to scroll, so a way of 200 stops at -100.
    swipe({250, 50}, {50, 50}, 20);
    run(1);
    EXPECT_NEAR(scroll.content->anchoredPosition().x, -100, 0.1f);
}

TEST_F(WidgetFixture, SomebodyElseMayMoveTheContent) {
    auto& list =
        *build("UIScrollRect  at=topLeft size=1000,1000\n  Node content  at=top size=fill,5000\n    Image  at=fill\n")
             .get<UIScrollRect>();
    std::string told;
    auto y = [&] { return list.content->anchoredPosition().y; };
    // The start must be told before the content moves, and the end while the drag still counts as
    // handled.
    list.onDragStart.subscribe(&list, [&](PointerEvent&) { told += y() == 0 ? "start " : "late "; });
    list.onDragEnd.subscribe(&list, [&](PointerEvent&) { told += list.isDragHandled() ? "end" : "forgot"; });
    for (bool isHeld : {true, false}) {
        // Held from outside, the content must not roll on after the release; otherwise it does.
        list.isDragHandledExternal = isHeld;
        swipe({500, 900}, {500, 500});
        float before = y();
        run(0.2);
        EXPECT_EQ(y() == before, isHeld);
        if (isHeld) EXPECT_EQ(std::exchange(told, ""), "start end");
    }
}

TEST_F(WidgetFixture, ADragKeepsItsDirection) {
    Node& screen = build(R"(
Node pad  at=topLeft size=1000,1000
  + ScrollKeeper  passTo=across,upright,log,pages
  Image  at=fill
  ScrollView across  at=topLeft size=100,100 horizontal=true vertical=false movement=free inertia=false
    Node content  at=left size=500,100
  ScrollView upright  at=topLeft size=100,100 movement=free inertia=false
    Node content  at=top size=100,500
  Node log  at=topLeft size=0,0
    + DragLog
  Node pages  at=topLeft size=0,0
    + TestPages
)");
    auto at = [&](std::string_view view) { return screen.child(view)->get<ScrollView>()->content->anchoredPosition(); };
    auto& log = *screen.findBelow<DragLog>();
    swipe({500, 500}, {300, 460});
    EXPECT_LT(at("across").x, -100);
    EXPECT_EQ(at("upright").y, 0);
    auto& pages = *screen.findBelow<TestPages>();
    int moves = log.moved, turns = pages.moved;
    EXPECT_GT(moves, 0);
    EXPECT_EQ(turns, moves);
    Vec2 across = at("across");
    drag({500, 500}, {400, 400}, 3);  // decides nothing yet: only what is no scroll view hears of it
    EXPECT_EQ(log.moved, moves + 2);
    EXPECT_EQ(at("across"), across);
    EXPECT_EQ(at("upright").y, 0);
    // Now 100 sideways and 300 upright from the start, which decides for upright. The next move
    // makes it 400 against 300, yet the decision stands.
    touch(InputKind::PointerMove, {400, 200});
    EXPECT_GT(at("upright").y, 100);
    touch(InputKind::PointerMove, {0, 200});  // has been decided
    EXPECT_EQ(at("across"), across);
    EXPECT_EQ(pages.moved, turns);
}

namespace {

struct MarqueeTest : WidgetFixture {
    Node& view = build(R"(
ScrollView  at=topLeft size=300,60 viewport=window content=text
  + MarqueText  startDelaySeconds=1 refreshDelaySeconds=1 scrollSpeed=300
  Node window  at=fill
    Node text  at=left size=200,fill
      Label marqueTextField  at=fill
)");
    MarqueText& marquee = *view.get<MarqueText>();
    Element& text = *Element::of(*view.child("window/text"));
    std::string seen;
    MarqueeTest() {
        marquee.onMessageInView.subscribe(&marquee, [this](auto& message) { seen += message.body + " "; });
        world.time.scale = 0;  // it goes on while the game stands still
    }
    float x() { return text.anchoredPosition().x; }
};

}

TEST_F(MarqueeTest, WithLessMotionMessagesTakeTurnsAndStandStill) {
    world.part<MotionSetting>().setReduced(true);
    marquee.setMessages({{{"Mown"}, {"Rain"}}});
    run(2);
    EXPECT_EQ(seen, "Mown ");
    EXPECT_EQ(x(), 0);
    run(5);
    EXPECT_EQ(x(), 0);
    run(5);
    EXPECT_EQ(seen, "Mown Rain ");
    EXPECT_EQ(x(), 0);
}

TEST_F(MarqueeTest, WithLessMotionALongMessageIsReadPartByPart) {
    world.part<MotionSetting>().setReduced(true);
    // 500 in a window of 300 leaves 200 over, so it has to be shown in more than one part.
    text.setSizeDelta({500, text.sizeDelta().y});
    marquee.setMessages({{{"A long one"}, {"Rain"}}});
    run(5);
    EXPECT_EQ(x(), 0);
    run(8);
    EXPECT_LT(x(), -200);
    EXPECT_GT(x(), -300);  // its last words of before are still there
    EXPECT_EQ(seen, "A long one ");
    run(8);
    EXPECT_EQ(seen, "A long one Rain ");
    EXPECT_EQ(x(), 0);
}

TEST_F(MarqueeTest, MessagesCrossOneAfterTheOther) {
    run(2);
    EXPECT_EQ(seen, "");
    marquee.setMessages({{{"Mown"}, {"Rain"}}});
    // One second of delay, then 0.2 at speed 300: from the window's edge at 300 the text has come
    // to about 240.
    run(1.2);
    EXPECT_EQ(seen, "Mown ");
    float before = x();
    EXPECT_LT(before, 300);
    EXPECT_GT(before, 150);
    run(0.5);
    EXPECT_NEAR(x(), before - 150, 1);

    marquee.pause();
    run(10);
    marquee.play(false);
    EXPECT_NEAR(x(), before - 150, 1);
    world.frame();
    // One frame is 5 at this speed, so playing on starts where the pause left off and without a
    // new delay.
    EXPECT_NEAR(x(), before - 155, 1);

    // From about 85 to -200 takes about 0.95 seconds, the pause one more, and the rest brings Rain
    // in.
    run(2.4);  // out on the left, and the pause between two
    EXPECT_EQ(seen, "Mown Rain ");
    before = x();
    view.setActive(false);
    run(10);
    view.setActive(true);
    world.frame();
    EXPECT_NEAR(x(), before, 5.1f);    // nor did it go on unseen
    marquee.setMessages({{{"Sun"}}});  // shorter than where it stands
    run(3);
    EXPECT_EQ(seen, "Mown Rain Sun ");
    // Waits until Fog has been seen and the index has moved on to Hail, so that the new list
    // arrives between two messages. It must begin at its own first message and not at index 1.
    marquee.setMessages({{{"Fog"}, {"Hail"}}});
    while (seen != "Mown Rain Sun Fog ") world.frame();
    while (marquee.getCurrentMessageIndex() == 0) world.frame();
    marquee.setMessages({{{"Wind"}}});  // the next would have been another one
    run(1.1);
    EXPECT_EQ(seen, "Mown Rain Sun Fog Wind ");
    marquee.setMessages({});
    run(6);
    EXPECT_EQ(seen, "Mown Rain Sun Fog Wind ");
}

TEST_F(WidgetFixture, ARowOfTextsComesBack) {
    // Item is a second root in the text, which marqueeItemBlueprint names and addItem() builds
    // from.
    Node& view = build(R"(
ScrollView  at=topLeft size=300,60 viewport=window content=row
  + MarqueeScrollDrag  marqueeItemBlueprint=Item startDelaySeconds=1 refreshDelaySeconds=0.5 scrollSpeed=500
  Node window  at=fill
    Node row  at=left size=fit,fill layout=row

Node Item  size=400,60
  + MarqueeItem
  Label textField  at=fill
)");
    auto& marquee = *view.get<MarqueeScrollDrag>();
    Element& row = *Element::of(*view.child("window/row"));
    marquee.addItem(), marquee.addItem();
    run(1.1);
    // Two items of 400. The row enters at 300 and has left at -800, a way of 1100 that takes 2.2
    // seconds at speed 500.
    EXPECT_EQ(row.width(), 800);  // wider than its window
    EXPECT_GT(row.anchoredPosition().x, 200);
    run(2.1);
    EXPECT_LT(row.anchoredPosition().x, -700);
    run(0.7);  // out, and in again after the refresh
    EXPECT_GT(row.anchoredPosition().x, 100);
    run(0.45);  // started a second time
    EXPECT_GT(row.anchoredPosition().x, 200);
}

namespace {

struct ExpandingTest : WidgetFixture {
    // The item starts at 900, right below the node named before. Closed it is 120 high; opened,
    // its 700 of content hangs below that, which makes 820.
    Node& view = build(R"(
ScrollView  at=topLeft size=600,1000 viewport=window content=rows
  + KeepInView
  Node window  at=fill
    Node rows  at=top size=fill,fit layout=column
      Node before  size=fill,900
      Node item  size=fill,fit
        + LayoutElement  preferredHeight=120
        + ExpandableItem
        Node contentMask  at=top size=fill,0 offset=0,-120
          + Mask
          Node content  at=top size=fill,fit layout=column
            Node  size=fill,700
        Image arrow  at=topRight size=40,40 sprite=icons/bold/caret-down
      Node after  size=fill,900
)");
    KeepInView& keeper = *view.get<KeepInView>();
    ScrollView& scroll = *view.get<ScrollView>();
    float y() { return scroll.content->anchoredPosition().y; }
};

}

TEST_F(ExpandingTest, AnOpenedItemComesIntoView) {
    auto& item = *view.findBelow<ExpandableItem>();
    Element& row = *Element::of(item.node());
    EXPECT_EQ(row.height(), 120);
    run(0.05);
    item.toggle();
    run(2);
    EXPECT_NEAR(item.contentMask->height(), 700, 0.1f);
    EXPECT_NEAR(row.height(), 820, 0.1f);
    EXPECT_NEAR(y(), 900, 1);
    // Half a turn: the caret's up points down while the item is open.
    EXPECT_NEAR(item.arrow->node().up().y, -1, 0.01f);
    item.toggle();
    run(0.5);
    EXPECT_NEAR(row.height(), 120, 0.1f);
    EXPECT_NEAR(item.arrow->node().up().y, 1, 0.01f);
    item.toggle();
    run(0.5);
    EXPECT_EQ(item.contentMask->extent(), Vec2(row.width(), 700));

    item.toggle();
    // Normalized 1 is the top, from where the opening below would glide down towards 900 if it
    // were not taken back.
    scroll.setNormalizedPosition({0, 1});
    item.toggle();
    run(0.05);
    item.toggle();  // changed their mind: nothing to bring into view any more
    float on = y();
    run(0.5);
    EXPECT_EQ(y(), on);
}

TEST_F(ExpandingTest, ATouchStopsTheGlide) {
    Element& item = *Element::of(*view.child("window/rows/item"));
    keeper.goToItem(item, true);
    EXPECT_NEAR(y(), 900, 0.1f);
    scroll.setNormalizedPosition({0, 1});
    keeper.alignToEnd = true;
    keeper.goToItem(item, true);
    // Aligned to its end, the item's bottom at 900 + 120 = 1020 meets the window's 1000, so 20 is
    // scrolled.
    EXPECT_NEAR(y(), 20, 0.1f);
    keeper.goToItem(item, 1500.0f, true);  // longer than the window: its start counts
    EXPECT_NEAR(y(), 900, 0.1f);
    keeper.goToItem(*Element::of(*view.child("window/rows/before")));
    run(0.1);
    float on = y();
    EXPECT_LT(on, 900);
    EXPECT_GT(on, 0);
    // Without inertia, whatever still moves after this drag would be the glide. The finger stays
    // down, and the touch must have ended it.
    scroll.inertia = false;
    drag({300, 500}, {300, 460}, 1);
    float held = y();
    run(0.3);
    EXPECT_EQ(y(), held);
}

TEST_F(ExpandingTest, ARollingListStopsAtTheItem) {
    Element& row = *Element::of(view.findBelow<ExpandableItem>()->node());
    swipe({300, 700}, {300, 300}, 4);
    // Makes sure that the list is really rolling, as the glide must replace this speed and not add
    // to it.
    ASSERT_GT(scroll.velocity().y, 1000);
    keeper.goToItem(row);
    run(2);
    EXPECT_NEAR(y(), 900, 1);
}

TEST_F(WidgetFixture, AScaledListStaysUnderTheFinger) {
    Node& view = build("ScrollView  at=topLeft size=600,1000\n  Node  at=top size=fill,5000\n    Image  at=fill\n");
    // At half scale 150 on the screen are 300 within the list, so the way has to be converted. The
    // first move of 50 begins the drag, and measuring starts after it.
    view.setLocalScale(Vec3(0.5f));
    Element& content = *view.get<ScrollView>()->content;
    Vec2 finger = middle(*Element::of(view));
    touch(InputKind::PointerDown, finger);
    touch(InputKind::PointerMove, finger -= Vec2(0, 50));
    float before = topLeft(content).y;
    touch(InputKind::PointerMove, finger -= Vec2(0, 150));
    EXPECT_NEAR(topLeft(content).y, before - 150, 1);
}
