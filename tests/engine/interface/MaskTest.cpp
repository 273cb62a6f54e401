#include "engine/interface/Group.h"
#include "engine/interface/InterfaceFixture.h"

using namespace engine;

struct MaskTest : InterfaceFixture {
    Image drawn(int width, int height) {
        world.frame();
        GraphicsDevice& device = world.part<Graphics>().device();
        auto target = device.target(width, height, false);
        device.drawTo(target.get());
        device.clear({0, 0, 0, 1});
        canvas.draw(device, {width, height});
        return target->read();
    }
    static bool isLit(const Image& seen, int x, int y) { return seen.at(x, y)[0] > 128; }
};

// A list in a card with round corners: neither may show anything beyond its own window.
TEST_F(MaskTest, AMaskWithinARoundOneLeavesItsCornersRound) {
    Element& card = box(root, {100, 100}, {800, 800});
    card.node().add<Mask>().setCorners(200);
    Element& list = box(card.node(), {0, 0}, {800, 400});
    list.node().add<Mask>();
    box(list.node(), {-100, -100}, {1000, 1000}).node().add<Face>().setColor({1, 1, 1, 1});
    const Image seen = drawn(1080, 1920);
    EXPECT_TRUE(isLit(seen, 500, 300));
    EXPECT_FALSE(isLit(seen, 110, 110));  // the card's corner
    EXPECT_FALSE(isLit(seen, 500, 600));  // below the list
}

// Of a row of cards one sees as many as the screen has room for, which is wider than the canvas.
TEST_F(MaskTest, AMaskThatReachesOutShowsAllOfAWideScreen) {
    Element& row = box(root, {0, 0}, {1080, 400});
    row.node().add<Mask>().margin = {-3000, 0, -3000, 0};
    box(row.node(), {-2000, 0}, {6000, 400}).node().add<Face>().setColor({1, 1, 1, 1});
    const Image seen = drawn(1920, 1080);
    for (int x : {5, 960, 1914}) EXPECT_TRUE(isLit(seen, x, 100)) << x;
    EXPECT_FALSE(isLit(seen, 960, 400));  // below the row
}
