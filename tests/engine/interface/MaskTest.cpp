#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

// A list in a card with round corners: neither may show anything beyond its own window.
TEST_F(InterfaceFixture, AMaskWithinARoundOneLeavesItsCornersRound) {
    Element& card = box(root, {100, 100}, {800, 800});
    card.node().add<Mask>().setCorners(200);
    Element& list = box(card.node(), {0, 0}, {800, 400});
    list.node().add<Mask>();
    box(list.node(), {-100, -100}, {1000, 1000}).node().add<Face>().setColor({1, 1, 1, 1});
    world.frame();
    GraphicsDevice& device = world.part<Graphics>().device();
    auto target = device.target(1080, 1920, false);
    device.drawTo(target.get());
    device.clear({0, 0, 0, 1});
    canvas.draw(device, {1080, 1920});
    const Image seen = target->read();
    auto isLit = [&](int x, int y) { return seen.pixels[std::size_t((y * 1080 + x) * 4)] > 128; };
    EXPECT_TRUE(isLit(500, 300));
    EXPECT_FALSE(isLit(110, 110));  // the card's corner
    EXPECT_FALSE(isLit(500, 600));  // below the list
}
