#include "engine/interface/ScrollView.h"

#include "engine/interface/Button.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

TEST_F(InterfaceFixture, ATouchStopsARollingListAndIsNoTapOfARow) {
    Element& frame = box(root, {0, 0}, {400, 400}, "view");
    Element& content = box(frame.node(), {0, 0}, {400, 16'000}, "content");
    int taps = 0;
    for (int i = 0; i < 160; ++i)
        box(content.node(), {0, float(i) * 100}, {400, 100}, "row")
            .node()
            .add<Button>()
            .onClick.subscribe(&root, [&] { ++taps; });
    ScrollView& view = frame.node().add<ScrollView>();
    auto run = [&](int frames) { for (int i = 0; i < frames; ++i) world.frame(); };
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
