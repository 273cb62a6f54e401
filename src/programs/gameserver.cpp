// The local game server, on a port of this machine. It prints its address as soon as it can be reached. If another
// server already uses the same state, it prints that server's address and ends.
//     gameserver [--port N] [--state FOLDER] [--players FILE] [--for-testers]
// Port 0 is the one that this state's last server had, or any free one if that is taken.
// If the server was started for testers, the word "testers" follows its address. With --players it ends as soon as
// nobody holds a lock on that file any more.
#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>

#include <csignal>
#include <cstdio>
#include <thread>

#include "account/server/AccountPage.h"
#include "engine/device/Device.h"
#include "engine/log/CrashLog.h"
#include "engine/net/Peer.h"
#include "engine/random/Random.h"
#include "server/Testers.h"
#include "server/WrittenContent.h"

using namespace std::chrono_literals;

static constexpr const char* usualState = "state/server";

// Makes sure that only one server uses a state. Two servers that write the same state would overwrite each other's
// changes. The lock ends with the process, and its file tells other servers the address.
class StateLock {
public:
    explicit StateLock(const std::string& folder) {
        std::filesystem::create_directories(folder);
        file = ::open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0666);
        if (file < 0) throw std::runtime_error("no game server can write to " + folder);
        const std::string last = address();
        lastPort = std::atoi(last.c_str() + last.rfind(':') + 1);
    }
    // Empty once the state is this server's. Otherwise the address of the one that has it, which may still be starting.
    std::string takeOrFindOther() {
        while (::flock(file, LOCK_EX | LOCK_NB) != 0 || ::ftruncate(file, 0) != 0) {
            std::this_thread::sleep_for(100ms);
            if (const std::string other = address(); !other.empty()) return other;
        }
        return "";
    }
    void tell(const std::string& address) { (void)!::pwrite(file, address.data(), address.size(), 0); }

    int lastPort;  // where the state's last server was reached; 0: there was none

private:
    std::string address() const {
        char text[100];
        ssize_t length = ::pread(file, text, sizeof text, 0);
        return {text, std::size_t(std::max<ssize_t>(length, 0))};
    }

    int file;
};

// There is no telephone network here, so this machine's own desktop shows the message, and the terminal has it, too.
static void showTextMessage(Game::ServerCall&, const Game::TextMessage& message) {
    const std::string shown = message.number + ": " + message.text;
    std::fprintf(stderr, "Text message to %s\n", shown.c_str());
    engine::tellOnDesktop(shown);
}

static bool isAlone(int playersFile) { return playersFile >= 0 && ::flock(playersFile, LOCK_EX | LOCK_NB) == 0; }

struct Options {
    int port = 8480;
    std::string folder = usualState, players;
    bool isForTesters = false;
};
static Options optionsIn(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; ++i) {
        const std::string_view option = argv[i];
        if (option == "--for-testers") options.isForTesters = true;
        if (i + 1 == argc) break;
        if (option == "--port") options.port = std::atoi(argv[++i]);
        if (option == "--state") options.folder = argv[++i];
        if (option == "--players") options.players = argv[++i];
    }
    return options;
}

// Ends the server on one of these signals, or when nobody plays any more. The file stays open from here on: a player who
// comes while this server ends waits for that, and then starts another one.
static void watchForEnd(engine::ServerPort& door, const sigset_t& signals, const std::string& players) {
    const int playersFile = players.empty() ? -1 : ::open(players.c_str(), O_RDWR | O_CLOEXEC);
    std::thread([&door, signals, playersFile] {
        const timespec second{1, 0};
        while (sigtimedwait(&signals, nullptr, &second) < 0 && !isAlone(playersFile)) {
        }
        door.stop();
    }).detach();
}

// Browsers keep pages of the server open, and people keep links to it: both live on where the next one has its port.
static engine::ServerPort openDoor(engine::Peer& server, int port, int lastPort) {
    if (port == 0 && lastPort != 0) try {
            return {server, lastPort};
        } catch (const std::runtime_error&) {
            // somebody else has it now
        }
    return {server, port};
}

static void serve(const Options& options, const sigset_t& endingSignals) {
    StateLock lock(options.folder);
    if (const std::string other = lock.takeOrFindOther(); !other.empty()) {
        std::printf("%s\n", other.c_str());
        return;
    }
    Game::GameServer::Settings settings{.folder = engine::Folder(options.folder), .seed = engine::SystemRandom()()};
    // Each server removes the releases that nobody plays on any more, and knows only of its own players.
    if (options.folder != usualState) settings.bundles = options.folder + "/bundles";
    Game::GameServer server(settings);
    server.hear<Game::TextMessage>(showTextMessage);
    if (!Game::mistakesIn(server).empty())
        std::fprintf(stderr, "Until this is mended in the content, the game goes on without it.\n");
    Game::letTestersIn(server, options.isForTesters);
    // After a flood of players, the process would keep what they needed.
    server.every(std::chrono::minutes(2), [] { ::malloc_trim(0); });
    engine::ServerPort door = openDoor(server, options.port, lock.lastPort);
    watchForEnd(door, endingSignals, options.players);
    const std::string address =
        "http://127.0.0.1:" + std::to_string(door.port()) + (options.isForTesters ? " testers" : "");
    lock.tell(address);
    std::printf("%s\n", address.c_str());
    std::fflush(stdout);
    door.run();
}

int main(int argc, char** argv) {
    engine::logCrashes();
    std::signal(SIGPIPE, SIG_IGN);  // the reader of the address may be gone, but others still play here
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);  // all threads inherit it; one of them waits for the signals
    try {
        serve(optionsIn(argc, argv), ending);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
