/*
 * Taps on links in a label and checks which of them open a page and which are refused with a line
 * in the log.
 */
#include "ui/widgets/OpenRtxLink.h"

#include "engine/interface/InterfaceFixture.h"
#include "engine/interface/Label.h"
#include "engine/log/Log.h"

using namespace engine;

namespace {
using OpenRtxLinkTest = InterfaceFixture;
}

// Texts of the server hold links too, so only addresses that a browser or the store understands are opened.
TEST_F(OpenRtxLinkTest, OpensTheLinkBelowTheFinger) {
    int terms = 0, privacy = 0;
    world.part<Game::LegalPages>() = {[&] { ++terms; }, [&] { ++privacy; }};
    Node& node = box(root, {100, 100}, {600, 100}).node();
    auto& label = node.add<Label>();
    node.add<Game::OpenRtxLink>();
    auto tap = [&](const std::string& text, float x) {
        label.setText(text, Marks::Read);
        world.frame();
        touch(InputKind::PointerDown, {x, 150});
        world.frame();
        touch(InputKind::PointerUp, {x, 150});
        world.frame();
    };
    LogCapture log;
    tap("<link=\"Terms\">MMMMMMMM</link>", 150);
    // Still inside the box, which reaches from 100 to 700, but beyond the single letter: nothing
    // opens and nothing is logged.
    tap("<link=\"Terms\">M</link>", 650);
    tap("<link=\"Privacy\">MMMMMMMM</link>", 150);
    EXPECT_EQ(terms, 1);
    EXPECT_EQ(privacy, 1);
    EXPECT_TRUE(log.lines.empty());
    tap("<link=\"file:///etc/passwd\">MMMMMMMM</link>", 150);
    // Page names are matched with their capitals, so this one is refused too.
    tap("<link=\"terms\">MMMMMMMM</link>", 150);
    EXPECT_EQ(log.count("a link that is not opened"), 2);
}
