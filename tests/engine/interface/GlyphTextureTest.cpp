/*
 * Draws a label to a target of its own and counts the bright pixels, to see that letters which
 * first appear after earlier frames are drawn too. The label is the same throughout; just its text
 * changes.
 */
#include "engine/interface/CanvasPainter.h"

#include "engine/interface/InterfaceFixture.h"
#include "engine/interface/Label.h"

using namespace engine;

TEST_F(InterfaceFixture, LettersThatComeLaterAreSeen) {
    Label& label = box(root, {100, 100}, {800, 200}).node().add<Label>();
    label.setTextSize(100);
    label.setColor({1, 1, 1});
    GraphicsDevice& device = world.part<Graphics>().device();
    auto target = device.target(540, 960, false);
    auto litAfter = [&](const char* text) {
        label.setText(text);
        world.frame();
        device.drawTo(target.get());
        device.clear({0, 0, 0, 1});
        canvas.draw(device, {540, 960});
        Image seen = target->read();
        int lit = 0;
        // Four bytes are one pixel; its red stands for the white of the letters.
        for (std::size_t i = 0; i < seen.pixels.size(); i += 4) lit += seen.pixels[i] > 128;
        return lit;
    };
    EXPECT_GT(litAfter("abc"), 500);
    EXPECT_GT(litAfter("xyz"), 500);
    // Nothing may be left of the earlier text, and the letters after it have to come back from
    // nothing.
    EXPECT_EQ(litAfter(""), 0);
    EXPECT_GT(litAfter("mno"), 500);
}
