#pragma once
#include <gtest/gtest.h>

#include "account/AccountPage.h"
#include "account/AuthServiceApi.h"
#include "account/BootServiceApi.h"
#include "account/GuestService.h"
#include "account/UserServiceApi.h"
#include "app/GameStartupManager.h"
#include "core/events/EventBus.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/files/Preferences.h"
#include "engine/net/LocalLink.h"
#include "net/services/ConnectionService.h"
#include "server/GameServer.h"

// The client's managers and services and the real server in one process, on a clock that only `run` moves. Initializers
// do not run: there is no interface, and nobody signs in but by `signInAs`.
//     LocalGame ada, bob({.with = &ada});  // two players on one server; `run` of either one steps both
//     bob.speaks([] { getService<StageServiceApi>().claim("stage-1"); });
struct LocalGame {
    struct Startup final : Game::GameStartupManager {
        void installUnhandledExceptionHandler() override {}
        void registerServices() override {
            GameStartupManager::registerServices();
            Game::StartupInitializerManager::instance()->setEnabled(false);
        }
    };
    // A server may outlive its games. What an earlier run left on the device comes in as its resend list.
    struct Options {
        Game::GameServer* server = nullptr;
        std::string resendList{};
        float frameTime = 1 / 60.0f;
        LocalGame* with = nullptr;
        std::filesystem::path device{};  // its folder; without one, nothing outlives the game
    };
    LocalGame() : LocalGame(Options{}) {}
    explicit LocalGame(Options options)
        : frameTime(options.frameTime),
          device(options.device),
          table(options.with ? options.with->table : std::make_shared<std::vector<LocalGame*>>()),
          server(options.with     ? options.with->server
                 : options.server ? *options.server
                                  : ownServer.emplace()) {
        table->push_back(this);
        if (!options.resendList.empty())
            world.part<engine::Preferences>().set(Game::CommandQueue::RESEND_COMMANDS_KEY, options.resendList);
        world.part<engine::Network>().use(link);
        start();
    }

    // Once more for a soft restart: new managers and services on the same device.
    void start() {
        engine::World::Scope asThisPlayer(world);
        if (managers) {
            Game::ServiceLocator::instance()->destroyServices();
            managers->destroy();
        }
        auto config = std::make_shared<Game::RuntimeConfigService>();
        config->fetchRuntimeConfig();
        run(0.2);
        managers = engine::Node::create("GameManagers");
        managers->add<Startup>().runtimeConfigService = config;
        world.frame(frameTime);
        connection = dynamic_cast<Game::ConnectionService*>(&Game::getService<Game::ConnectionServiceApi>());
        Game::eventBus().Publish(Game::AuthServiceConfiguredEvent());
        if (signedInAs) signInAs(*signedInAs);
        Game::EventHub::instance()->subscribe<Game::ServiceExceptionEvent>(
            &listener, [this](const Game::ServiceExceptionEvent& event) { failures.push_back(event.exception); });
    }

    ~LocalGame() { std::erase(*table, this); }

    // What code outside of a frame does for this player, where there are several.
    template <class F>
    auto speaks(F call) {
        engine::World::Scope asThisPlayer(world);
        return call();
    }
    // A guest of this device, with a token of his own.
    void signInAs(const std::string& user) {
        signedInAs = user;
        speaks([this] {
            Game::getService<Game::GuestServiceApi>().setGuestCredentials(token());
            Game::getService<Game::AuthServiceApi>().login(Game::SNID::ANONYMOUS_DEVICE);
        });
    }
    std::string token() const { return secret + *signedInAs; }
    // As the server knows him, once he has come in.
    Game::ServerPlayer& player() {
        return server.player(server.shared().get<Game::NetworkLogin>(Game::guestLoginName(token())).playerId);
    }
    // Everybody at the table, in turn.
    void frame() {
        for (LocalGame* player : std::vector(*table)) player->world.frame(frameTime);
    }
    void run(double seconds) {
        for (double end = world.time.real + seconds - 1e-6; world.time.real < end;) frame();
    }
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 60) {
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) frame();
        return isTrue();
    }
    // What happened to the connection, for a test that fails.
    std::string report() {
        std::string text = failure();
        for (auto& entry : connection->serverProxy()->connectionLogs())
            text += "\n" + engine::toText(entry.timestamp) + " " + entry.eventData;
        return text;
    }
    std::string failure() const { return failures.empty() ? "" : failures.back()->what(); }

    static constexpr const char* secret = "the-players-secret-token";

    std::string resendList() { return world.part<engine::Preferences>().text(Game::CommandQueue::RESEND_COMMANDS_KEY); }

    float frameTime;
    std::filesystem::path device;
    std::shared_ptr<std::vector<LocalGame*>> table;
    std::optional<Game::GameServer> ownServer;
    Game::GameServer& server;
    engine::World world{
        {.clock = std::make_shared<engine::ManualClock>(), .dataFolder = device, .usesThreads = false}};
    engine::World::Scope scope{world};
    std::shared_ptr<engine::LocalLink> link = std::make_shared<engine::LocalLink>(world, server);
    std::optional<std::string> signedInAs;
    engine::Object listener;
    engine::Ref<engine::Node> managers;
    Game::ConnectionService* connection = nullptr;
    std::vector<Game::RequestExceptionPointer> failures;
};
