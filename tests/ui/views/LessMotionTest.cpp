/*
 * Shows screens on a device that asks for less motion: whatever their animation, they stay at
 * their place and only fade, and are fully visible after eight frames although animationLength
 * says 0.3 s.
 */
#include "engine/device/Device.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {
struct CalmDevice : Device {
    bool wantsLessMotion() const override { return true; }
};
}

TEST(LessMotion, ScreensFadeInPlace) {
    World world{{.clock = std::make_shared<ManualClock>(), .device = std::make_shared<CalmDevice>()}};
    World::Scope scope(world);
    Node& canvas = Node::create("Canvas");
    canvas.add<Canvas>();
    for (ScreenAnimation animation : {ScreenAnimation::SLIDE_IN_FROM_RIGHT, ScreenAnimation::GROW}) {
        auto& screen = Node::create("Screen", &canvas).add<UIScreen>();
        screen.showAnimation = animation, screen.animationLength = 0.3f;
        screen.show(false);
        Element& place = *Element::of(screen.node());
        for (int frame = 0; frame < 8; ++frame) {
            // Looked at before each frame, so that a start position set by show() itself would be
            // noticed too.
            EXPECT_EQ(place.anchoredPosition(), Vec2(0));
            world.frame();
        }
        EXPECT_EQ(screen.canvasGroup->alpha(), 1);  // within 120 ms
    }
}
