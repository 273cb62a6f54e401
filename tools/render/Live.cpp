/*
 * Runs the game behind a hidden window, with a server in the same process, and writes one PNG of
 * the screen that an order names. The ordered blueprint becomes the first view of the boot scene,
 * and frames run until it has opened. Then time passes, and each tap is done in turn, with more
 * time after it. All this goes by the world's clock, and the picture is read from the device after
 * one last frame.
 */
#include <cstdio>

#include "Order.h"
#include "Screen.h"

#include "app/BootFlowManager.h"
#include "debug/DebugButtons.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "engine/math/Palette.h"
#include "engine/net/LocalLink.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Scenery.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"
#include "ui/views/ViewExample.h"

using namespace engine;
using namespace Game;

namespace {

constexpr double longestStart = 60;  // seconds of the game's clock
constexpr float sketch = 0.1f;       // of the picture's points, each way

// The world is only drawn in full when somebody looks: without a graphics card that is what takes the time.
void play(World& world, double seconds) {
    float& resolution = world.part<Scenery>().resolution;
    const float whole = resolution;
    // A tenth each way leaves about one point in a hundred. The reference changes the world's own
    // Scenery, so the old value has to be put back for the picture.
    resolution = whole * sketch;
    for (double end = world.time.real + seconds; world.time.real < end;) world.frame();
    resolution = whole;
}

// In place of what the field holds.
void write(World& world, const std::string& text) {
    constexpr int longestText = 100;
    for (int i = 0; i < longestText; ++i) world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Backspace});
    world.part<Input>().push({.kind = InputKind::Text, .text = text});
}

}

int renderLive(const std::vector<std::string>& words) {
    const auto wanted = readOrder(words);
    if (!wanted || wanted->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    // PictureDevice keeps a reference to this order, so it has to outlive the world below.
    const Order& order = *wanted;
    World disk;  // has the folder of a new player, which ends with it
    World world({.clock = std::make_shared<ManualClock>(),
                 .dataFolder = disk.part<DataFolder>().at("player"),
                 .device = std::make_shared<PictureDevice>(order),
                 .usesThreads = false});
    World::Scope scope(world);
    Blueprint::load(world, order.blueprint);  // tells its mistakes before the game starts
    auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
        .width = order.width, .height = order.height, .window = GraphicsDevice::Settings::Window::Hidden});
    world.part<Graphics>().use(device);
    Object owner;
    world.beforeDrawing.subscribe(&owner, [&device] { device->clear(Palette::turf); });
    GameServer server;
    world.part<Network>().use(std::make_shared<LocalLink>(world, server));
    world.part<BuildSettings>().useServer("http://server");
    world.part<DebugButtons>().areOn = order.blueprint.ends_with("DebugHudScreen");  // else a strip lies over it
    auto& first = world.part<FirstView>();
    // Set before the boot scene loads, which is what opens it.
    first.path = order.blueprint;
    BootFlowManager::loadBootScene(world);
    while (!(first.opened && !first.opened->isPending()) && world.time.real < longestStart) world.frame();
    if (!first.opened || first.opened->isPending()) throw std::runtime_error(order.blueprint + " does not open");
    if (first.opened->isRejected())
        throw std::runtime_error(order.blueprint + ": " + first.opened->failure().message());

    play(world, order.seconds);
    for (const std::string& step : order.taps) {
        // Splits at the first "=": "name=a=b" taps "name" and writes "a=b". Without "=" the name
        // is the whole step and nothing is written, while "name=" only empties the field.
        const std::string name = step.substr(0, step.find('='));
        const auto place = placeToTap(world, name);
        if (!place)
            throw std::runtime_error("nothing called \"" + name + "\" can be tapped; there is:" + allToTap(world));
        // Press and release get a frame each, both at the place found before the press.
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
            world.part<Input>().push({.kind = kind, .pointer = 1, .position = *place});
            world.frame();
        }
        if (name != step) write(world, step.substr(name.size() + 1));
        play(world, order.seconds);
    }
    // play() drew only sketches, so the picture needs this frame at the full resolution.
    world.frame();
    writePng(order.picture, device->read());
    return 0;
}
