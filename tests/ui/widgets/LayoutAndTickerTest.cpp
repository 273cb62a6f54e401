/*
 * Builds pages from blueprint text and checks where the layout puts things, and what the ticker,
 * the flying coins, the reshaping panel and the generated list rows do as time passes. The grid
 * tests lay out small cells of known size and compare their edges with positions that can be
 * worked out by hand. The other tests run the world for a while and collect what they see or hear
 * in a list, a string or a counter. These records are compared between the phases of a test, so
 * the order of running, clearing and checking matters.
 */
#include "engine/blueprint/States.h"
#include "ui/repertoire/ColumnGrid.h"
#include "ui/repertoire/QorDoRectTransform.h"
#include "ui/repertoire/QorGeneralInstantiation.h"
#include "ui/widgets/NewsTicker.h"
#include "ui/widgets/SpawnedObjects.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct LayoutAndTickerTest : WidgetFixture {
    // The left or upper edges of all children, within their grid.
    std::vector<float> places(const Node& grid, Element::Axis axis) {
        std::vector<float> found;
        // Edges are measured from the grid's own corner, so it does not matter where the grid
        // stands. The results keep the order of the children, and a larger Y lies further down.
        const Vec2 corner = topLeft(*Element::of(grid));
        for (Node* child : grid.children()) found.push_back(topLeft(*Element::of(child))[axis] - corner[axis]);
        return found;
    }
    static std::string cells(std::initializer_list<Vec2> sizes) {
        std::string text;
        // Sizes are cut to whole numbers. The indent of two makes these lines children of a Node
        // that starts at the margin.
        for (Vec2 size : sizes)
            text += "  Node  size=" + std::to_string(int(size.x)) + "," + std::to_string(int(size.y)) + "\n";
        return text;
    }
    using Places = std::vector<float>;
};

}

TEST_F(LayoutAndTickerTest, EachColumnStacksItsOwnCells) {
    for (std::string name : {"GridLayoutGroup", "ResponsiveGridLayoutGroup"}) {
        Node& grid = build("Node  at=topLeft size=210,100\n  + " + name +
                           "  childForceExpand=false spacing=10,5\n  state wide  spacing=40,5\n" +
                           cells({{100, 10}, {80, 20}, {120, 30}, {60, 40}, {90, 50}}));
        // Cells go to the two columns in turn. The first column is as wide as its widest cell,
        // 120, and with the gap of 10 the second starts at 130.
        EXPECT_EQ(places(grid, Element::X), (Places{0, 130, 0, 130, 0}));
        // The first column has the heights 10, 30 and 50: 10 + 5 = 15, then 15 + 30 + 5 = 50. The
        // second counts for itself: 20 + 5 = 25.
        EXPECT_EQ(places(grid, Element::Y), (Places{0, 0, 15, 25, 50}));
        auto& group = *grid.get<GridLayoutGroup>();
        // 120 + 10 + 80 across, and 10 + 5 + 30 + 5 + 50 down, which is the taller of the two
        // columns.
        EXPECT_FLOAT_EQ(group.measure(Element::X).preferred, 210);
        EXPECT_FLOAT_EQ(group.measure(Element::Y).preferred, 100);
        // In one frame a cell comes, one goes and one grows.
        grid.children()[1]->destroy();
        Element::on(Node::create("New", &grid)).setSize({Extent::fixed(40), Extent::fixed(15)});
        Element::of(grid.children()[0])->setSize({Extent::fixed(100), Extent::fixed(60)});
        setState(grid, "wide");
        run(0.05);
        canvas.layOutNow();
        // The cells are now 60, 30, 40, 50 and 15 high, and those behind the destroyed one have
        // changed columns. The first column gives 60 + 5 = 65 and 65 + 40 + 5 = 110, the second 30
        // + 5 = 35.
        EXPECT_EQ(places(grid, Element::Y), (Places{0, 0, 65, 35, 110}));
        // The widest cell of the first column is now 100, and the gap of 40 from the new state
        // puts the second at 140.
        EXPECT_EQ(places(grid, Element::X), (Places{0, 140, 0, 140, 0}));
    }
    Node& seven = build("Node  at=topLeft size=300,300\n  + GridLayoutGroup  columns=3\n" +
                        cells({{50, 90}, {50, 20}, {50, 20}, {50, 10}, {50, 10}, {50, 10}, {50, 10}}));
    // The fourth cell goes below the first at 90, although the other two columns end at 20: its
    // number decides, not the room that is left.
    EXPECT_EQ(places(seven, Element::Y), (Places{0, 0, 0, 90, 20, 20, 100}));
    Node& one = build("Node  at=topLeft size=300,300\n  + GridLayoutGroup  columns=0\n" +
                      cells({{50, 90}, {50, 20}, {50, 10}}));
    // Zero columns count as one, so the cells stand at 90 and 90 + 20.
    EXPECT_EQ(places(one, Element::Y), (Places{0, 90, 110}));
}

TEST_F(LayoutAndTickerTest, ColumnsShareTheWidthAndComeAsTheyFit) {
    Node& equal = build("Node  at=topLeft size=400,100\n  + GridLayoutGroup  columns=3 spacing=10,0\n" +
                        cells({{50, 10}, {70, 10}}));
    // Two gaps of 10 leave 380 for three columns, even though there are just two cells.
    EXPECT_NEAR(Element::of(equal.children()[0])->width(), 380 / 3.0f, 0.01f);
    Node& four = build("Node  at=topLeft size=fit,100\n  + ResponsiveGridLayoutGroup  columns=4 spacing=10,0\n" +
                       cells({{50, 10}, {70, 10}}));
    EXPECT_FLOAT_EQ(four.get<GridLayoutGroup>()->measure(Element::X).preferred, 260);
    // Three columns of 100 with two gaps need 320, so one unit less gives two. At 90 not even one
    // fits, and the five asked for remain.
    for (auto [width, columns] : {std::pair(320, 3), {319, 2}, {300, 2}, {90, 5}}) {
        Node& fitted = build("Node  at=topLeft size=" + std::to_string(width) +
                             ",100\n  + GridLayoutGroup  columns=5 fitColumns=true spacing=10,0\n" +
                             cells({{100, 10}, {100, 10}, {100, 10}, {100, 10}, {100, 10}}));
        EXPECT_EQ(fitted.get<GridLayoutGroup>()->columns(), columns) << width;
    }
    Node& turned = build(
        "Node  at=topLeft size=400,100\n"
        "  + GridLayoutGroup  vertical=false childForceExpand=false spacing=0,0\n" +
        cells({{50, 10}, {70, 20}, {30, 15}}));
    // With vertical=false the cells fill two rows in turn. The third stands behind the first at
    // 50, and the second row starts at 15, the height of the tallest cell in the first.
    EXPECT_EQ(places(turned, Element::X), (Places{0, 0, 50}));
    EXPECT_EQ(places(turned, Element::Y), (Places{0, 15, 0}));
}

TEST_F(LayoutAndTickerTest, ColumnsStandInTheMiddle) {
    Node& page = build(
        "Node  at=topLeft size=1000,300\n"
        "  + ResponsiveGridPaddingAdjuster  responsiveGrid=grid itemWidth=300\n"
        "  state small  itemWidth=200\n"
        "  Node grid  at=fill\n    + GridLayoutGroup  spacing=10,0 pad=20,0\n");
    auto& grid = *page.child("grid")->get<GridLayoutGroup>();
    run(0.1);
    EXPECT_EQ(grid.pad.left, 20);  // (1000 - 960) / 2
    setState(page, "small");
    // Five times 200, four gaps of 10 and the same 40 that is part of the 960 above make 1080, and
    // (1000 - 1080) / 2 is -40.
    EXPECT_EQ(grid.pad.left, -40);  // five of them, and four gaps
}

TEST_F(LayoutAndTickerTest, MessagesFollowEachOther) {
    Node& strip = build(R"(
Node  at=topLeft size=1000,80
  + NewsTicker  speed=2
    tickerItemBlueprint=Message

Label Message  size=10,56 textSize=40 lineHeight=56
  + NewsTickerItem
)");
    auto& ticker = *strip.get<NewsTicker>();
    ticker.AddMultipleMessages({"first", "second", "third"}, false);
    std::vector<std::string> seen;
    // Runs by the real clock and looks at the strip after each frame, so a gap or overlap of more
    // than 20 between neighbours fails in the frame where it shows.
    auto watch = [&](double seconds) {
        for (double end = world.time.real + seconds; world.time.real < end;) {
            world.frame();
            float before = 1e9f;
            for (Node* item : strip.children()) {  // each right behind the last one
                const Rect place = Element::of(item)->worldRect();
                if (before < 1e8f) EXPECT_NEAR(place.min.x, before, 20);
                before = place.max.x;
                const std::string text = item->get<Label>()->text();
                // The message stands between the opening "#FF>", four characters long, and the
                // last "<alpha=#00>".
                const std::string word =
                    text.substr(text.find("#FF>") + 4, text.rfind("<alpha=#00>") - text.find("#FF>") - 4);
                // After the first find just the last child counts, as new messages come in at the
                // end. A word equal to the one before is not noted again, or it would be repeated
                // in each frame.
                if (seen.empty() || (item == strip.children().back() && seen.back() != word)) seen.push_back(word);
            }
        }
    };
    watch(0.5);
    EXPECT_TRUE(strip.children().empty());  // not before it is shown
    ticker.Show();
    watch(1.2);
    ticker.InsertNextMessage("news");
    watch(2.5);
    ASSERT_GE(seen.size(), 6u);
    EXPECT_EQ(seen[0] + seen[1], "firstsecond");
    EXPECT_NE(std::ranges::find(seen, "news"), seen.end());
    // From the highest index down, as taking one out moves those behind it forward. Of the three
    // messages and the news one is left.
    ticker.RemoveMessage(3), ticker.RemoveMessage(2), ticker.RemoveMessage(1);
    watch(2);
    EXPECT_EQ(seen.back(), ticker.messages.at(0));  // the next one was gone
    ticker.ClearAllMessages();
    watch(5);
    EXPECT_TRUE(strip.children().empty());
}

TEST_F(LayoutAndTickerTest, CoinsFlyIntoTheWallet) {
    Node& page = build(R"(
Node  at=fill
  Node bag  at=bottom size=100,100
    + UISpawnedObjectOrigin  Clones=5 cloneDestination=wallet
      cloneTemplate=FlyingCoin
  Node wallet  at=topRight size=60,60
    + UISpawnedObjectDestination

Image FlyingCoin  size=72,72 sprite=coin
)");
    auto& origin = *page.child("bag")->get<UISpawnedObjectOrigin>();
    EXPECT_FLOAT_EQ(origin.DurationOfAnim(), 0.9f);
    std::string story;
    Object listener;
    auto listen = [&](Event<>& event, char letter) {
        // The letter is copied because the subscription outlives this call, while the story is
        // shared by the five events.
        event.subscribe(&listener, [&story, letter] { story += letter; });
    };
    listen(origin.spawnEvents, 's'), listen(origin.spawnStartEvents, '!'), listen(origin.deathEvents, 'd');
    listen(page.child("wallet")->get<UISpawnedObjectDestination>()->hitEvents, 'h');
    listen(origin.spawnCompleteEvents, '.');
    const std::size_t before = page.children().size();
    origin.OnSpawnClones();
    run(1.2);
    // The start is told once, after the first coin. Later each coin hits the wallet before its own
    // end is told, and the completion is not due yet.
    EXPECT_EQ(story, "s!sssshdhdhdhdhd");
    EXPECT_EQ(page.children().size(), before);
    run(1);
    EXPECT_EQ(story.back(), '.');
    origin.OnSpawnClones();
    run(0.3);
    // The coins are 0.3 seconds into a flight of 0.9. From here on the disabled origin must let
    // nothing more be heard, not even a hit.
    story.clear();
    origin.setEnabled(false);
    run(3);
    EXPECT_EQ(story, "");
}

TEST_F(LayoutAndTickerTest, APanelTakesAnotherShapeAndItsRowsComeFromTheBlueprint) {
    Node& panel = build(R"(
Node  at=topLeft size=100,100
  + QorDoRectTransform
    ONTweenParameters  duration=0.2 startPivot=0,1 endPivot=0,1 startAnchorMin=0,1 startAnchorMax=0,1 endAnchorMin=0,1
      endAnchorMax=1,1 startSizeDelta=100,100 endSizeDelta=-40,300
)");
    int completed = 0;
    auto& reshape = *panel.get<QorDoRectTransform>();
    reshape.events.OnONTweenComplete.subscribe(&reshape, [&] { ++completed; });
    reshape.TweenOn();
    run(0.3);
    EXPECT_EQ(completed, 1);
    // The end anchors span the parent's width of 1080, so a size delta of -40 gives 1040. They
    // meet in height, so there the delta is the size itself.
    EXPECT_EQ(Element::of(panel)->extent(), Vec2(1040, 300));

    Node& list = build(R"(
Scroll  at=fill
  + QorGeneralScrollAdapter
    scrollItems  blueprint=Hint
    scrollItems  blueprint=Question
  + QorGeneralInstantiation
    instantiationItems  blueprint=Hint duplicate=2
    instantiationItems  blueprint=Question
      expandableSettings
        contentBlueprints  blueprint=Answer
        contentBlueprints  blueprint=Answer
    instantiationItems  blueprint=Question expandableSettings.forceHeight=150

Card Hint  size=fill,80
Card Question  size=fill,80
Card Answer  size=fill,40
)");
    run(0.1);
    auto& data = list.get<QorGeneralScrollAdapter>()->data;
    // duplicate=2 adds two rows to the first one, so three hints stand before the two questions.
    ASSERT_EQ(data.Count(), 5);
    // Two answers of 40 make 80. The cast to a reference throws if the row is of another kind.
    EXPECT_FLOAT_EQ(dynamic_cast<BasicExpandableModel&>(data[3]).ExpandHeight(), 80);
    EXPECT_FLOAT_EQ(dynamic_cast<BasicExpandableModel&>(data[4]).ExpandHeight(), 150);
}
