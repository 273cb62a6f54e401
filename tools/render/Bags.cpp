#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"

#include "../../tests/app/GameStart.h"
#include "../../tests/net/Misheard.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "features/store/MysteryBoxUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

using namespace engine;
using namespace Game;

namespace {

std::shared_ptr<MysteryBoxEntry> bag(int slot, BagType type, bool isLocked, Instant openTime) {
    auto entry = std::make_shared<MysteryBoxEntry>();
    entry->id = "picture-" + std::to_string(slot), entry->slotIndex = slot, entry->bagType = type;
    entry->locked = isLocked, entry->openTime = openTime, entry->tier = 1, entry->numClubCards = 5;
    return entry;
}

}

// The first bag of a new player, from home to its last card; then bags in all states.
int renderBags(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    given.insert(given.begin(), "bags");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    World disk;
    StartServer offered;
    GameServer& server = *offered.server;
    Misheard way(offered);
    std::vector<std::shared_ptr<MysteryBoxEntry>> bags{bag(0, BagType::bronze, true, server.now())};
    way.comesIn = [&](const SocketRequest& handshake) {
        const auto id = server.identify(handshake.headers);
        if (!id || bags.empty()) return;
        auto& boxes = server.player(*id).change<User>().mysteryBoxUserData;
        if (!boxes) boxes = std::make_shared<MysteryBoxUserData>();
        boxes->entries = std::exchange(bags, {});
    };
    auto graphics = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
        .width = order->width, .height = order->height, .window = GraphicsDevice::Settings::Window::Hidden});
    const auto folder = disk.part<DataFolder>().at("player");
    auto device = std::make_shared<PictureDevice>(*order);
    std::optional<GameStart> game;
    std::optional<PictureAlbum> album;
    auto start = [&](const std::string& name) {
        album.reset();
        game.reset();
        game.emplace(way, folder, device);
        game->world.part<Graphics>().use(graphics);
        std::string file = order->picture;
        album.emplace(game->world, file.insert(std::min(file.rfind('.'), file.size()), name));
        game->begin();
        if (!game->reachesTheMenu()) throw std::runtime_error("the menu does not come");
        game->run(2);
    };
    auto tap = [&](const std::string& name, float rest = 1.5f) {
        const auto place = placeToTap(game->world, name);
        if (!place) throw std::runtime_error("no " + name + "; there is:" + allToTap(game->world));
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
            game->world.part<Input>().push({.kind = kind, .pointer = 1, .position = *place});
            game->world.frame();
        }
        game->run(rest);
    };
    start("");
    album->take("1-locked");
    tap("tapBag");
    album->take("2-start");
    tap("flagButton", 2);
    album->take("3-unlocking");
    tap("tapBag");
    album->take("4-speedup");
    tap("priceButton");
    album->take("5-bag");
    tap("next", 0.55f);
    album->take("6-turning");
    game->run(1.5f);
    album->take("7-card");
    tap("next", 2);
    album->take("8-next");
    tap("QuietButton", 2);
    album->take("9-all");
    tap("next", 0.6f);
    album->take("10-home");

    const Instant now = server.now();
    bags = {bag(0, BagType::diamond, true, now), bag(1, BagType::silver, false, now + 134min),
            bag(2, BagType::gold, false, now - 1min)};
    start("-states");
    album->take("home");
    tap("bagButton");
    album->take("another");
    return 0;
}
