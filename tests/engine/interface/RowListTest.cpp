#include "engine/interface/RowList.h"

#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

namespace {

struct RowListTest : InterfaceFixture, RowList::Source {
    Element& window = box(root, {0, 0}, {600, 1000}, "window");
    ScrollView& view = window.node().add<ScrollView>();
    RowList& list = element(window.node(), "content").node().add<RowList>();
    std::size_t rows = 5000;
    int made = 0;
    std::map<Node*, std::size_t> bound;
    std::map<std::size_t, float> grows;  // to which size a row goes when it is bound

    std::size_t count() override { return rows; }
    float sizeOf(std::size_t row) override { return row % 2 ? 100 : 140; }
    std::string_view kindOf(std::size_t row) override { return row % 2 ? "odd" : "even"; }
    Node& make(std::size_t, Node& parent) override { return ++made, Node::create("Row", &parent); }
    void bind(std::size_t row, Node& node) override {
        bound[&node] = row;
        if (grows.count(row)) list.resized(row, grows[row]);
    }
    float seenAt(std::size_t row) { return topLeft(*Element::of(*list.nodeOf(row))).y; }
    void release(Node& node) override { bound.erase(&node); }
};

}

TEST_F(RowListTest, OnlyTheRowsOfTheWindowAreAlive) {
    list.setSource(this);
    list.gap = 20;
    world.frame();
    float length = 2500 * 240 + 4999 * 20;
    EXPECT_EQ(Element::of(list.node())->height(), length);
    for (std::size_t row : {0u, 1200u, 4999u, 37u}) {
        list.scrollTo(row, Seconds(0));
        world.frame();
        Node* node = list.nodeOf(row);
        ASSERT_TRUE(node) << row;
        EXPECT_EQ(bound[node], row);
        if (row < 4990) {
            EXPECT_EQ(topLeft(*Element::of(*node)).y, 0) << row;
        }
    }
    EXPECT_LE(made, 16);
    EXPECT_LE(bound.size(), 14u);
}

TEST_F(RowListTest, ChangesMoveTheRowsThatStay) {
    rows = 10;
    list.setSource(this);
    world.frame();
    Node* third = list.nodeOf(3);
    rows = 11;
    list.inserted(1, 1);
    list.refresh();
    EXPECT_EQ(list.nodeOf(4), third);
    EXPECT_EQ(topLeft(*Element::of(*third)).y, 140 + 100 + 100 + 140);
    list.resized(0, 40);
    list.refresh();
    EXPECT_EQ(topLeft(*Element::of(*third)).y, 380);
    rows = 10;
    list.removed(1, 1);
    list.refresh();
    EXPECT_EQ(list.nodeOf(3), third);
}

TEST_F(RowListTest, RowsThatAreFreeTakeTurnsIfWanted) {
    for (bool reusesNewest : {true, false}) {
        rows = 6;
        list.reusesNewest = reusesNewest;
        list.setSource(this);
        world.frame();
        Node *first = list.nodeOf(0), *second = list.nodeOf(2);
        rows = 5, list.removed(0, 1);
        rows = 4, list.removed(1, 1);
        rows = 5, list.inserted(0, 1);
        list.refresh();
        EXPECT_EQ(list.nodeOf(0), reusesNewest ? second : first);
    }
}

TEST_F(RowListTest, RowsMaySizeThemselvesWhenTheyAreBound) {
    grows = {{0, 40}, {2, 300}};
    list.setSource(this);
    world.frame();
    EXPECT_EQ(seenAt(1), 40);
    EXPECT_EQ(seenAt(3), 440);
    grows = {{20, 10}, {21, 10}, {22, 10}, {23, 10}, {24, 10}, {25, 10}, {26, 10}, {27, 10}, {28, 10}, {29, 10}};
    list.scrollTo(20, Seconds(0));
    world.frame();
    for (float top : {0.0f, 1100.0f})
        EXPECT_TRUE(list.nodeOf(*list.rowAt(list.offset() + top))) << top;  // others came in at once
}

TEST_F(RowListTest, ArrivesAtTheRowWhateverGrowsOnTheWay) {
    for (std::size_t row = 1; row < 2000; row += 2) grows[row] = float(300 + row);
    list.setSource(this);
    world.frame();
    for (Seconds duration : {Seconds(0.5), Seconds(0)})
        for (std::size_t row : {1000u, 20u}) {
            auto there = list.scrollTo(row, duration, 0.5f, 0.5f);
            while (there.isPending()) world.frame();
            world.frame();
            EXPECT_EQ(seenAt(row), 500 - 70) << row;
        }
}

TEST_F(RowListTest, AFingerStopsAScrollForGood) {
    list.setSource(this);
    world.frame();
    auto glide = list.scrollTo(1000, Seconds(0.5));
    for (int i = 0; i < 10; ++i) world.frame();
    touch(InputKind::PointerDown, {300, 500});
    world.frame();
    EXPECT_TRUE(glide.isResolved());
    float at = list.offset();
    EXPECT_LT(at, 100'000);
    list.resized(4000, 500);
    world.frame(), world.frame();
    EXPECT_EQ(list.offset(), at);
}

TEST_F(RowListTest, WhatIsSeenStaysWhenSomethingAboveGrows) {
    list.setSource(this);
    world.frame();
    view.scrollTo({0, 1000 * 120}, Seconds(0));  // as a caller of the view alone does
    world.frame();
    EXPECT_EQ(seenAt(1000), 0);
    list.resized(0, 5000);
    world.frame();
    EXPECT_EQ(seenAt(1000), 0);
    list.resized(1000, 0);  // one that opens at the edge opens into the window
    list.resized(1000, 300);
    world.frame();
    EXPECT_EQ(seenAt(1000), 0);

    world.part<PointerInput>().setDragThreshold(5);
    touch(InputKind::PointerDown, {300, 500});
    touch(InputKind::PointerMove, {300, 490});
    world.frame();
    float from = seenAt(1000);
    list.resized(3, 5000);
    touch(InputKind::PointerMove, {300, 470});
    world.frame(), world.frame();
    EXPECT_EQ(seenAt(1000), from - 20);
    EXPECT_LT(std::abs(view.velocity().y), 1000);  // of the finger alone
}

TEST_F(RowListTest, FollowsTheFingerRollsOnAndSpringsBack) {
    rows = 100;
    list.setSource(this);
    world.frame();
    world.part<PointerInput>().setDragThreshold(5);
    touch(InputKind::PointerDown, {300, 900});
    world.frame();
    for (int y = 880; y >= 500; y -= 40) touch(InputKind::PointerMove, {300, float(y)}), world.frame();
    EXPECT_FLOAT_EQ(list.offset(), 360);           // from where the drag began
    touch(InputKind::PointerDown, {100, 100}, 2);  // another finger changes nothing
    touch(InputKind::PointerMove, {100, 400}, 2), world.frame();
    touch(InputKind::PointerUp, {100, 400}, 2);
    EXPECT_FLOAT_EQ(list.offset(), 360);
    for (int y = 480; y >= 400; y -= 40) touch(InputKind::PointerMove, {300, float(y)}), world.frame();
    touch(InputKind::PointerUp, {300, 400});
    world.frame(), world.frame();
    EXPECT_GT(list.offset(), 470);
    for (int i = 0; i < 600; ++i) world.frame();
    EXPECT_EQ(view.velocity(), Vec2(0));

    touch(InputKind::PointerDown, {300, 400});
    touch(InputKind::PointerMove, {300, 300}), world.frame();
    view.node().setActive(false);  // such as by a screen that leaves
    touch(InputKind::PointerUp, {300, 300}), world.frame();
    view.node().setActive(true);

    view.scrollTo({0, 0}, Seconds(0));
    touch(InputKind::PointerDown, {300, 100});
    for (int y = 100; y <= 900; y += 100) touch(InputKind::PointerMove, {300, float(y)}), world.frame();
    EXPECT_LT(list.offset(), -100);
    EXPECT_GT(list.offset(), -500);
    touch(InputKind::PointerUp, {300, 900});
    for (int i = 0; i < 120; ++i) world.frame();
    EXPECT_NEAR(list.offset(), 0, 0.01f);
}

TEST_F(RowListTest, EachRowIsDrawnOverTheOneBefore) {
    list.setSource(this);
    world.frame();
    for (std::size_t row : {6u, 40u, 3u, 5u}) {
        list.scrollTo(row, Seconds(0));
        world.frame();
        EXPECT_TRUE(std::ranges::is_sorted(list.alive(), {}, [](auto& each) { return each.node->siblingIndex(); }))
            << row;
    }
}

// As in a chat: somebody who reads further up keeps that in sight while new lines come in below.
TEST_F(RowListTest, AListThatGrowsUpwardsLeavesWhatIsReadInPlace) {
    rows = 2;
    list.growsUpwards = true;
    list.setSource(this);
    world.frame();
    EXPECT_EQ(seenAt(0), 860) << "the first row stands lowest, also in a short list";
    EXPECT_EQ(seenAt(1), 760);
    rows = 100;
    list.reset();
    list.scrollTo(50, Seconds(0));
    world.frame();
    const float before = seenAt(50);
    ++rows;
    list.inserted(0, 1);
    world.frame();
    EXPECT_EQ(seenAt(51), before);
    list.scrollTo(0, Seconds(0));
    world.frame();
    EXPECT_EQ(seenAt(0), 860);
}
