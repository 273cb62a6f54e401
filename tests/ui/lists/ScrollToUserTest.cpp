/*
 * Checks how a scroll view over 5000 rows is brought to one user's row, and how touches become
 * gestures. The fixture builds the screen from a blueprint text, and open() hands over the user's
 * row and the data, then runs frames until input is locked or the promise settles. From there the
 * list tests move time on in fixed steps and compare position, row state, locks and the recorded
 * order of events. The gesture tests at the end use none of that state.
 */
#include "engine/world/World.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/repertoire/Drags.h"
#include "ui/views/InputLockManager.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct RankData : ListViewItemData, IScrollToUserItem {
    RankData() : ListViewItemData("RankRow") {}
    bool isShown = true;
    void setAllowDisplay(bool isAllowed) override { isShown = isAllowed; }
    bool getAllowDisplay() const override { return isShown; }
};
struct RankRow : ListViewItem<RankData> {
    void UpdateImmediateData() override {}
    void UpdateDirtyData() override { OnUpdateComplete(); }
    static void describe(Fields<RankRow>&) {}
};
using RankList = ListViewController<RankData, RankRow>;
const ComponentClass<RankRow> rankRow("RankRow");
const ComponentClass<RankList> rankList("RankList");

struct ScrollToUserTest : WidgetFixture {
    Node& screen = build(R"(
ScrollView  at=topLeft size=600,1000 viewport=window content=list
  + ScrollToUserInList
  Node window  at=fill
    + Mask
    Node list  at=top size=fill,0
      + RankList
        templates  blueprint=RankRow

Node RankRow  size=fill,100
  + RankRow
)");
    // Members are initialised in the order they are declared, so screen has to stay above these
    // references, which look for their parts in it.
    ScrollView& scroll = *screen.get<ScrollView>();
    RankList& list = *screen.findBelow<RankList>();
    ScrollToUserInList& seeker = *screen.get<ScrollToUserInList>();
    InputLocks& locks = world.part<InputLocks>();
    RankList::Data rows;
    Promise<> positioned;
    std::string told;

    ScrollToUserTest() {
        for (int i = 0; i < 5000; ++i) rows.push_back(std::make_shared<RankData>());
        seeker.onGrowUserFromList.subscribe(&seeker, [this] { told += "grow "; });
        seeker.onScrollToUserInListStarted.subscribe(&seeker, [this] { told += "scroll "; });
        seeker.onPlaceUserInList.subscribe(&seeker, [this] { told += "place "; });
    }
    // init comes before setData, so the seeker already knows its user when the rows arrive. The
    // loop ends at the first lock, at a settled promise or once world time reaches 5, so a seeker
    // that does nothing cannot hang the test.
    void open(std::shared_ptr<RankData> user) {
        seeker.init(scroll, user, positioned);
        list.setData(rows);
        while (world.time.real < 5 && !locks.isLocked() && positioned.isPending()) world.frame();
    }
    float y() { return list.rectTransform().anchoredPosition().y; }
};

}

TEST_F(ScrollToUserTest, TheListOpensAtThePlayersRow) {
    open(rows[3000]);
    EXPECT_TRUE(positioned.isResolved());
    EXPECT_TRUE(locks.has("LIST_ANIMATION_LOCK"));
    run(0.55);
    // Row 3000 begins at 3000 * 100 = 300,000. Minus half the window of 1000 this is 299,500,
    // which puts the row's top edge in the middle of the window.
    EXPECT_NEAR(y(), 300'000 - 500, 1);
    ASSERT_TRUE(rows[3000]->item());
    // Ten rows fill the window, so 40 nodes leave room for spares but not for a node per data row.
    EXPECT_LE(list.node().children().size(), 40u);
    EXPECT_FALSE(locks.isLocked());
    EXPECT_EQ(told, "scroll ");
    list.setData(rows);  // a later change moves nothing
    run(1);
    EXPECT_EQ(told, "scroll ");
}

TEST_F(ScrollToUserTest, WithoutAPlayerNothingMoves) {
    open(nullptr);
    EXPECT_TRUE(positioned.isResolved());
    EXPECT_FALSE(locks.isLocked());
    run(1);
    EXPECT_EQ(y(), 0);
}

TEST_F(ScrollToUserTest, TheOldRowFliesToItsNewPlace) {
    Node& copy = build("Node  at=center size=500,100\n");
    seeker.setPreviousRankItem(rows[40], &copy);
    open(rows[4999]);
    // The view starts at the old place: row 40 begins at 4000, so the list stands at 3500 and the
    // row's middle at 4050 - 3500 = 550, where the copy has to lie.
    EXPECT_NEAR(y(), 4000 - 500, 1);
    EXPECT_NEAR(middle(*Element::of(copy)).y, 550, 1);
    EXPECT_FALSE(rows[4999]->isShown);
    EXPECT_EQ(rows[4999]->size(), 0);
    run(1.9);
    EXPECT_GT(copy.localScale().x, 1.05f);
    EXPECT_TRUE(positioned.isPending());
    EXPECT_GT(rows[4999]->size(), 0);
    Node::create("late", copy.parent());
    run(0.45);
    EXPECT_EQ(copy.parent()->children().back(), &copy);  // above what came since
    // The middle of the last row is 4999 * 100 + 50 = 499,950 below the list's top edge, however
    // far the list has been scrolled.
    EXPECT_NEAR(middle(*Element::of(copy)).y, topLeft(list.rectTransform()).y + 499'950, 5);
    EXPECT_TRUE(locks.isLocked());
    run(0.1);
    EXPECT_TRUE(positioned.isResolved());
    EXPECT_FALSE(locks.isLocked());
    EXPECT_TRUE(rows[4999]->isShown);
    EXPECT_EQ(rows[4999]->size(), 100);
    EXPECT_EQ(root.children().size(), 1u);  // the copy is gone
    EXPECT_EQ(told, "grow scroll place ");
}

TEST_F(ScrollToUserTest, NoLockStaysWhenTheScreenCloses) {
    open(rows[10]);
    EXPECT_TRUE(locks.isLocked());
    // The locks belong to the world, not to the screen, so one that is not given back would
    // outlast it.
    screen.destroy();
    run(0.05);
    EXPECT_FALSE(locks.isLocked());
}

TEST(GestureTest, DirectionsHaveGapsBetweenThem) {
    auto at = [](float angle) {
        return GestureProcessor::gestureOf(Vec2(std::cos(angle * 0.0174533f), std::sin(angle * 0.0174533f)) * 2000.0f);
    };
    EXPECT_FALSE(GestureProcessor::gestureOf({2000, 0}));
    EXPECT_EQ(at(0.5f), Gesture::SWIPE_RIGHT);
    EXPECT_EQ(at(-9), Gesture::SWIPE_RIGHT);
    EXPECT_EQ(at(90), Gesture::SWIPE_UP);
    EXPECT_EQ(at(-95), Gesture::SWIPE_DOWN);
    EXPECT_EQ(GestureProcessor::gestureOf({-2000, 0}), Gesture::SWIPE_LEFT);
    for (float angle : {45.0f, 12.0f, 130.0f, -150.0f}) EXPECT_FALSE(at(angle)) << angle;
}

TEST_F(WidgetFixture, OneQuickDragIsOneGesture) {
    Node& pad = build("Node  at=topLeft size=1000,1000\n  + GestureProcessor\n  Image  at=fill\n");
    std::vector<Gesture> seen;
    pad.get<GestureProcessor>()->onGesture.subscribe(&pad, [&](Gesture gesture) { seen.push_back(gesture); });
    swipe({500, 900}, {500, 700}, 60);  // slowly
    EXPECT_TRUE(seen.empty());
    run(0.1);
    // Touch positions count y downwards, so going from 900 to 100 is a swipe up, although
    // gestureOf takes up as positive y.
    swipe({500, 900}, {505, 100}, 10);
    EXPECT_EQ(seen, std::vector{Gesture::SWIPE_UP});
    world.part<InputLocks>().add("busy");
    drag({500, 900}, {505, 100}, 10);
    world.part<InputLocks>().remove("busy");
    // The drag ran under a lock. A further move after the lock has gone must not turn it into a
    // late gesture.
    touch(InputKind::PointerMove, {505, 10});
    EXPECT_EQ(seen.size(), 1u);
}
