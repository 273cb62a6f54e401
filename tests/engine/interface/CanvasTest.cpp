#include "engine/interface/Canvas.h"

#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

// It keeps its middle, so that nothing inside has moved.
TEST_F(InterfaceFixture, AWindowThatGrowsShowsMore) {
    Element& window = element(root);
    window.setAt(Place::center);
    window.node().add<Mask>();
    element(window.node()).setSize({Extent::fixed(1000), Extent::fixed(1000)});
    window.node().children()[0]->add<Face>().setColor({1, 1, 1});
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 1080, .height = 1920});
    world.part<Graphics>().use(device);
    for (float height : {100.0f, 400.0f, 50.0f}) {
        window.setSize({Extent::fixed(600), Extent::fixed(height)});
        device->clear({0, 0, 0, 1});
        world.frame();
        Image seen = device->read();
        int rows = 0;
        for (int y = 0; y < seen.height; ++y) rows += seen.at(540, y)[0] > 128;
        EXPECT_NEAR(rows, height, 2);
    }
}

// Others draw to textures of their own in the middle of a frame, also where no camera turns back to the screen.
TEST_F(InterfaceFixture, TheInterfaceIsDrawnOntoTheScreen) {
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 108, .height = 192});
    world.part<Graphics>().use(device);
    box(root, {0, 0}, {1080, 1920}).node().add<Face>().setColor({1, 0, 0, 1});
    auto texture = device->target(50, 50);
    device->drawTo(texture.get());
    texture = nullptr;
    world.frame();
    EXPECT_GT(device->read().at(54, 96)[0], 200);
}

// A canvas is no wider than 1440 units. What comes in from beside it hangs over its edge for a while.
TEST_F(InterfaceFixture, WhatHasHungOverTheCanvasLeavesNoTrace) {
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 1920, .height = 1080});
    world.part<Graphics>().use(device);
    Element& panel = box(root, {1200, 100}, {400, 100});
    panel.node().add<Face>().setColor({1, 1, 1});
    const auto isSeenBeside = [&] {
        device->clear({0, 0, 0, 1});
        world.frame();
        return device->read().at(1400, 84)[0] > 128;
    };
    for (int frame = 0; frame < 4; ++frame) EXPECT_TRUE(isSeenBeside());
    panel.setNudge({-400, 0});
    EXPECT_FALSE(isSeenBeside());
}
