// The local game server on a port of this machine. Prints its address once it can be reached.
//     gameserver [--port N] [--state FOLDER]
#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/net/ServerPort.h"
#include "server/GameServer.h"

int main(int argc, char** argv) {
    int port = 8480;
    std::string folder = "state/server";
    for (int i = 1; i + 1 < argc; i += 2) {
        if (std::string_view(argv[i]) == "--port") port = std::atoi(argv[i + 1]);
        if (std::string_view(argv[i]) == "--state") folder = argv[i + 1];
    }
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);  // all threads inherit it; one waits
    try {
        Game::GameServer server({.folder = engine::Folder(folder)});
        engine::ServerPort door(server, port);
        std::thread([&door, ending] {
            int signal = 0;
            sigwait(&ending, &signal);
            door.stop();
        }).detach();
        std::printf("http://127.0.0.1:%d\n", door.port());
        std::fflush(stdout);
        door.run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
