/*
 * Draws one blueprint, into a PNG file or into a window. renderScreen makes a world with a canvas
 * and hangs a Preview in it. For a picture it calls load once, runs the frames asked for and reads
 * the device; for a window it leaves loading to Preview's update, which looks for changed files as
 * the frames go by.
 */
#include "Screen.h"

#include <cstdio>

#include "Order.h"
#include "Texts.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/Plan.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Canvas.h"
#include "engine/math/Palette.h"
#include "engine/picture/WindowLoop.h"
#include "engine/world/World.h"

using namespace engine;

namespace {

std::filesystem::file_time_type lastChange() {
    auto last = std::filesystem::file_time_type::min();  // its zero lies in the year 2174
    for (auto& file : std::filesystem::recursive_directory_iterator("content"))
        if (file.is_regular_file()) last = std::max(last, file.last_write_time());
    return last;
}

// Shows the blueprint, and again after each change. Mistakes are told in the terminal; the screen stays as it was.
class Preview final : public Component {
public:
    explicit Preview(const Order& order) : order(order) {}
    void load() {
        World& world = node().world();
        // Blueprints that have been read before would otherwise be used again, without the change.
        world.part<Blueprints>().forget();
        useTexts(world, order.language);
        Node& made = Blueprint::load(world, order.blueprint)->instantiate(&node());
        // The old screen goes only when the new one has been made, as the line above may throw.
        if (shown) shown->destroy();
        shown = made;
        if (!order.state.empty() && !setState(made, order.state))
            throw std::runtime_error("there is no state \"" + order.state + "\"");
    }
    void update() override {
        constexpr int framesBetweenLooks = 20;
        // The walk through all files is made in frames 1, 21, 41 and so on, not in each.
        if (!order.isWindow() || node().world().time.frame % framesBetweenLooks != 1) return;
        // `seen` takes the new time before the load, so a broken file is told once and not at each
        // look. Its first value is no file's time, so the first look loads.
        if (auto now = lastChange(); std::exchange(seen, now) != now) {
            try {
                load();
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
            }
        }
    }

private:
    const Order& order;
    Ref<Node> shown;
    std::filesystem::file_time_type seen{};
};
}

int renderScreen(const std::vector<std::string>& words) {
    const auto wanted = readOrder(words);
    if (!wanted) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    const Order& order = *wanted;
    World::Settings settings;
    settings.device = std::make_shared<PictureDevice>(order);
    World world(std::move(settings));
    World::Scope scope(world);
    using Window = GraphicsDevice::Settings::Window;
    auto device = std::make_shared<GraphicsDevice>(
        GraphicsDevice::Settings{.width = order.isWindow() ? order.width / 2 : order.width,
                                 .height = order.isWindow() ? order.height / 2 : order.height,
                                 .title = order.blueprint,
                                 .window = order.isWindow() ? Window::Shown : Window::Hidden});
    if (order.isWindow() && !GraphicsDevice::hasDisplay())
        throw std::runtime_error("There is no display for a window here. Name a picture instead, such as screen.png.");
    world.part<Graphics>().use(device);
    world.part<Blueprints>().isPreview = true;
    Object owner;
    world.beforeDrawing.subscribe(&owner, [&device] { device->clear(Palette::turf); });

    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    Preview& preview = root.add<Preview>(order);
    if (order.isWindow()) return runInWindow(world), 0;
    preview.load();
    // Time 0 counts, so that one frame is drawn before the device is read even when no seconds are
    // asked for.
    for (float time = 0; time <= order.seconds; time += FrameTime::fixedStep) world.frame();
    writePng(order.picture, device->read());
    return 0;
}
