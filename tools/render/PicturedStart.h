/*
 * Runs a game against a server in the same program and turns its screens into pictures. start
 * throws the last game away and makes a new one, while server, disk and graphics device stay, so
 * that the player goes on from what the last game left behind. tap, canTap and take then work on
 * that game; before the first start there is none, and they must not be called.
 */
#pragma once
#include "../../tests/app/GameStart.h"
#include "../../tests/net/Misheard.h"
#include "Order.h"
#include "PictureAlbum.h"
#include "WindowShape.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "engine/text/PlainText.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

// One player of a local server, whose game is started again and again, played by touches and looked at.
struct PicturedStart {
    explicit PicturedStart(const Order& order, StartServer::Players players = StartServer::Players::KnowTheGame)
        : order(order), shapes(order.shapes()), offered(players) {
        // The handler keeps `this`, so the object must stay where it was made. The hook is emptied
        // before it is called: it serves one start, and may itself set the hook for the next. A
        // handshake without a known player leaves it waiting.
        way.comesIn = [this](const engine::SocketRequest& handshake) {
            const auto id = server.identify(handshake.headers);
            if (id && comesIn) std::exchange(comesIn, nullptr)(server.player(*id));
        };
    }

    // `name` stands between the picture's name and that of each page of the album.
    void start(const std::string& name, engine::Duration sinceTheFirst = {}) {
        // The album was made over the world of the game, so it goes before the game does.
        album.reset();
        game.reset();
        game.emplace(way, disk.part<engine::DataFolder>().at("player"), device);
        auto& clock = dynamic_cast<engine::ManualClock&>(*game->world.settings().clock);
        clock.advance(std::chrono::duration<double>(sinceTheFirst).count());
        order.width = shapes[0].width, order.height = shapes[0].height;
        setWindowShape(*graphics, order.width, order.height);
        game->world.part<engine::Graphics>().use(graphics);
        album.emplace(game->world, fileWith(order.picture, name));
        game->begin();
        // Home counts as shown only when its windows have been closed, which are looked at as well.
        if (!game->runUntil([this] { return game->isInMenu() || hasWindowOverHome(); })) {
            album->take("stuck");
            throw std::runtime_error("the menu does not come; there is:" + allToTap(game->world));
        }
        game->run(2);
    }
    void tap(const std::string& name, float rest = 1.5f) {
        const auto place = placeToTap(game->world, name);
        if (!place) throw std::runtime_error(name + " can't be tapped; there is:" + allToTap(game->world));
        // Press and release get a frame each, or the game would meet both at once.
        for (auto kind : {engine::InputKind::PointerDown, engine::InputKind::PointerUp}) {
            game->world.part<engine::Input>().push({.kind = kind, .pointer = 1, .position = *place});
            game->world.frame();
        }
        game->run(rest);
    }
    // In each shape that is asked for: FILE-name-1080x1920.png, or FILE-name.png where it is just one.
    void take(const std::string& name) {
        for (const Shape shape : shapes) {
            lookAs(shape);
            album->take(shapes.size() == 1 ? name
                                           : engine::formatted("%s-%dx%d", name.c_str(), shape.width, shape.height));
        }
        // Back to the first shape, so that the next tap meets the layout that start began with.
        if (shapes.size() > 1) lookAs(shapes[0]);
    }
    void lookAs(Shape shape) {
        order.width = shape.width, order.height = shape.height;
        setWindowShape(*graphics, shape.width, shape.height);
        game->run(0.3f);
    }
    bool canTap(const std::string& name) { return placeToTap(game->world, name).has_value(); }

    bool hasWindowOverHome() const {
        const auto* interface = Game::UIManager::instance();
        const auto* screen = interface ? interface->getUILayer(Game::LayerType::Screen)->getCurrentView() : nullptr;
        return screen && screen->path == Game::mainMenuScreen && game->isFree() && game->shown(Game::LayerType::Popups);
    }

    Order order;
    const std::vector<Shape> shapes;
    engine::World disk;
    StartServer offered;
    Game::GameServer& server = *offered.server;
    Misheard way{offered};
    std::function<void(Game::ServerPlayer&)> comesIn;  // what has happened to the player before the next start
    // As large as the largest window asked for, so that each shape fits into it when only the
    // window's shape changes.
    std::shared_ptr<engine::GraphicsDevice> graphics = std::make_shared<engine::GraphicsDevice>(
        engine::GraphicsDevice::Settings{.width = order.largestWindow().width,
                                         .height = order.largestWindow().height,
                                         .window = engine::GraphicsDevice::Settings::Window::Hidden});
    std::shared_ptr<PictureDevice> device = std::make_shared<PictureDevice>(order);
    // Declared after the server and the disk, which it uses, and before the album, which uses it:
    // members are destroyed from the last to the first.
    std::optional<GameStart> game;
    std::optional<PictureAlbum> album;
};
