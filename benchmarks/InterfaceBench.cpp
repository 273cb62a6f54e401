/*
 * Measures the interface in two worlds, one after the other. On a page of 250 cards it takes the
 * main thread's processor time for a frame at rest, with one label changing, and with the whole
 * structure marked as changed. Then it scrolls through a list of 5,000 rows, and counts how many
 * row nodes were made for that. The page lives in a block of its own, so its world is gone before
 * the second one is created.
 */
#include <ctime>

#include "Bench.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/interface/RowList.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

// 250 rows of a card, an icon's place and two texts: 1,000 elements, on a real graphics device.
struct Page {
    World world;
    World::Scope scope{world};
    Canvas* canvas = nullptr;
    std::vector<Label*> labels;

    Page() {
        world.part<Graphics>().use(
            std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{.width = 1080, .height = 1920}));
        Node& root = Node::create("Canvas");
        canvas = &root.add<Canvas>();
        for (int i = 0; i < 250; ++i) {
            // Five cards to a line, since `i / 5` is a whole number: card 7 lies at x = 2 * 216 =
            // 432 and y = 1 * 38 = 38. The last line ends at 49 * 38 + 34 = 1,896, still within
            // the height of 1,920.
            Face& card = add<Face>(root, i % 5 * 216.0f, i / 5 * 38.0f, 208, 34);
            card.corners = 8;
            add<Face>(card.node(), 4, 4, 26, 26).setColor(Palette::mown);
            for (int line = 0; line < 2; ++line) {
                Label& label = add<Label>(card.node(), 36, line * 16.0f, 160, 16);
                label.setTextSize(14);
                label.setColor(Palette::ink);
                label.setText("Row " + std::to_string(i) + (line ? " below" : " above"));
                // Two labels a card, in order: index 250 is the upper label of card 125.
                labels.push_back(&label);
            }
        }
        // These frames take the work of the first layout and drawing, which would otherwise fall
        // into the first measurement.
        for (int i = 0; i < 5; ++i) world.frame();
    }
    template <class T>
    T& add(Node& parent, float x, float y, float width, float height) {
        Node& node = Node::create("Element", &parent);
        Element& element = Element::on(node);
        element.setAt(Place::topLeft);
        element.setSize({Extent::fixed(width), Extent::fixed(height)});
        // The element hangs at the top left, so the first two margins serve as its x and y within
        // the parent.
        element.setMargin({x, y, 0, 0});
        return node.add<T>();
    }
};

struct Rows final : RowList::Source {
    // With 144 units a row, the list is 720,000 units long.
    std::size_t count() override { return 5000; }
    float sizeOf(std::size_t) override { return 144; }
    std::string_view kindOf(std::size_t) override { return "row"; }
    Node& make(std::size_t, Node& parent) override {
        // Counts nodes, not rows. The text is left to `bind`, so a node does not depend on the row
        // it was made for.
        ++made;
        Node& row = Node::create("Row", &parent);
        Element::on(row);
        row.add<Face>();
        Node::create("Label", &row).add<Label>();
        return row;
    }
    void bind(std::size_t row, Node& node) override { node.findBelow<Label>()->setText("Row " + std::to_string(row)); }
    int made = 0;
};

// What a frame takes of the thread that steps the game. The software renderer paints on others, and showing waits for
// them.
double mainThreadSeconds(Page& page, const std::function<void()>& frame) {
    // This clock counts only the processor time of the calling thread. Time spent asleep or
    // waiting for other threads does not add to it.
    auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    constexpr int frames = 100;
    double spent = 0;
    for (int i = 0; i < frames; ++i) {
        double start = now();
        frame();
        spent += now() - start;
        // Comes after the time is added up, so neither the showing nor the wait in it is part of
        // the result.
        page.world.part<Graphics>().device().show();
    }
    return spent / frames;
}

void measure() {
    {
        Page page;
        report("ui.resting_page", mainThreadSeconds(page, [&] { page.world.frame(); }) * 1e3, "ms");
        int number = 0;
        report("ui.changing_label",
               mainThreadSeconds(page,
                                 [&] {
                                     // The number grows with each frame, so the label never gets
                                     // the text it already has.
                                     page.labels[250]->setText("Row " + std::to_string(++number));
                                     page.world.frame();
                                 }) *
                   1e3,
               "ms");
        report("ui.whole_page",
               mainThreadSeconds(page,
                                 [&] {
                                     page.canvas->structureChanged();
                                     page.world.frame();
                                 }) *
                   1e3,
               "ms");
    }
    World world;
    World::Scope scope(world);
    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    Node& window = Node::create("window", &root);
    Element::on(window);
    auto& view = window.add<ScrollView>();
    auto& list = Node::create("content", &window).add<RowList>();
    Rows rows;
    list.setSource(&rows);
    world.frame();
    float position = 0;
    report("ui.list_scroll_frame", secondsPerCall([&] {
                                       // Moves on by 60 units a frame and jumps back to the top
                                       // after 700,020, the first multiple of 60 above the limit.
                                       // That is still inside the 720,000 units of the list.
                                       position = position > 700000 ? 0 : position + 60;
                                       view.scrollTo({0, position}, Seconds(0));
                                       world.frame();
                                   }) * 1e3,
           "ms");
    report("ui.list_rows_made", rows.made, "of 5000");
}

const Bench bench("ui", measure);

}
