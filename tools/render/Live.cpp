#include <cstdio>

#include "Order.h"
#include "Screen.h"

#include "app/BootFlowManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/PointerInput.h"
#include "engine/math/Palette.h"
#include "engine/net/LocalLink.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/RichText.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"
#include "ui/views/ViewExample.h"

using namespace engine;
using namespace Game;

namespace {

constexpr double longestStart = 60;  // seconds of the game's clock

// Where a finger would reach it, or the button that it lies in; none when that is out of sight or covered.
std::optional<Vec2> placeOf(World& world, Node& node) {
    Node* button = &node;
    while (button && !button->get<ClickHandler>()) button = button->parent();
    Canvas* canvas = node.findAbove<Canvas>();
    if (!button || !canvas || !node.isActiveInTree()) return {};
    const Vec2 middle = canvas->toPixels(Element::on(*button).worldRect().center());
    const Node* hit = world.part<PointerInput>().nodeAt(middle);
    return hit && hit->isInside(*button) ? std::optional(middle) : std::nullopt;
}

// By the name of its element, or else by the text that it shows.
Vec2 find(World& world, const std::string& name) {
    for (Element* element : world.findAll<Element>())
        if (element->node().name() == name)
            if (auto place = placeOf(world, element->node())) return *place;
    for (Label* label : world.findAll<Label>())
        if (encodeUtf8(parseRichText(label->text()).text) == name)
            if (auto place = placeOf(world, label->node())) return *place;
    std::string known;
    for (Element* element : world.findAll<Element>())
        if (element->node().get<ClickHandler>() && placeOf(world, element->node()))
            known += " " + element->node().name();
    throw std::runtime_error("nothing called \"" + name + "\" can be tapped; there is:" + known);
}

void play(World& world, double seconds) {
    for (double end = world.time.real + seconds; world.time.real < end;) world.frame();
}

}

int renderLive(const std::vector<std::string>& words) {
    const auto wanted = readOrder(words);
    if (!wanted || wanted->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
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
    auto& first = world.part<FirstView>();
    first.path = order.blueprint;
    BootFlowManager::loadBootScene(world);
    while (!(first.opened && !first.opened->isPending()) && world.time.real < longestStart) world.frame();
    if (!first.opened || first.opened->isPending()) throw std::runtime_error(order.blueprint + " does not open");
    if (first.opened->isRejected())
        throw std::runtime_error(order.blueprint + ": " + first.opened->failure().message());

    play(world, order.seconds);
    for (const std::string& name : order.taps) {
        const Vec2 place = find(world, name);
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
            world.part<Input>().push({.kind = kind, .pointer = 1, .position = place});
            world.frame();
        }
        play(world, order.seconds);
    }
    writePng(order.picture, device->read());
    return 0;
}
