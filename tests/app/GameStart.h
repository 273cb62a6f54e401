#pragma once
#include <gtest/gtest.h>

#include <optional>

#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/net/LocalLink.h"
#include "engine/world/World.h"
#include "ui/views/UIManager.h"

namespace Game {
class GameServer;
}

// The local server with one hole, and a list of what is asked of it. Players who come to it have played the tutorial
// somewhere else, unless a test is about that.
struct StartServer final : engine::Peer {
    enum class Players { KnowTheGame, AreNew };
    explicit StartServer(Players players = Players::KnowTheGame);
    void addHole(std::string_view course, int number);  // takes part from the next restart on
    void restart();
    void step(engine::Instant now) override;
    void request(const engine::HttpRequest& request, std::function<void(Reply)> answer) override;
    void opened(Client& client, const engine::SocketRequest& handshake) override;
    void received(Client& client, std::string text) override;
    void closed(Client& client) override;
    std::vector<std::string> holesAsked();

    engine::World disk;
    engine::Folder made = disk.part<engine::DataFolder>().inside("made");
    std::optional<std::size_t> breaksAfter;  // of the next hole that is asked for
    std::vector<std::string> asked;
    int timesAskedForNews = 0;  // whether other content is out
    const Players players;
    std::shared_ptr<Game::GameServer> server;
};

// One run of the whole game, over any server. Most tests want `Phone` instead. Only the tutorial's hole comes with the
// game here; the others have to come from the server.
struct GameStart {
    GameStart(engine::Peer& server, const std::filesystem::path& data,
              std::shared_ptr<engine::Device> device = engine::plainDevice());
    explicit GameStart(engine::World& running) : world(running) {}  // looks at a game that somebody else has started
    void begin();

    bool runUntil(const std::function<bool()>& isTrue, float atMost = 60);
    void run(float seconds);

    Game::UIView* shown(Game::LayerType type) const;
    bool isFree() const;  // touches reach it
    bool isInMenu() const;
    bool isPlaying() const { return shown(Game::LayerType::Gameplay) && isFree(); }
    bool reachesTheMenu();

    engine::Button* button(Game::LayerType layer, std::string_view name) const;
    bool press(Game::LayerType layer, std::string_view name);
    bool practises();  // chooses it, from home
    bool playsTheHole();
    engine::Button* messageButton() const { return button(Game::LayerType::FatalMessage, "flagButton"); }

    std::optional<engine::World> own;
    engine::World& world;
    engine::World::Scope scope{world};
    std::shared_ptr<engine::LocalLink> link;  // of its own world
};
