#pragma once
#include <gtest/gtest.h>

#include "engine/net/LocalLink.h"
#include "engine/world/World.h"
#include "net/services/ConnectionService.h"
#include "server/GameServer.h"

// The client's managers and services and the real server in one process, on a clock that only `run` moves. Initializers
// do not run: there is no interface, and nobody signs in but by `signInAs`.
//     LocalGame ada, bob({.with = &ada});  // two players on one server; `run` of either one steps both
//     bob.speaks([] { getService<StageServiceApi>().claim("stage-1"); });
struct LocalGame {
    // A server may outlive its games. What an earlier run left on the device comes in as its resend list.
    struct Options {
        Game::GameServer* server = nullptr;
        std::string resendList{};
        float frameTime = 1 / 60.0f;
        LocalGame* with = nullptr;
        std::filesystem::path device{};  // its folder; without one, nothing outlives the game
    };
    LocalGame() : LocalGame(Options{}) {}
    explicit LocalGame(Options options);
    ~LocalGame();

    // Once more for a soft restart: new managers and services on the same device.
    void start();

    // Runs code for this player outside of a frame, for tests that have several players.
    template <class F>
    auto speaks(F call) {
        engine::World::Scope asThisPlayer(world);
        return call();
    }
    // A guest of this device, with a token of their own.
    void signInAs(const std::string& user);
    std::string token() const { return secret + *signedInAs; }
    // As the server knows the player, once they have come in.
    Game::ServerPlayer& player();
    // Does to the player what a page of the server may do by itself, such as in a timer. What lies in the call's
    // sideband reaches the player.
    void asServer(const std::function<void(Game::ServerCall&)>& change, double thenRun = 0.5);

    void frame();  // of everybody at the table, in turn
    void run(double seconds);
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 60);

    std::string report();  // what happened to the connection, for a test that fails
    std::string failure() const { return failures.empty() ? "" : failures.back()->what(); }
    std::string resendList();

    void takeTimeOfOthers();

    static constexpr const char* secret = "the-players-secret-token";

    float frameTime;
    std::filesystem::path device;
    std::shared_ptr<std::vector<LocalGame*>> table;
    std::optional<Game::GameServer> ownServer;
    Game::GameServer& server;
    std::shared_ptr<engine::ManualClock> clock = std::make_shared<engine::ManualClock>();
    engine::World world{{.clock = clock, .dataFolder = device, .usesThreads = false}};
    engine::World::Scope scope{world};
    std::shared_ptr<engine::LocalLink> link = std::make_shared<engine::LocalLink>(world, server);
    std::optional<std::string> signedInAs;
    engine::Object listener;
    engine::Ref<engine::Node> managers;
    Game::ConnectionService* connection = nullptr;
    std::vector<Game::RequestExceptionPointer> failures;
};
