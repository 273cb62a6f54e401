// The local game server on a port of this machine. Prints its address once it can be reached, or that of the server
// which already uses the same state.
//     gameserver [--port N] [--state FOLDER] [--players FILE] [--for-testers]
// Behind the address of one that was started for testers stands "testers". Where a file of players is named, it ends when
// nobody holds a lock on that any more.
#include <fcntl.h>
#include <sys/file.h>

#include <csignal>
#include <cstdio>
#include <thread>

#include "engine/net/ServerPort.h"
#include "engine/random/SystemRandom.h"
#include "server/Testers.h"

using namespace std::chrono_literals;

// Two servers that write the same state would forget what the other one did. The lock ends with the process, and tells
// the others its address.
class StateLock {
public:
    explicit StateLock(const std::string& folder) {
        std::filesystem::create_directories(folder);
        file = ::open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
        if (file < 0) throw std::runtime_error("no game server can write to " + folder);
    }
    bool take() { return ::flock(file, LOCK_EX | LOCK_NB) == 0 && ::ftruncate(file, 0) == 0; }
    void tell(const std::string& address) { (void)!::pwrite(file, address.data(), address.size(), 0); }
    std::string address() const {  // empty while the other server starts
        char text[100];
        ssize_t length = ::pread(file, text, sizeof text, 0);
        return {text, std::size_t(std::max<ssize_t>(length, 0))};
    }

private:
    int file;
};

static bool isAlone(int playersFile) { return playersFile >= 0 && ::flock(playersFile, LOCK_EX | LOCK_NB) == 0; }

int main(int argc, char** argv) {
    int port = 8480;
    std::string folder = "state/server", players;
    bool isForTesters = false;
    for (int i = 1; i < argc; ++i) {
        const std::string_view option = argv[i];
        if (option == "--for-testers") isForTesters = true;
        if (i + 1 == argc) break;
        if (option == "--port") port = std::atoi(argv[++i]);
        if (option == "--state") folder = argv[++i];
        if (option == "--players") players = argv[++i];
    }
    std::signal(SIGPIPE, SIG_IGN);  // who has asked for the address may be gone; others play here by then
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);  // all threads inherit it; one waits
    try {
        StateLock lock(folder);
        while (!lock.take()) {
            std::this_thread::sleep_for(100ms);
            std::string address = lock.address();
            if (!address.empty()) return std::printf("%s\n", address.c_str()), 0;
        }
        Game::GameServer server({.folder = engine::Folder(folder), .seed = engine::SystemRandom()()});
        Game::letTestersIn(server, isForTesters);
        engine::ServerPort door(server, port);
        // Kept from here on: who comes while this server ends waits for that, and starts another.
        const int playersFile = players.empty() ? -1 : ::open(players.c_str(), O_RDWR | O_CLOEXEC);
        std::thread([&door, ending, playersFile] {
            const timespec second{1, 0};
            while (sigtimedwait(&ending, nullptr, &second) < 0 && !isAlone(playersFile)) {
            }
            door.stop();
        }).detach();
        const std::string address =
            "http://127.0.0.1:" + std::to_string(door.port()) + (isForTesters ? " testers" : "");
        lock.tell(address);
        std::printf("%s\n", address.c_str());
        std::fflush(stdout);
        door.run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
