/*
 * Lays out small scenes and compares where lines, panels, synced edges, fitted elements and list
 * rows end up. A run or a frame lets the followers read their targets before the checks;
 * setPositions and setIndex work at once and are checked straight away. The expected numbers
 * follow mostly from the sizes and margins in the blueprint text.
 */
#include "ui/repertoire/FollowingElements.h"
#include "ui/repertoire/ListDecorations.h"
#include "ui/widgets/SpotlightController.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

TEST_F(WidgetFixture, EdgesFollowOthers) {
    Node& screen = build(R"(
Node  at=topLeft size=1000,1000
  Node line  at=center size=8,100
    + LineBetweenSprites  rect1=a rect2=b
  Node a  at=topLeft size=0,0 margin=100,100
  Node b  at=topLeft size=0,0 margin=400,500
  Node hole  at=center size=100.2,99.8 offset=-200.2,100.2  // the panels around it meet at whole pixels
  Node spot  at=fill
    + SpotlightController  padding=10
    Node center  at=center size=10,10
    Node top  at=top size=fill,0
    Node bottom  at=bottom size=fill,0
    Node left  at=left size=0,fill
    Node right  at=right size=0,fill
)");
    screen.findBelow<SpotlightController>()->spotlightOnRect(Element::of(*screen.child("hole")));
    run(0.05);
    Element& line = *Element::of(*screen.child("line"));
    // From (100,100) to (400,500) is 300 across and 400 down: length 500, middle (250,300) and a
    // lean of 300 / 500 = 0.6. The sign is dropped, since the line may point either way.
    EXPECT_NEAR(line.height(), 500, 0.1f);
    EXPECT_NEAR(topLeft(*Element::of(*screen.child("a"))).x, 100, 0.1f);
    EXPECT_NEAR(middle(line).x, 250, 0.1f);
    EXPECT_NEAR(middle(line).y, 300, 0.1f);
    EXPECT_NEAR(std::abs(line.node().up().x), 0.6f, 0.01f);

    auto panel = [&](const char* name) { return Element::of(*screen.child(std::string("spot/") + name)); };
    // Across, the hole runs from 249.7 to 349.9; with the padding of 10 that is 239.7 to 359.9,
    // rounded to 240 and 360. Down, 349.9 to 449.7 becomes 340 to 460. The other panels fill the
    // rest, such as 1000 - 360 = 640 on the right.
    EXPECT_EQ(topLeft(*panel("center")), Vec2(240, 340));
    EXPECT_EQ(panel("center")->extent(), Vec2(120, 120));
    EXPECT_EQ(panel("top")->height(), 340);
    EXPECT_EQ(panel("bottom")->height(), 540);
    EXPECT_EQ(panel("left")->width(), 240);
    EXPECT_EQ(panel("right")->width(), 640);
    EXPECT_EQ(panel("right")->height(), 120);
}

TEST_F(WidgetFixture, EachEdgeHasItsOwnTarget) {
    // The edges of other lie at left 40, top 100, right 940 and bottom 800. The offsets move
    // inwards from there, to 41, 102, 937 and 796. An edge without a target keeps its own margin,
    // as in the first case.
    struct {
        const char* targets;
        Vec2 from, to;
    } cases[] = {
        {"", {10, 20}, {970, 960}},
        {"topPositionSync=other", {10, 102}, {970, 960}},
        {"bottomPositionSync=other", {10, 20}, {970, 796}},
        {"leftPositionSync=other", {41, 20}, {970, 960}},
        {"rightPositionSync=other", {10, 20}, {937, 960}},
        {"topPositionSync=other leftPositionSync=other rightPositionSync=other", {41, 102}, {937, 960}},
    };
    for (auto& each : cases) {
        Node& screen = build(
            "Node  at=topLeft size=1000,1000\n  Node other  at=fill margin=40,100,60,200\n"
            "  Node own  at=fill margin=10,20,30,40\n    + SyncAnchors  offsets=1,2,3,4 " +
            std::string(each.targets) + "\n");
        run(0.05);
        Element& own = *Element::of(*screen.child("own"));
        EXPECT_EQ(topLeft(own), each.from) << each.targets;
        EXPECT_EQ(own.extent(), each.to - each.from) << each.targets;
    }
}

TEST_F(WidgetFixture, ALineReachesThroughTheWorld) {
    Node& line = build("Node  size=0,0\n  + LineBetweenTransforms\n  Node lineRect  size=6,10\n");
    auto& between = *line.get<LineBetweenTransforms>();
    // The length goes into the height of lineRect while its width stays 6; (10,2,0) to (40,2,40)
    // is 30 and 40 apart, so 50.
    struct {
        Vec3 start, end;
        float length;
    } cases[] = {{{0, 0, 0}, {0, 0, 40}, 40},
                 {{10, 2, 0}, {40, 2, 40}, 50},
                 {{0, 0, 0}, {0, 30, 0}, 30},
                 {{7, 7, 7}, {7, 7, 7}, 0}};
    for (auto& each : cases) {
        between.setPositions(nullptr, each.start, each.end);
        EXPECT_EQ(between.lineRect->sizeDelta(), Vec2(6, each.length));
        EXPECT_NEAR(glm::distance(line.position(), (each.start + each.end) * 0.5f), 0, 1e-3f);
        // Equal ends give no direction, so the line has to fall back to no rotation, although the
        // case before had turned it.
        if (each.length > 0)
            EXPECT_NEAR(glm::dot(line.forward(), normalized(each.end - each.start)), 1, 1e-4f);
        else
            EXPECT_EQ(line.rotation(), Quat(1, 0, 0, 0));
    }
    Node &ball = Node::create("ball"), &cup = Node::create("cup");
    // With two nodes set, the line follows them by itself; ball stays at the origin, so the cup at
    // 12 gives the length.
    between.trans1 = ball, between.trans2 = cup;
    cup.setPosition({0, 0, 12});
    run(0.05);
    EXPECT_EQ(between.lineRect->sizeDelta().y, 12);
}

TEST_F(WidgetFixture, AWideElementShrinksIntoItsParent) {
    // The scale is the parent's 1000 by the width plus padding, at most 1 and at least minScale:
    // 1000 / (2000 + 500) = 0.4. lost is the height given up, 200 * (1 - 0.4) = 120. The last case
    // sets no minWidth, so its 100 counts as the default, 1244.
    struct {
        const char* settings;
        float width, scale, lost;
    } cases[] = {
        {"minWidth=0", 500, 1, 0},  // there is room
        {"minWidth=0", 2000, 0.5f, 100},
        {"minWidth=0 padding=500", 2000, 0.4f, 120},
        {"minWidth=0 minScale=0.8", 2000, 0.8f, 40},
        {"", 100, 1000 / 1244.0f, 200 * (1 - 1000 / 1244.0f)},
    };
    for (auto& each : cases) {
        Node& parent =
            build("Node  at=topLeft size=1000,1000\n  Node wide  at=center size=" + std::to_string(int(each.width)) +
                  ",200\n    + ScaleToFitParent  " + each.settings + "\n");
        world.frame();
        auto& fitted = *parent.findBelow<ScaleToFitParent>();
        EXPECT_NEAR(fitted.node().localScale().x, each.scale, 1e-4f) << each.settings;
        EXPECT_NEAR(fitted.getSizeDiff(), each.lost, 0.01f) << each.settings;
    }
}

TEST_F(WidgetFixture, RowsAlternateAndGrowTowardsTheMiddle) {
    Node& screen = build(R"(
ScrollView  at=topLeft size=1000,200 horizontal=true vertical=false movement=free
  + GrowFromCenterScroll
  Node content  at=left size=1000,fill
    Stripe  at=center
    Stripe  at=center offset=20,0
    Stripe  at=center offset=-300,0

Node Stripe  size=100,100
  + ZebraStripe
  Image bgAlternating  at=fill active=false
)");
    run(0.05);
    auto rows = screen.child("content")->children();
    // Full size in the middle, less with distance: 0.92 at 20 away, 0.8 at 300.
    EXPECT_EQ(rows[0]->localScale().x, 1);
    EXPECT_NEAR(rows[1]->localScale().x, 0.92f, 0.001f);
    EXPECT_NEAR(rows[2]->localScale().x, 0.8f, 0.001f);
    for (std::size_t i = 0; i < 3; ++i) EXPECT_EQ(rows[i]->child("bgAlternating")->isActive(), i == 1);

    // A list uses its rows again.
    auto& first = *rows[0]->get<ZebraStripe>();
    // An odd index shows the background and an even one hides it, so 7 and then 4 switch the same
    // row on and off again.
    for (int index : {7, 4}) {
        first.setIndex(index);
        EXPECT_EQ(rows[0]->child("bgAlternating")->isActive(), index == 7);
    }
}
