/*
 * Swipes across three pages of 900 in a view of the same width and checks that the content comes
 * to rest with page n at x = -900 * n.
 */
#include "ui/scrolling/PageTurner.h"

#include "ui/widgets/WidgetFixture.h"

using namespace Game;

TEST(PageTurner, ComesToRestAtWholePages) {
    struct Pages : WidgetFixture {
        void TestBody() override {}
    } test;
    auto& snap = *test.build(R"(
ScrollView  at=center size=900,600 horizontal=true vertical=false
  + PageTurner
  Node content  at=left size=2700,600
    + Face  color=ink
)")
                      .get<PageTurner>();
    test.run(0.1);
    auto place = [&] { return snap.node().get<ScrollView>()->content->anchoredPosition().x; };
    // A slow drag turns the page beyond half of its 900: 200 stays, 600 turns. A flick turns one
    // page however short its way.
    struct {
        const char* what;
        float way;  // pixels that the finger moves
        int frames, page;
    } moves[] = {{"a flick leads on by one page", -120, 3, 1},
                 {"however fast", -800, 3, 2},
                 {"and back", 120, 3, 1},
                 {"a slow drag counts by its way", -200, 60, 1},
                 {"beyond the middle", -600, 60, 2},
                 {"not beyond the last one", -300, 3, 2}};
    for (auto& [what, way, frames, page] : moves) {
        test.swipe({540, 960}, {540 + way, 960}, frames);
        test.run(1);
        EXPECT_EQ(snap.page(), page) << what;
        EXPECT_NEAR(place(), -900 * page, 0.5f) << what;
    }
    EXPECT_EQ(snap.pages(), 3);

    // From the middle page most of the way to the last one, and back with a flick.
    test.swipe({540, 960}, {660, 960}, 3);
    test.run(1);
    ASSERT_EQ(snap.page(), 1);
    // The finger goes 600 left and then 160 back, 440 in all, and lets go moving right. That flick
    // counts from page 2 and leads back to page 1, not to page 0.
    test.drag({840, 960}, {240, 960}, 120);
    for (float x : {280.0f, 320.0f, 360.0f, 400.0f}) test.touch(InputKind::PointerMove, {x, 960});
    test.touch(InputKind::PointerUp, {400, 960});
    test.run(1);
    EXPECT_EQ(snap.page(), 1);
}
