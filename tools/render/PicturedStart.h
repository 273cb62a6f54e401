#pragma once
#include "../../tests/app/GameStart.h"
#include "../../tests/net/Misheard.h"
#include "Order.h"
#include "PictureAlbum.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "server/GameServer.h"

// One player of a local server: his game is started again and again, played by touches and looked at.
struct PicturedStart {
    explicit PicturedStart(const Order& order, StartServer::Players players = StartServer::Players::KnowTheGame)
        : order(order), offered(players) {
        way.comesIn = [this](const engine::SocketRequest& handshake) {
            const auto id = server.identify(handshake.headers);
            if (id && comesIn) std::exchange(comesIn, nullptr)(server.player(*id));
        };
    }

    // `name` stands between the picture's name and that of each page of the album.
    void start(const std::string& name, engine::Duration sinceTheFirst = {}) {
        album.reset();
        game.reset();
        game.emplace(way, disk.part<engine::DataFolder>().at("player"), device);
        auto& clock = dynamic_cast<engine::ManualClock&>(*game->world.settings().clock);
        clock.advance(std::chrono::duration<double>(sinceTheFirst).count());
        game->world.part<engine::Graphics>().use(graphics);
        std::string file = order.picture;
        album.emplace(game->world, file.insert(std::min(file.rfind('.'), file.size()), name));
        game->begin();
        if (!game->reachesTheMenu()) throw std::runtime_error("the menu does not come");
        game->run(2);
    }
    void tap(const std::string& name, float rest = 1.5f) {
        const auto place = placeToTap(game->world, name);
        if (!place) throw std::runtime_error("no " + name + "; there is:" + allToTap(game->world));
        for (auto kind : {engine::InputKind::PointerDown, engine::InputKind::PointerUp}) {
            game->world.part<engine::Input>().push({.kind = kind, .pointer = 1, .position = *place});
            game->world.frame();
        }
        game->run(rest);
    }
    bool canTap(const std::string& name) { return placeToTap(game->world, name).has_value(); }

    const Order& order;
    engine::World disk;
    StartServer offered;
    Game::GameServer& server = *offered.server;
    Misheard way{offered};
    std::function<void(Game::ServerPlayer&)> comesIn;  // what has happened to him before the next start
    std::shared_ptr<engine::GraphicsDevice> graphics =
        std::make_shared<engine::GraphicsDevice>(engine::GraphicsDevice::Settings{
            .width = order.width, .height = order.height, .window = engine::GraphicsDevice::Settings::Window::Hidden});
    std::shared_ptr<PictureDevice> device = std::make_shared<PictureDevice>(order);
    std::optional<GameStart> game;
    std::optional<PictureAlbum> album;
};
