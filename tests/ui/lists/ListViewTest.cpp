/*
 * Tests a list that places thousands of records but keeps rows alive only around the window. A
 * test gives records to setData, runs some frames and then reads positions, sizes and the counters
 * of ScoreRow. ScoreRow is bound in UpdateImmediateData and filled later in UpdateDirtyData; in
 * either it may change its record's size, which moves the rows after it.
 */
#include "engine/interface/Group.h"
#include "engine/log/Log.h"
#include "ui/lists/ListViewController.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct ScoreData : ListViewItemData {
    explicit ScoreData(std::string kind, int rank, float growsTo = 0)
        : ListViewItemData(std::move(kind)), rank(rank), growsTo(growsTo) {}
    int rank;
    float growsTo;         // told by the row, a few frames after it was built
    float startsWith = 0;  // told by the row at once
};
struct ScoreRow : ListViewItem<ScoreData> {
    std::vector<int> filled;  // by the late update
    int setUps = 0, cleanUps = 0;
    bool answers = true;
    void UpdateImmediateData() override {
        ++setUps;
        if (data()->startsWith > 0) data()->setSize(data()->startsWith);
    }
    void UpdateDirtyData() override {
        filled.push_back(data()->rank);
        if (data()->growsTo > 0) data()->setSize(data()->growsTo);
        // Reports the fill as ended. With answers off it stays open, as for a row that waits
        // forever.
        if (answers) OnUpdateComplete();
    }
    void Cleanup() override { ++cleanUps, ListViewItem::Cleanup(); }
    static void describe(Fields<ScoreRow>&) {}
};
using ScoreList = ListViewController<ScoreData, ScoreRow>;
const ComponentClass<ScoreRow> scoreRow("ScoreRow");
const ComponentClass<ScoreList> scoreList("ScoreList");

struct ListViewTest : WidgetFixture {
    Node& screen = build(R"(
Node  at=topLeft size=600,1000
  Scroll  at=fill
    + ScoreList  spacing=20 listPadding=0,30,0,50
      templates  blueprint=Low
      templates  blueprint=High
      templates  blueprint=Ad

Node Low  size=fill,100
  + ScoreRow

Node High  size=fill,140
  + ScoreRow

Node Ad  size=fill,200
  + ScoreRow
)");
    ScoreList& list = *screen.findBelow<ScoreList>();
    int populated = 0;

    ListViewTest() {
        list.onListViewPopulated.subscribe(&list, [this](auto&) { ++populated; });
    }
    ScoreList::Data rows(int count) {
        ScoreList::Data data;
        const char* kinds[] = {"Low", "High", "Ad"};
        // The kinds take turns: Low is 100 high, High 140 and Ad 200, so three rows make 440
        // without spacing.
        for (int i = 0; i < count; ++i) data.push_back(std::make_shared<ScoreData>(kinds[i % 3], i));
        return data;
    }
    int alive() {
        int count = 0;
        // Rows put aside for reuse stay children of the list but are inactive, so only active ones
        // count.
        for (Node* child : list.rectTransform().node().children()) count += child->isActive();
        return count;
    }
    float seenAt(const ScoreData& data) { return topLeft(*Element::of(list.rowOf(data)->node())).y; }
};

}

TEST_F(ListViewTest, FiveThousandRowsKeepOnlyThoseOfTheWindowAlive) {
    list.setData(rows(5000));
    run(0.05);
    const auto& data = list.getData();
    EXPECT_FLOAT_EQ(seenAt(*data[0]), 30);
    EXPECT_FLOAT_EQ(seenAt(*data[2]), 30 + 100 + 20 + 140 + 20);
    // 5000 / 3 is whole-number division: 1666 threes of 440 are 733,040, the Low and High left
    // over add 240, and with 4999 gaps and both paddings the list is 833,340 high.
    EXPECT_NEAR(list.rectTransform().height(), 30 + 5000 / 3 * 440 + 240 + 4999 * 20 + 50, 1);

    for (int row : {4998, 2500, 7, 4321}) {
        list.verticalScrollTo(data[std::size_t(row)]->position, Scrolling::AtOnce);
        world.frame(), world.frame();
        auto* shown = list.rowOf(*data[std::size_t(row)]);
        ASSERT_TRUE(shown) << row;
        EXPECT_EQ(shown->filled.back(), row);
        // Rows near the end cannot come to the top, as the list stops at its last screenful; 4998
        // is only checked for being shown.
        if (row < 4900) {
            EXPECT_NEAR(seenAt(*data[std::size_t(row)]), 0, 1) << row;
        }
        // Three rows with their gaps take 500, so the window of 1000 holds about six or seven; 14
        // leaves room for some just outside.
        EXPECT_LE(alive(), 14);
    }
    EXPECT_LE(list.rectTransform().node().children().size(), 24u);  // of three kinds, used again
    EXPECT_FALSE(data[0]->item());
}

TEST_F(ListViewTest, TheEndsHoldTheList) {
    list.setData(rows(12));
    run(0.05);
    // Twelve rows are 30 + 4 * 440 + 11 * 20 + 50 = 2060 high; less the window of 1000, the
    // furthest offset is 1060.
    float most = list.rectTransform().height() - 1000;
    struct {
        float target, reached;
    } cases[] = {{-50, 0}, {1e6f, most}, {400, 400}};
    for (auto& each : cases) {
        auto done = list.verticalScrollTo(each.target);
        EXPECT_TRUE(done.isPending());
        run(0.6);
        EXPECT_TRUE(done.isResolved());
        EXPECT_NEAR(list.rectTransform().anchoredPosition().y, each.reached, 0.5f);
    }
    // The second argument sends the list back to its start at once, before a frame has run; it
    // stood at 400.
    list.setData(rows(2), true);
    EXPECT_EQ(list.rectTransform().anchoredPosition().y, 0);
    run(0.05);
    // Two rows are 340 high and the window 1000, so there is nowhere to go; the promise still
    // resolves.
    EXPECT_TRUE(list.verticalScrollTo(300, Scrolling::AtOnce).isResolved());
    EXPECT_NEAR(list.rectTransform().anchoredPosition().y, 0, 0.5f);
}

TEST_F(ListViewTest, TellsOnceWhenItHasComeToRest) {
    list.setData({});
    run(0.1);
    EXPECT_EQ(list.rectTransform().height(), 50);
    list.setData(rows(3));
    run(0.1);
    EXPECT_EQ(populated, 0);
    run(0.1);
    EXPECT_EQ(populated, 1);

    auto data = list.getData();
    float height = list.rectTransform().height();
    // Near 100 a float cannot hold a step of 0.000001, so the sum is 100 again, and an unchanged
    // size must not stir the list.
    data[0]->setSize(data[0]->size() + 1e-6f);
    run(0.3);
    EXPECT_EQ(populated, 1);
    data[0]->setSize(data[0]->size() + 60);
    run(0.3);
    EXPECT_EQ(populated, 2);
    EXPECT_EQ(list.rectTransform().height(), height + 60);
    EXPECT_FLOAT_EQ(Element::of(data[0]->item()->node())->height(), 160);
}

TEST_F(ListViewTest, ARowIsFilledOncePerRecordUnlessItNeverEnds) {
    list.setData(rows(2));
    run(0.1);
    auto* row = list.rowOf(*list.getData()[0]);
    EXPECT_EQ(row->filled, std::vector{0});
    row->answers = false;
    list.setData(list.getData());
    run(0.1);
    // Both refreshes bind the row, so setUps reaches 3, but as the fill never reports its end they
    // add only one entry to filled.
    list.setData(list.getData());
    run(0.1);
    EXPECT_EQ(row->filled, (std::vector{0, 0}));
    EXPECT_EQ(row->setUps, 3);
    EXPECT_EQ(row->cleanUps, 0);  // a refresh binds again without it
}

TEST_F(ListViewTest, AListMayLieOnItsSide) {
    Node& band = build(R"(
Scroll  at=topLeft size=600,200 horizontal=true vertical=false
  + ScoreList  horizontal=true spacing=20 listPadding=30,0,50,0
    templates  blueprint=Card

Node Card  size=160,fill
  + ScoreRow
)");
    auto& side = *band.get<ScoreList>();
    ScoreList::Data data;
    for (int i = 0; i < 1000; ++i) data.push_back(std::make_shared<ScoreData>("Card", i));
    side.setData(data);
    run(0.05);
    // Each card takes 160 + 20, and the last has no gap after it, hence the - 20: 180,060 in all.
    EXPECT_EQ(side.rectTransform().extent(), Vec2(30 + 1000 * 180 - 20 + 50, 200));
    Element& second = *Element::of(data[1]->item()->node());
    EXPECT_EQ(topLeft(second), Vec2(210, 0));
    EXPECT_EQ(second.extent(), Vec2(160, 200));
    side.scrollRect()->setNormalizedPosition({1, 0});
    run(0.05);
    EXPECT_FALSE(data[1]->item());
    ASSERT_TRUE(data[999]->item());
    EXPECT_NEAR(topLeft(*Element::of(data[999]->item()->node())).x, 600 - 50 - 160, 0.1f);
    side.resetScroll();
    run(0.05);
    EXPECT_TRUE(data[0]->item());
}

TEST_F(ListViewTest, WithoutARefreshOnlyOtherRowsChange) {
    auto data = rows(6);
    list.setData({data[0], data[1], data[2], data[5]});
    run(0.1);
    auto *first = list.rowOf(*data[0]), *gone = list.rowOf(*data[2]), *last = list.rowOf(*data[5]);
    // With the last argument off, rows whose records stay are not bound again, so setUps remains
    // one each. Record 2, 200 high, gives way to 3 and 4, 100 and 140 with one more gap, which
    // moves record 5 from 530 to 590.
    list.setData({data[0], data[1], data[3], data[4], data[5]}, false, false);
    run(0.1);
    EXPECT_EQ(list.rowOf(*data[0]), first);
    EXPECT_EQ(list.rowOf(*data[5]), last);
    EXPECT_EQ(first->setUps + last->setUps, 2);
    EXPECT_EQ(seenAt(*data[5]), 30 + 100 + 20 + 140 + 20 + 100 + 20 + 140 + 20);
    EXPECT_EQ(gone->cleanUps, 1);
    EXPECT_FALSE(gone->node().isActive());
    EXPECT_FALSE(data[2]->item());
    list.setData({data[0], data[1], data[5]}, false, false);
    run(0.1);
    EXPECT_EQ(data[5]->position, 30 + 100 + 20 + 140 + 20);  // what `verticalScrollTo` goes to
    EXPECT_EQ(seenAt(*data[5]), data[5]->position);
    list.setData({}, false, false);
    run(0.1);
    EXPECT_EQ(alive(), 0);
}

TEST_F(ListViewTest, RowsMaySizeThemselvesWhileTheyAreFilled) {
    auto data = rows(30);
    data[0]->startsWith = 250, data[29]->startsWith = 400;
    list.setData(data);
    run(0.05);
    EXPECT_EQ(seenAt(*data[1]), 30 + 250 + 20);
    EXPECT_EQ(data[1]->position, 300);
    // Row 29 is not built yet, so the length still counts the 200 of its blueprint. The row asks
    // for 400 once it is in the window, which adds the 200 below.
    float length = list.rectTransform().height();
    list.verticalScrollTo(1e6f, Scrolling::AtOnce);
    run(0.05);
    EXPECT_EQ(list.rectTransform().height(), length + 200);
    EXPECT_EQ(Element::of(data[29]->item()->node())->height(), 400);
}

TEST_F(ListViewTest, RowsThatSizeThemselvesAreMeasuredUnseen) {
    list.calculateDynamicContentSize = true;
    auto data = ScoreList::Data{std::make_shared<ScoreData>("Low", 0, 333.0f), std::make_shared<ScoreData>("Low", 1)};
    list.setData(data);
    run(0.5);
    EXPECT_EQ(alive(), 2);  // still being measured: the second never tells its size
    EXPECT_EQ(data[0]->size(), 333);
    for (auto& each : data) EXPECT_EQ(each->item()->node().get<CanvasGroup>()->alpha(), 0);
    // The second row never tells a size, so the wait must end by itself: after 1.5 seconds it has
    // its blueprint's 100 and the list has come to rest.
    run(1);
    EXPECT_EQ(data[0]->size(), 333);
    EXPECT_EQ(data[1]->size(), 100);
    EXPECT_EQ(data[1]->position, 30 + 333 + 20);
    EXPECT_EQ(alive(), 2);
    EXPECT_EQ(populated, 1);
}

TEST_F(ListViewTest, AnUnknownKindOfRowHidesNoOther) {
    auto data = rows(2);
    data[0]->templateName = "Lost";
    list.setData(data);
    LogCapture log;
    run(0.1);
    // One message for the whole 0.1 seconds, not one a frame.
    EXPECT_EQ(log.count("Lost"), 1);
    EXPECT_FALSE(data[0]->item());
    ASSERT_TRUE(data[1]->item());
}
