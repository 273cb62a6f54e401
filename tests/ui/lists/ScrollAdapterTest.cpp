/*
 * Drives the scroll adapter with its snap, pagination, arrows and scroll bar much as a player
 * would, and checks that rows, models and positions agree. show builds a blueprint and keeps its
 * adapter in list, which other helpers use, so it has to run first. Models go in through
 * list->data, the world runs some frames, and then the tests compare what the adapter reckons with
 * what stands on the screen. Two kinds of row occur: plain ones, mostly with a number to recognise
 * them by, and opening ones that grow when expanded.
 */
#include "engine/random/Random.h"
#include "ui/lists/CarouselControls.h"
#include "ui/lists/ScrollModels.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct AdapterRowModel : LazyGeneralItemModel {
    int number;
    AdapterRowModel(int number, std::string kind) : LazyGeneralItemModel(std::move(kind)), number(number) {}
};
struct AdapterRow : LazyItemOf<AdapterRowModel> {
    // -1 until a model is shown; the tests number their models from 0.
    int shown = -1;
    void show(AdapterRowModel& model) override { shown = model.number; }
    static void describe(Fields<AdapterRow>&) {}
};
const ComponentClass<AdapterRow> adapterRowClass("AdapterRow");

// Closed, an Opening row is 100 high; open, it adds the height its model was given, so opening()
// makes 400.
constexpr std::string_view openingList = R"(
Scroll  at=topLeft size=1000,1200
  + QorGeneralScrollAdapter  spacing=20
    scrollItems  blueprint=Plain
    scrollItems  blueprint=Opening

Card Plain  size=fill,200
  + AdapterRow

Card Opening  size=fill,100
  + QorGeneralExpandableItemAction  expandCollapseButton=open scrollToAfterExpand=false
  SecondaryButton open  text="Open"
  Node expandContent
)";

struct ScrollAdapterTest : WidgetFixture {
    std::string story;
    Object listener;
    QorGeneralScrollAdapter* list = nullptr;
    QorGeneralScrollAdapter& show(std::string_view text) {
        list = build(text).findBelow<QorGeneralScrollAdapter>();
        return *list;
    }
    // The kind is in small letters though the blueprint is called Plain; showsItsModels can hold
    // only if the adapter pairs the two all the same.
    static QorGeneralData::Model plain(int number) { return std::make_shared<AdapterRowModel>(number, "plain"); }
    static QorGeneralData::Model opening(float height = 300) {
        return std::make_shared<BasicExpandableModel>(height, "Opening");
    }
    float heightOf(int index) { return list->rows().sizeOf(std::size_t(index)); }
    // Stands in for a press of the row's button. The row has to be alive, as its holder is
    // dereferenced.
    void open(int index) { list->OnExpandCollapseButtonClicked(*list->holderOf(index)); }
    // Of each row that is alive: whether it shows what the model at its place says.
    bool showsItsModels() {
        for (SimpleBaseVH* holder : list->visibleHolders()) {
            const AdapterRow* row = holder->root()->get<AdapterRow>();
            auto* model = dynamic_cast<AdapterRowModel*>(&list->data[holder->ItemIndex]);
            // Row and model must both be there or both be missing: an Opening holder has neither,
            // and that is right.
            if (!row != !model || (row && row->shown != model->number)) return false;
        }
        return true;
    }
    // One behind the other, as high as their models are, and no gap in the window.
    bool standsInOrder(float spacing) {
        const Rect window = Element::on(list->node()).worldRect();
        const auto rows = list->visibleHolders();
        // World y grows upwards, so a row's top is max.y and the next top is expected at min.y -
        // spacing.
        float expected = rows.empty() ? 0 : Element::of(rows[0]->root())->worldRect().max.y;
        for (SimpleBaseVH* holder : rows) {
            const Rect place = Element::of(holder->root())->worldRect();
            if (std::abs(place.max.y - expected) > 1) return false;
            if (std::abs(place.height() - heightOf(holder->ItemIndex)) > 1) return false;
            expected = place.min.y - spacing;
        }
        // Without living rows there is nothing to measure, and rows[0] below must not be reached;
        // only an empty list may look so.
        if (rows.empty()) return list->data.Count() == 0;
        // At the bottom the rows must reach the window's edge or end with the last model; at the
        // top the same holds with the first. One spacing is allowed at either edge, since the edge
        // may fall between two rows.
        const bool isWhole = expected <= window.min.y || rows.back()->ItemIndex == list->data.Count() - 1;
        return isWhole &&
               (Element::of(rows[0]->root())->worldRect().max.y >= window.max.y - spacing || rows[0]->ItemIndex == 0);
    }
};

}

TEST_F(ScrollAdapterTest, OneRowOpensWhileAnotherCloses) {
    show(openingList).data.ResetItems({opening(), plain(1), opening(200), opening(100)});
    run(0.1);
    for (int row : {0, 2, 3}) {
        auto& events = list->holderOf(row)->qorGeneralExpandableItemAction->qorGeneralExpandableEvents;
        const std::string name = std::to_string(row);
        events.onStartExpand.subscribe(&listener, [this, name] { story += name + "opens "; });
        events.onCompleteExpand.subscribe(&listener, [this, name] { story += name + "open "; });
        events.onStartCollapse.subscribe(&listener, [this, name] { story += name + "closes "; });
        events.onCompleteCollapse.subscribe(&listener, [this, name] { story += name + "closed "; });
    }
    open(0);
    run(0.4);
    EXPECT_EQ(list->expandedIndex(), 0);
    EXPECT_FLOAT_EQ(heightOf(0), 400);
    open(2);
    run(0.1);
    // Each term is the share of a row's extra height that is out, of 300 for row 0 and 200 for row
    // 2. Both follow one course: with row 0 at 325 and row 2 at 150 the sum is 0.75 + 0.25.
    EXPECT_NEAR((heightOf(0) - 100) / 300 + (heightOf(2) - 100) / 200, 1, 0.01f);
    run(0.3);
    EXPECT_FLOAT_EQ(heightOf(0), 100);
    EXPECT_FLOAT_EQ(heightOf(2), 300);
    open(2);
    run(0.4);
    EXPECT_EQ(list->expandedIndex(), -1);
    // The row that opens reports before the one that closes, both at the start and at the end.
    EXPECT_EQ(story, "0opens 0open 2opens 0closes 2open 0closed 2closes 2closed ");
    open(3);
    run(0.05);
    open(3);  // opens at once, and closes again
    EXPECT_FLOAT_EQ(heightOf(3), 200);
    run(0.4);
    EXPECT_FLOAT_EQ(heightOf(3), 100);
}

// Wherever the list goes and whatever comes in above; and it leaves nothing behind.
TEST_F(ScrollAdapterTest, AnOpenRowKeepsWhatStandsInIt) {
    show(openingList);
    auto answered = [&] {
        auto model = std::make_shared<BasicExpandableModel>(300.0f, "Opening");
        // The plain row's blueprint serves as content, so an open row has one child in
        // expandContent and a closed one none.
        model->contentItems = {list->scrollItems[0].blueprint};
        return model;
    };
    auto inside = [&](int row) { return list->holderOf(row)->root()->child("expandContent")->children().size(); };
    std::vector<QorGeneralData::Model> models{answered(), answered()};
    for (int i = 0; i < 40; ++i) models.push_back(plain(i));
    list->data.ResetItems(models);
    run(0.1);
    open(0);
    run(0.4);
    EXPECT_EQ(inside(0), 1u);
    // The open row moves from place 0 to 1, and the trip to row 30 then takes it far out of the
    // window. Height and content have to follow the model, not the index or the node.
    list->data.InsertItems(0, {plain(41)});
    (void)list->ScrollTo(30, Scrolling::AtOnce);
    run(0.1);
    (void)list->ScrollTo(0, Scrolling::AtOnce);
    run(0.1);
    EXPECT_FLOAT_EQ(heightOf(1), 400);
    EXPECT_EQ(inside(1), 1u);
    open(2);
    run(0.1);
    list->data.InsertItems(0, {plain(42)});  // on their way: both arrive at once
    run(0.1);
    EXPECT_FLOAT_EQ(heightOf(2), 100);
    EXPECT_FLOAT_EQ(heightOf(3), 400);
    EXPECT_EQ(inside(2), 0u);
    EXPECT_EQ(inside(3), 1u);
    open(3);
    run(0.4);
    EXPECT_FLOAT_EQ(heightOf(3), 100);
    EXPECT_EQ(inside(3), 0u);
}

TEST_F(ScrollAdapterTest, ScrollToSettlesHoweverItEnds) {
    auto& data = show(openingList).data;
    int started = 0, completed = 0;
    list->scrollSettings.onStart.subscribe(&listener, [&] { ++started; });
    list->scrollSettings.onCompleted.subscribe(&listener, [&] { ++completed; });
    EXPECT_TRUE(list->ScrollTo(3).isResolved());  // nothing to scroll
    list->makeScrollToRequest(3);                 // and nothing to note
    for (int i = 0; i < 100; ++i) data.InsertOneAtEnd(plain(i));
    run(0.1);
    // Nothing was noted while the list was empty, so no scroll starts even now that row 3 exists.
    list->ScrollToRequestedIndexInstantly();
    EXPECT_EQ(started, 0);
    auto first = list->ScrollTo(50);
    run(0.05);
    auto second = list->ScrollTo(20);
    // A newer scroll settles the older promise at once, but onCompleted is kept for the one that
    // arrives.
    EXPECT_TRUE(first.isResolved());
    EXPECT_EQ(completed, 0);
    run(0.4);
    EXPECT_TRUE(second.isResolved());
    EXPECT_EQ(completed, 1);
    // A row of 200 and a gap of 20 make 220 per index: 4400 for row 20.
    EXPECT_FLOAT_EQ(list->rows().offset(), 20 * 220);
    EXPECT_TRUE(list->ScrollTo(30, Scrolling::AtOnce).isResolved());
    EXPECT_FLOAT_EQ(list->rows().offset(), 30 * 220);
    EXPECT_EQ(completed, 1);
    data[2].isEquipped = data[5].isEquipped = true;
    list->OnUnEquipAndUpdate();
    list->OnEquipAndUpdate(3, 5);
    list->OnEquipAndUpdate(-1, 3);  // such as that of a carousel without a row
    EXPECT_EQ(std::ranges::count_if(data.all(), [](auto& model) { return model->isEquipped; }), 1);
    EXPECT_TRUE(data[3].isEquipped);
}

// Whatever gets in the way of what, the list shows what the models say, few rows are alive, and the next arrow moves
// it.
TEST_F(ScrollAdapterTest, AnHourOfTouchesLeavesNoDeadEnd) {
    show(R"(
Node  at=fill
  Scroll cards  at=topLeft size=1000,1200
    + QorGeneralScrollAdapter  spacing=20
      scrollItems  blueprint=Plain
      scrollItems  blueprint=Opening
    + QorGeneralScrollSnap
    + QorGeneralScrollPagination  paginationParent=dots
    + QorGeneralScrollButtonNavigation  nextButton.button=next prevButton.button=previous
  SecondaryButton previous  at=bottomLeft margin=48 text="Back"
  SecondaryButton next  at=bottomRight margin=48 text="Next"
  Node dots  at=bottom size=fit,fit layout=row

Card Plain  size=fill,200
  + AdapterRow

Card Opening  size=fill,100
  + QorGeneralExpandableItemAction  expandCollapseButton=open
  SecondaryButton open  text="Open"
  Node expandContent
)");
    auto& snap = *list->node().get<QorGeneralScrollSnap>();
    Node& page = *list->node().parent();
    auto& dots = *list->node().get<QorGeneralScrollPagination>();
    Element& bar = *Element::of(list->node().findBelow<ScrollBar>()->node());
    Random random(4711);
    int made = 0, opened = 0;
    std::vector<QorGeneralData::Model> models;
    // Zero, one draw in four, makes an opening row. made gives each plain model a number of its
    // own, so a row left with another's content is noticed.
    for (int i = 0; i < 10'000; ++i) models.push_back(random.between(0, 4) ? plain(made++) : opening());
    list->data.ResetItems(models);
    run(0.1);
    const Vec2 inside = middle(Element::on(list->node()));
    auto step = [&] {
        const int count = list->data.Count();
        switch (random.between(0, 11)) {
            case 0: return swipe(inside, inside + Vec2(0, random.between(-500.0f, 500.0f)), 4);
            case 1: return tap(middle(*Element::of(page.child("next"))));
            case 2: return tap(middle(*Element::of(page.child("previous"))));
            case 3:
                return void(list->ScrollTo(random.between(0, count),
                                           random.between(0, 2) ? Scrolling::Smoothly : Scrolling::AtOnce));
            case 4: return list->data.InsertItems(random.between(0, 3), {plain(made++), opening()});
            // The count may reach past the end: from the last row, up to three are asked for.
            case 5: return list->data.RemoveItems(random.between(0, count), random.between(1, 4));
            // The snap may refuse, for instance while it is already on its way, and that is no
            // failure here.
            case 6: return void(snap.GotoIndex(random.between(0, count)).ifPossible());
            case 7: return snap.StartAutoScroll(AutoScrollType::INCREMENT, 1);
            case 8: return dots.GotoIndex(random.between(0, count));
            case 9: return swipe(middle(bar), middle(bar) + Vec2(0, random.between(-300.0f, 300.0f)), 4);
            default: return tap(inside + Vec2(random.between(-400.0f, 400.0f), random.between(-500.0f, 500.0f)));
        }
    };
    for (int i = 0; world.time.game < 3600; ++i) {
        step();
        // Up to half a second, so the next step can meet a scroll or an expansion that is still
        // under way.
        run(random.between(0.0f, 0.5f));
        ASSERT_TRUE(showsItsModels()) << i;
        ASSERT_TRUE(standsInOrder(20)) << i;
        // Counts the rounds that end with a row expanded, not the openings; the check after the
        // loop makes sure that the mix did open rows.
        opened += list->expandedIndex() >= 0;
        // The closest rows are 120 apart, 100 and a gap, so about eleven can show in 1200; 20
        // leaves some for the margins.
        ASSERT_LE(list->visibleHolders().size(), 20u) << i;
        if (i % 20) continue;
        run(1);  // it has come to rest
        const int before = snap.GetCurrentSnappedIndex();
        tap(middle(*Element::of(page.child("next"))));
        run(1);
        ASSERT_NE(snap.GetCurrentSnappedIndex(), before) << i;
    }
    EXPECT_GT(opened, 50);
}

// It would pull the list away from under it.
TEST_F(ScrollAdapterTest, AFingerOnTheScrollBarKeepsTheList) {
    show(
        "Scroll  at=topLeft size=1000,1200\n  + QorGeneralScrollAdapter\n    scrollItems  blueprint=Plain\n"
        "  + QorGeneralScrollSnap\n\nCard Plain  size=fill,200\n");
    for (int i = 0; i < 30; ++i) list->data.InsertOneAtEnd(std::make_shared<BasicModel>("Plain"));
    run(0.5);
    (void)list->ScrollTo(10);
    run(0.5);
    const Vec2 handle = middle(*Element::of(list->node().findBelow<ScrollBar>()->handle->node()));
    const float before = list->rows().offset();
    // drag leaves the finger down, so for the next second the snap has to wait; PointerUp comes
    // only after that.
    drag(handle, handle + Vec2(0, 63), 5);
    const float held = list->rows().offset();
    EXPECT_GT(held, before + 200);
    run(1);
    EXPECT_FLOAT_EQ(list->rows().offset(), held);
    touch(InputKind::PointerUp, handle + Vec2(0, 63));
    run(1);
    EXPECT_NE(list->rows().offset(), held);  // one row comes to the middle
}

TEST_F(ScrollAdapterTest, ACarouselComesToRestWithOneRowInTheMiddle) {
    // The padding of 200 is half of what a card 600 wide leaves of the 1000, so the first and last
    // card can stand in the middle too.
    show(R"(
Node  at=fill
  Scroll cards  at=center size=1000,600
    + QorGeneralScrollAdapter  orientation=horizontal spacing=40 listPadding=200,0
      scrollItems  blueprint=Plain
    + QorGeneralScrollSnap
    + QorGeneralScrollPagination  paginationParent=dots paginationBlueprint=Dot
    + QorGeneralScrollButtonNavigation  nextButton.button=next prevButton.button=previous
  Node dots  at=bottom size=fit,fit layout=row
  SecondaryButton next  at=bottomRight text="Next"
  SecondaryButton previous  at=bottomLeft text="Back"

Card Plain  size=600,fill
  + AdapterRow

QorToggle Dot  size=96,96
)");
    auto& snap = *list->node().get<QorGeneralScrollSnap>();
    for (int i = 0; i < 5; ++i) list->data.InsertOneAtEnd(plain(i));
    run(0.5);
    EXPECT_EQ(snap.GetCurrentSnappedIndex(), 0);
    const Vec2 inside = middle(Element::on(list->node()));
    // Rows are 640 apart, 600 and a gap of 40. After a drag of 400 row 1 lacks 240 while row 0 is
    // 400 away, so the snap takes row 1.
    drag(inside, inside - Vec2(400, 0), 10);
    run(0.2);
    touch(InputKind::PointerUp, inside - Vec2(400, 0));
    run(1);
    EXPECT_EQ(snap.GetCurrentSnappedIndex(), 1);
    EXPECT_NEAR(middle(*Element::of(list->holderOf(1)->root())).x, inside.x, 1);
    Node& dots = *list->node().parent()->child("dots");
    ASSERT_EQ(dots.children().size(), 5u);
    auto lit = [&] {
        std::string all;
        for (Node* dot : dots.children()) all += dot->get<Toggle>()->isOn() ? "x" : ".";
        return all;
    };
    EXPECT_EQ(lit(), ".x...");
    tap(middle(*Element::of(dots.children()[4])));
    run(0.1);
    EXPECT_EQ(lit(), "....x");  // on the way, too
    tap(middle(*Element::of(dots.children()[2])));
    EXPECT_EQ(lit(), "....x") << "another one is refused meanwhile";
    bool isRefused = false;
    // The refusal is heard at once, without a frame in between.
    snap.GotoIndex(2).catchError(&listener, [&](const Failure&) { isRefused = true; });
    EXPECT_TRUE(isRefused);
    run(1);
    EXPECT_EQ(snap.GetCurrentSnappedIndex(), 4);
    EXPECT_TRUE(snap.DidReachExtremity(AutoScrollType::INCREMENT));
    // A tap on the lit dot must not switch its toggle off.
    tap(middle(*Element::of(dots.children()[4])));  // it is there already
    run(0.5);
    EXPECT_EQ(lit(), "....x");
    snap.ScrollToNext();  // round
    run(1);
    EXPECT_EQ(snap.GetCurrentSnappedIndex(), 0);
    snap.GotoIndex(4);
    run(0.05);
    touch(InputKind::PointerDown, inside);  // stops it: it is no dead end
    touch(InputKind::PointerUp, inside);
    run(1);
    // Where the stopped list settles is left open; what counts is that the next step still moves
    // it.
    const int now = snap.GetCurrentSnappedIndex();
    snap.ScrollToNext();
    run(1);
    EXPECT_NE(snap.GetCurrentSnappedIndex(), now);
}
