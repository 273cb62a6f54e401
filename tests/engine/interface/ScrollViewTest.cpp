#include "engine/interface/ScrollView.h"

#include "engine/interface/Button.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

TEST_F(InterfaceFixture, ATouchStopsARollingListAndIsNoTapOfARow) {
    Element& frame = box(root, {0, 0}, {400, 400}, "view");
    Element& content = box(frame.node(), {0, 0}, {400, 16'000}, "content");
    int taps = 0;
    for (int i = 0; i < 160; ++i)
        box(content.node(), {0, float(i) * 100}, {400, 100}, "row").node().add<Button>().onClick.subscribe(&root, [&] {
            ++taps;
        });
    ScrollView& view = frame.node().add<ScrollView>();
    auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) world.frame();
    };
    run(1);
    touch(InputKind::PointerDown, {200, 350});
    for (int i = 0; i < 10; ++i) touch(InputKind::PointerMove, {200, 350 - float(i) * 30}), run(1);
    touch(InputKind::PointerUp, {200, 80});
    run(10);
    const float before = content.anchoredPosition().y;
    run(1);
    ASSERT_GT(content.anchoredPosition().y, before + 5);

    touch(InputKind::PointerDown, {200, 250});
    run(1);
    const float caught = content.anchoredPosition().y;
    run(10);
    EXPECT_EQ(content.anchoredPosition().y, caught);
    touch(InputKind::PointerUp, {200, 250});
    run(10);
    EXPECT_EQ(content.anchoredPosition().y, caught);
    EXPECT_EQ(taps, 0);
    touch(InputKind::PointerDown, {200, 250}), touch(InputKind::PointerUp, {200, 250});
    run(1);
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(view.isDragged());
}

// Most wheels only turn up and down. At its end a list gives the wheel to the one around it.
TEST_F(InterfaceFixture, AWheelMovesAListThatLiesOnItsSideAndThenThePage) {
    Element& page = box(root, {0, 0}, {400, 400}, "page");
    Element& column = box(page.node(), {0, 0}, {400, 2000}, "column");
    Element& strip = box(column.node(), {0, 0}, {400, 200}, "strip");
    Element& row = box(strip.node(), {0, 0}, {600, 200}, "row");
    row.node().add<Face>();
    page.node().add<ScrollView>();
    auto& view = strip.node().add<ScrollView>();
    view.horizontal = true, view.vertical = false;
    world.frame();
    std::vector<Vec2> places;
    for (int notch = 0; notch < 3; ++notch) {
        world.part<Input>().push({.kind = InputKind::Wheel, .position = {200, 100}, .wheel = {0, -1}});
        world.frame();
        places.emplace_back(row.anchoredPosition().x, column.anchoredPosition().y);
    }
    EXPECT_EQ(places, (std::vector<Vec2>{{-120, 0}, {-200, 0}, {-200, 120}}));
}
