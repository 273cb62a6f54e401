#pragma once
#include "net/LocalGame.h"

// Lets a test do what a page does within a player's command. Outside of a command there is LocalGame::asServer.
//     inCommand(ada, [](ServerCall& call) { giveReward(call, reward); });
struct TestCallCommand : Game::ClientCommand {};
inline std::function<void(Game::ServerCall&)> testCall;

struct TestCallPage : Game::ServerPage {
    explicit TestCallPage(Game::GameServer& server) {
        server.on<TestCallCommand>([](Game::ServerCall& call, const Game::Empty&) {
            testCall(call);
            return Game::Empty();
        });
    }
};
inline const Game::ServerPageClass<TestCallPage> testCallPage;

// Whether the command was answered.
inline bool inCommand(LocalGame& game, std::function<void(Game::ServerCall&)> call) {
    testCall = std::move(call);
    const auto answer = game.speaks([&] { return game.connection->runCommand<TestCallCommand>(); });
    game.run(0.5);
    return answer.isResolved();
}
