#include "engine/interface/ScrollBar.h"

#include "engine/interface/InterfaceFixture.h"

using namespace engine;

// A window of 400 over 1,600 units of content, with a bar beside it.
TEST_F(InterfaceFixture, AScrollBarShowsWhileSomethingMovesAndCanBeDragged) {
    Element& frame = box(root, {0, 0}, {400, 400}, "view");
    Element& content = box(frame.node(), {0, 0}, {400, 1600}, "content");
    ScrollView& view = frame.node().add<ScrollView>();
    Element& bar = box(frame.node(), {380, 0}, {20, 400}, "bar");
    Element& handle = element(bar.node(), "handle");
    handle.node().add<Face>();
    ScrollBar& scrollBar = bar.node().add<ScrollBar>();
    scrollBar.handle = &handle;
    auto run = [&](float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) world.frame();
    };
    auto alpha = [&] { return bar.node().get<CanvasGroup>()->alpha(); };
    view.setNormalizedPosition({0, 1}), run(2);
    EXPECT_EQ(alpha(), 0);

    view.setNormalizedPosition({0, 0.5f}), run(0.3f);
    EXPECT_EQ(alpha(), 1);
    EXPECT_NEAR(handle.height(), 100, 1);
    EXPECT_NEAR(topLeft(handle).y, 150, 1);

    const Vec2 from = topLeft(handle) + Vec2(10, 50);
    touch(InputKind::PointerDown, from);
    for (int step = 1; step <= 15; ++step)
        touch(InputKind::PointerMove, from + Vec2(0, float(step) * 10)), world.frame();
    EXPECT_TRUE(scrollBar.isDragged());
    EXPECT_NEAR(view.normalizedPosition().y, 0, 0.01f);
    touch(InputKind::PointerUp, from + Vec2(0, 150));
    run(2);
    EXPECT_EQ(alpha(), 0);
    EXPECT_NEAR(content.worldRect().min.y, frame.worldRect().min.y, 1);

    view.setNormalizedPosition({0, 0.5f}), run(0.3f);
    touch(InputKind::PointerDown, from);
    touch(InputKind::PointerMove, from + Vec2(0, 50)), world.frame();
    frame.node().setActive(false), world.frame();  // another page comes while it is held
    touch(InputKind::PointerUp, from + Vec2(0, 50)), world.frame();
    frame.node().setActive(true), run(2);
    EXPECT_EQ(alpha(), 0);
}

// 8,000 units of content: the handle is longer than its share. On a narrow screen all of it is drawn smaller.
TEST_F(InterfaceFixture, AScrollBarsHandleStaysUnderTheFinger) {
    Element& smaller = box(root, {0, 0}, {400, 400}, "smaller");
    smaller.node().setLocalScale(Vec3(0.5f));
    Element& frame = box(smaller.node(), {0, 0}, {400, 400}, "view");
    box(frame.node(), {0, 0}, {400, 8000}, "content");
    ScrollView& view = frame.node().add<ScrollView>();
    Element& bar = box(frame.node(), {380, 0}, {20, 400}, "bar");
    Element& handle = element(bar.node(), "handle");
    handle.node().add<Face>();
    bar.node().add<ScrollBar>().handle = &handle;
    view.setNormalizedPosition({0, 1});
    for (int i = 0; i < 30; ++i) world.frame();

    const float before = topLeft(handle).y;
    const Vec2 from = topLeft(handle) + Vec2(5, 10);
    touch(InputKind::PointerDown, from);
    for (int step = 1; step <= 10; ++step)
        touch(InputKind::PointerMove, from + Vec2(0, float(step) * 5)), world.frame();
    world.frame();
    EXPECT_NEAR(topLeft(handle).y, before + 50, 1);
}
