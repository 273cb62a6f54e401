/*
 * Checks how the interface adapts to the shape of the screen, in three steps. The fixture builds a
 * frame of a given size, puts a ScaleToFitAspect inside and hands it to ui.scaledCanvas, so that
 * the other tests can set a screen shape before they place elements. The first test reads scale
 * and leftover from that component itself. The second looks at elements that offset or stretch by
 * it, and the third at one that scales by its own layout alone and needs no frame.
 */
#include "ui/views/AspectScaling.h"

#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {
struct AspectScalingTest : ViewFixture {
    // Stands in for the whole interface on a screen of this size.
    ScaleToFitAspect& fit(float width, float height) {
        // The frame gives the screen size and the node inside fills it, so the scaler takes its
        // measure from its parent. One frame must pass before its scale can be read.
        Node& frame = Node::create("Frame");
        Element::on(frame).setSizeDelta({width, height});
        Node& inside = Node::create("Inside", &frame);
        Element::on(inside).setAt(Place::fill);
        auto& fitted = inside.add<ScaleToFitAspect>();
        world.frame();
        ui.scaledCanvas = &fitted;
        return fitted;
    }
    Element& box(Node& parent, Vec2 size) {
        Element& made = Element::on(Node::create("Box", &parent));
        made.setAt(Place::center);
        made.setSizeDelta(size);
        return made;
    }
};
}

TEST_F(AspectScalingTest, TheInterfaceFitsEveryScreen) {
    // Must come before the first fit(), which replaces the fixture's own canvas.
    EXPECT_EQ(ui.scaledCanvas->getSizeDiff(), 0);
    struct {
        float width, height, scale, rest;
    } cases[] = {{1080, 2340, 0.8205f, 420}, {1536, 2048, 1, 0}, {1600, 2000, 1, 100}};
    for (auto& each : cases) {
        // 1080 / 2340 is 0.8205 of 9:16, and 2340 - 1920 leaves 420 units of height. At 1600 x
        // 2000, 3:4 allows a width of 1500, so 100 are left at the side and the scale stays 1.
        ScaleToFitAspect& fitted = fit(each.width, each.height);
        EXPECT_NEAR(fitted.getScale().y, each.scale, 0.0001f);
        EXPECT_NEAR(fitted.getSizeDiff(), each.rest, 0.5f);
        float width = Element::of(fitted.node())->width();
        EXPECT_NEAR(width * fitted.getScale().x, each.width - (each.scale == 1 ? each.rest : 0), 0.5f);
    }
}

TEST_F(AspectScalingTest, SingleElementsKeepTheSizeThatTheyWouldHaveHad) {
    // On the tall screen a length grows by this factor, about 1.219, to undo the scale: 100
    // becomes 121.9. With reApplyScale it is divided instead, so 50 becomes 41.
    constexpr float tall = 1 / 0.8205f;
    struct {
        Vec2 screen;
        ScaleAxis axis;
        bool reApplyScale;
        Vec2 parentPrefers;  // 0: it has no say
        Vec2 size;
    } cases[] = {
        {{1080, 2340}, ScaleAxis::horizontal, false, {0, 0}, {100 * tall, 50}},
        {{1080, 2340}, ScaleAxis::vertical, true, {0, 0}, {100, 50 / tall}},
        {{1080, 2340}, ScaleAxis::vertical, false, {300, 200}, {100, 200 * tall}},
        {{1600, 2000}, ScaleAxis::horizontal, false, {0, 0}, {200, 50}},
        {{1600, 2000}, ScaleAxis::vertical, false, {0, 0}, {100, 50}},
    };
    for (auto& each : cases) {
        fit(each.screen.x, each.screen.y);
        Node& parent = Node::create("Parent");
        Element::on(parent);
        // With a layout on the parent, its preferred height counts and not the element's own: 200
        // becomes 243.8, whereas the 50 is ignored.
        if (each.parentPrefers.x > 0) {
            auto& prefers = parent.add<LayoutElement>();
            prefers.setPreferredWidth(each.parentPrefers.x);
            prefers.setPreferredHeight(each.parentPrefers.y);
        }
        Element& element = box(parent, {0, 0});
        auto& offset = element.node().add<OffsetAspectScale>();
        offset.axis = each.axis;
        offset.reApplyScale = each.reApplyScale;
        run(0.1);
        element.setSizeDelta({100, 50});  // only now it has a size
        run(0.1);
        EXPECT_NEAR(element.width(), each.size.x, 0.1f) << each.screen.x;
        EXPECT_NEAR(element.height(), each.size.y, 0.1f) << each.screen.x;

        Element& stretched = box(parent, {100, 50});
        stretched.node().add<StretchAspectOffset>();
        run(0.1);
        // Half of the 420 left over, undone by the scale, is added: 50 + 210 * 1.219 is about 306.
        // The 100 left at the side of the wide screen add nothing to the height.
        EXPECT_NEAR(stretched.height(), each.screen.x == 1080 ? 50 + 210 * tall : 50, 0.1f);
    }
}

TEST_F(AspectScalingTest, AnElementShrinksWithWhatItsLayoutGivesIt) {
    struct {
        ScaleAspectMode mode;
        bool clamps;
        float scale, width, height;  // preferred
    } cases[] = {{ScaleAspectMode::none, false, 1, 200, 100},
                 {ScaleAspectMode::widthControlsHeight, false, 0.5f, 200, 50},
                 {ScaleAspectMode::heightControlsWidth, false, 1.5f, 300, 100},
                 {ScaleAspectMode::heightControlsWidth, true, 1, 200, 100}};
    for (auto& each : cases) {
        // The box is 100 x 150 and the layout prefers 200 x 100. Width in control gives 100 / 200
        // = 0.5 and a height of 50; height in control gives 150 / 100 = 1.5 and a width of 300,
        // unless the clamp holds the scale at 1.
        Element& element = box(screens.node(), {100, 150});
        auto& layout = element.node().add<LayoutElement>();
        layout.setPreferredWidth(200);
        layout.setPreferredHeight(100);
        auto& kept = element.node().add<ScaleToMaintainAspect>();
        kept.aspectMode = each.mode;
        kept.clampScale = each.clamps;
        run(0.1);
        EXPECT_EQ(element.node().localScale(), Vec3(each.scale));
        EXPECT_EQ(layout.preferredWidth, each.width);
        EXPECT_EQ(layout.preferredHeight, each.height);
    }
}
