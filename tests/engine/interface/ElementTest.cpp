/*
 * Places elements on a canvas of 1080x1920 and compares their rectangles, in pixels from the top
 * left, with numbers worked out by hand. The tests go from a single element with its place, margin
 * and offset over anchors, pivots and changes of parent to rows and columns that share out their
 * room. Where a parent's new size or a LinearLayout decides the result, canvas.layOutNow() has to
 * come before the reading.
 */
#include "engine/interface/Element.h"

#include "engine/interface/InterfaceFixture.h"
#include "engine/interface/Label.h"

using namespace engine;

namespace {
using ElementTest = InterfaceFixture;
using Kind = Extent::Kind;
}

TEST_F(ElementTest, StandsWhereItsKeysSay) {
    struct Case {
        Place at;
        const char* size;
        const char* margin;
        Vec2 offset, topLeft, extent;
    };
    // Margins read left, top, right, bottom; two numbers stand for the sides and for top and
    // bottom. An offset counts upwards, so at the bottom right x is 1080 - 100 - 10 + 5 = 975 and
    // y is 1920 - 50 - 20 - 7 = 1843. What fills loses its margins, 1080 - 48 - 48 = 984, and a
    // negative margin makes it larger, 1080 + 8 + 8 = 1096.
    const Case cases[] = {
        {Place::topLeft, "100,50", "10", {0, 0}, {10, 10}, {100, 50}},
        {Place::bottomRight, "100,50", "10,20", {5, 7}, {1080 - 110 + 5, 1920 - 70 - 7}, {100, 50}},
        {Place::center, "100,50", "0", {0, 0}, {490, 935}, {100, 50}},
        {Place::top, "fill,50", "48,20,48,0", {0, 0}, {48, 20}, {984, 50}},
        {Place::fill, "fill,fill", "-8", {0, 0}, {-8, -8}, {1096, 1936}},
    };
    for (auto& each : cases) {
        Element& made = element(root);
        made.setAt(each.at);
        made.setSize(*TextForm<Extents>::read(each.size));
        made.setMargin(*TextForm<Edges>::read(each.margin));
        made.setOffset(each.offset);
        EXPECT_EQ(topLeft(made), each.topLeft) << each.size;
        EXPECT_EQ(made.extent(), each.extent) << each.size;
    }
}

TEST_F(ElementTest, AnchorsGiveTheSameRectangleFromEverySide) {
    Element& parent = box(root, {0, 0}, {400, 200});
    Element& child = element(parent.node());
    // Anchored to the whole upper edge, y upwards: the width is 400 - 10 - 10 = 380, and the
    // height reaches from 60 below that edge up to it.
    child.setAnchors({0, 1}, {1, 1});
    child.setOffsets({10, -60}, {-10, 0});
    EXPECT_EQ(child.extent(), Vec2(380, 60));
    EXPECT_EQ(child.offsetMin(), Vec2(10, -60));
    child.setSizeAlong(Element::X, 100);
    EXPECT_EQ(child.width(), 100);
    // 30 from the right edge and 50 wide: the left side is at 400 - 30 - 50 = 320.
    child.setInset(Element::Edge::Right, 30, 50);
    EXPECT_EQ(topLeft(child).x, 320);
    // The node's own place counts too, and stays when the parent grows.
    child.node().setLocalPosition({0, 0, 0});
    // The middle of the child is now on that of the parent: 200 - 25 = 175.
    EXPECT_EQ(topLeft(child).x, 175);
    parent.setSizeDelta({600, 200});
    canvas.layOutNow();
    // The inset has anchored the child to the right edge, which moves from 400 to 600 and takes
    // the child 200 along.
    EXPECT_EQ(topLeft(child).x, 375);
}

TEST_F(ElementTest, WhatIsInsideFollowsThePivot) {
    Element& sign = box(root, {0, 0}, {200, 100});
    sign.setAnchors({0, 0}, {0, 0});
    sign.setAnchoredPosition({300, 300});
    Element& text = box(sign.node(), {10, 20}, {50, 30});
    canvas.layOutNow();
    const Vec2 inside = topLeft(text) - topLeft(sign);
    const float before = topLeft(sign).x;
    // The anchored position is that of the pivot. It stays while the pivot goes from the middle to
    // the right edge, so the sign moves left by half its width of 200, and the text with it.
    sign.setPivot({1, 0.5f});
    canvas.layOutNow();
    EXPECT_EQ(topLeft(sign).x, before - 100);
    EXPECT_EQ(topLeft(text) - topLeft(sign), inside);
}

TEST_F(ElementTest, KeepsItsPlaceInTheWorldBelowAnotherParent) {
    Element& small = box(root, {100, 50}, {400, 200});
    Element& large = box(root, {0, 0}, {600, 300});  // around the same middle
    // With another scale, a change of parent has to convert the place and not merely shift it.
    small.node().setLocalScale(Vec3(0.5f));
    Element& row = box(root, {0, 500}, {600, 100});
    row.node().add<LinearLayout>().axis = Element::X;
    for (Place at : {Place::topLeft, Place::center, Place::bottomRight}) {
        for (Element* first : {&small, &row}) {
            Element& child = element(first->node());
            child.setSize({Extent::fixed(90), Extent::fixed(40)});
            // In the row the layout places the child; a place of its own would take it out of the
            // row.
            if (first != &row) child.setAt(at);
            canvas.layOutNow();
            Vec2 before = topLeft(child);
            // Into the scaled parent and out again, so that errors of one change would add up in
            // the next.
            for (Element* next : {&large, &small, &large}) {
                child.node().setParent(&next->node(), Node::Keep::WorldPlace);
                EXPECT_NEAR(topLeft(child).x, before.x, 0.01f) << int(at);
                // The place has to be right at once, and the next layout must not pull the child
                // back to where its old settings would put it.
                canvas.layOutNow();
                EXPECT_NEAR(topLeft(child).x, before.x, 0.01f) << int(at);
                EXPECT_NEAR(topLeft(child).y, before.y, 0.01f) << int(at);
            }
        }
    }
    Element& card = element(row.node());
    card.setSize({Extent::fixed(90), Extent::fixed(40)});
    canvas.layOutNow();
    // A place of its own takes the card out of the row's order. It then stands in the row's
    // corner: 600 - 90 - 10 = 500 and 500 + 100 - 40 = 560.
    card.setAt(Place::bottomRight);
    card.setOffset({-10, 0});
    canvas.layOutNow();
    EXPECT_EQ(topLeft(card), Vec2(500, 560));
}

TEST_F(ElementTest, ARowSharesWhatItsFixedChildrenLeave) {
    Element& row = box(root, {0, 0}, {600, 100});
    auto& layout = row.node().add<LinearLayout>();
    layout.axis = Element::X, layout.gap = 10, layout.pad = {5, 5, 5, 5};
    Element& fixed = element(row.node());
    fixed.setSize({Extent::fixed(90), Extent::fixed(40)});
    Element& first = element(row.node());
    Element& second = element(row.node());
    first.setSize({Extent{Kind::Fill}, Extent{Kind::Fill}});
    second.setSize({Extent{Kind::Fill}, Extent{Kind::Fill}});
    Element& badge = element(row.node());
    badge.setSize({Extent::fixed(20), Extent::fixed(20)});
    // With a place of its own the badge takes neither a share nor a gap of the row.
    badge.setAt(Place::topRight);
    canvas.layOutNow();
    // 600 less 10 of padding, two gaps of 10 and the fixed 90 leaves 480 for two. The second
    // begins at 5 + 90 + 10 + 240 + 10 = 355.
    EXPECT_EQ(first.width(), 240);
    EXPECT_EQ(second.width(), 240);
    EXPECT_EQ(second.height(), 90);
    EXPECT_EQ(topLeft(second).x, 355);
    EXPECT_EQ(topLeft(badge), Vec2(580, 0));
    fixed.node().setActive(false);
    canvas.layOutNow();
    // An inactive child gives back its width and its gap: (600 - 10 - 10) / 2 = 290.
    EXPECT_EQ(first.width(), 290);

    // An element that needs more than its share gets that; the other one takes less.
    first.node().add<LayoutElement>().minWidth = 400;
    canvas.layOutNow();
    EXPECT_EQ(first.width(), 400);
    EXPECT_EQ(second.width(), 180);
}

TEST_F(ElementTest, AColumnGrowsWithATextThatTakesAnotherLine) {
    Element& card = element(root);
    card.setAt(Place::top);
    card.setSize({Extent::fixed(400), Extent{Kind::Fit}});
    auto& layout = card.node().add<LinearLayout>();
    layout.pad = {20, 20, 20, 20};
    Label& label = Node::create("Label", &card.node()).add<Label>();
    label.element().setSize({Extent{Kind::Fill}, Extent{Kind::Fit}});
    label.setting = {.size = 40, .lineHeight = 56};
    label.setText("Short");
    canvas.layOutNow();
    // One line of 56 between paddings of 20 makes 96; two lines make 152.
    EXPECT_EQ(card.height(), 96);
    label.setText("Long enough to need a second line");
    canvas.layOutNow();
    EXPECT_EQ(card.height(), 152);
}
