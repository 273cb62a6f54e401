// The local game server on a port of this machine. Prints its address once it can be reached.
//     gameserver [--port N] [--state FOLDER]
#include <fcntl.h>
#include <sys/file.h>

#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/net/ServerPort.h"
#include "server/GameServer.h"

// Two servers that write the same state would forget what the other one did.
static void claim(const std::string& folder) {
    std::filesystem::create_directories(folder);
    int file = ::open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (file < 0 || ::flock(file, LOCK_EX | LOCK_NB) != 0)
        throw std::runtime_error("another game server uses " + folder);
}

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
        claim(folder);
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
