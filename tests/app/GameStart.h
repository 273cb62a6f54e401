#pragma once
#include <gtest/gtest.h>

#include "../account/SkipTutorial.h"
#include "app/BootFlowManager.h"
#include "app/SplashController.h"
#include "app/StartupManager.h"
#include "assets/BlueprintPaths.h"
#include "engine/files/Preferences.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/net/LocalLink.h"
#include "net/services/BuildSettings.h"
#include "physics/course/CourseManager.h"
#include "ui/views/UIManager.h"

// The local server with one hole, and a list of what is asked of it. Who comes to it has played the tutorial somewhere
// else, unless a test is about that.
struct StartServer final : engine::Peer {
    enum class Players { KnowTheGame, AreNew };
    explicit StartServer(Players players = Players::KnowTheGame) : players(players) {
        namespace fs = std::filesystem;
        for (auto& file : fs::recursive_directory_iterator("build/content"))
            if (std::string path = file.path().string();
                file.is_regular_file() && path.find("heron") != path.npos &&
                (path.find("hole-04") != path.npos || path.find("Hole04") != path.npos))
                made.write(fs::relative(path, "build/content").string(),
                           *engine::Folder("build/content").read(fs::relative(path, "build/content").string()));
        restart();
    }
    void restart() {
        server.emplace(Game::GameServer::Settings{.folder = disk.part<engine::DataFolder>().inside("server"),
                                                  .made = made.at(""),
                                                  .bundles = disk.part<engine::DataFolder>().at("bundles")});
        if (players == Players::KnowTheGame) skipTutorial(*server);
    }
    void step(engine::Instant now) override { server->step(now); }
    void request(const engine::HttpRequest& request, std::function<void(Reply)> answer) override {
        if (request.url.starts_with("/content/")) asked.push_back(request.url);
        if (request.url.starts_with("/released/")) ++timesAskedForNews;
        server->request(request, [&](Reply reply) {
            if (request.url.find("/courses/") != std::string::npos) reply.breaksAfter = std::exchange(breaksAfter, {});
            answer(std::move(reply));
        });
    }
    void opened(Client& client, const engine::SocketRequest& handshake) override { server->opened(client, handshake); }
    void received(Client& client, std::string text) override { server->received(client, std::move(text)); }
    void closed(Client& client) override { server->closed(client); }
    std::vector<std::string> holesAsked() {
        std::vector<std::string> names;
        for (auto& url : std::exchange(asked, {}))
            if (url.find("heron") != url.npos) names.push_back(url.substr(url.rfind('/') + 1, 8));
        return names;
    }

    engine::World disk;
    engine::Folder made = disk.part<engine::DataFolder>().inside("made");
    std::optional<std::size_t> breaksAfter;  // of the next hole that is asked for
    std::vector<std::string> asked;
    int timesAskedForNews = 0;  // whether other content is out
    const Players players;
    std::optional<Game::GameServer> server;
};

// Sounds and the tutorial's hole come with the game, other than the holes that are made beside them.
inline std::filesystem::path madeForTheGame(const std::filesystem::path& data) {
    namespace fs = std::filesystem;
    const fs::path made = fs::absolute("build/content"), folder = data / "with-the-game";
    if (fs::exists(folder)) return folder;
    fs::create_directories(folder);
    fs::create_directory_symlink(made / "sounds", folder / "sounds");
    for (auto& file : fs::recursive_directory_iterator(made)) {
        const std::string path = fs::relative(file, made).string();
        const bool isOfHole = path.find("hole-03") != path.npos || path.find("Hole03") != path.npos;
        if (!file.is_regular_file() || path.find("whisper") == path.npos || !isOfHole) continue;
        fs::create_directories((folder / path).parent_path());
        fs::create_symlink(file, folder / path);
    }
    return folder;
}

// One run of the whole game. Other holes do not come with it: its own content lacks them.
struct GameStart {
    GameStart(engine::Peer& server, const std::filesystem::path& data,
              std::shared_ptr<engine::Device> device = engine::plainDevice())
        : world{{.clock = std::make_shared<engine::ManualClock>(),
                 .dataFolder = data,
                 .contentFolders = {"content", madeForTheGame(data)},
                 .device = std::move(device),
                 .usesThreads = false}},
          link(std::make_shared<engine::LocalLink>(world, server)) {
        world.part<engine::Network>().use(link);
        world.part<Game::BuildSettings>().useServer("http://server");
        world.part<engine::Preferences>().set("lastPlayedHole", "heron/3");  // the fourth one comes next
    }
    void begin() { Game::BootFlowManager::loadBootScene(world); }

    bool runUntil(const std::function<bool()>& isTrue, float atMost = 60) {
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
        return isTrue();
    }
    void run(float seconds) {
        runUntil([] { return false; }, seconds);
    }

    Game::UIView* shown(Game::LayerType type) const {
        auto* interface = Game::UIManager::instance();
        auto* view = interface ? interface->getUILayer(type)->getCurrentView() : nullptr;
        return view && view->doneShowing ? view : nullptr;
    }
    // Touches reach it.
    bool isFree() const {
        auto* locks = Game::InputLockManager::instance();
        return locks && !locks->isLocked() && !shown(Game::LayerType::Notification);
    }
    bool isInMenu() const {
        auto* menu = shown(Game::LayerType::Screen);
        return menu && menu->path == Game::BlueprintPaths::MainMenuScreen && isFree();
    }
    bool isPlaying() const { return shown(Game::LayerType::Gameplay) && isFree(); }
    bool reachesTheMenu() {
        return runUntil([this] { return isInMenu(); });
    }

    engine::Button* button(Game::LayerType layer, std::string_view name) const {
        if (auto* view = shown(layer))
            for (auto* button : view->node().findAllBelow<engine::Button>())
                if (button->node().name() == name) return button;
        return nullptr;
    }
    bool press(Game::LayerType layer, std::string_view name) {
        engine::Button* found = button(layer, name);
        if (found) found->click();
        return found;
    }
    bool playsTheHole() {
        return reachesTheMenu() && press(Game::LayerType::Screen, "playButton") &&
               runUntil([this] { return isPlaying(); }) && Game::CourseManager::instance()->CurrentHole;
    }
    engine::Button* messageButton() const { return button(Game::LayerType::FatalMessage, "flagButton"); }

    engine::World world;
    engine::World::Scope scope{world};
    std::shared_ptr<engine::LocalLink> link;
};
