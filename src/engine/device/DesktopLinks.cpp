#include <spawn.h>
#include <sys/wait.h>

#include "engine/async/Routine.h"
#include "engine/device/DesktopDevice.h"
#include "engine/log/Log.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

// Desktops have a program that knows the player's browser and mail. It is not there, or fails, where they have neither.
namespace engine {

namespace {

constexpr const char* opener = "xdg-open";
// It may run as long as the browser does. What fails later than this has been open.
constexpr std::chrono::seconds longestSearch{10};

struct WaitingForOpeners {
    explicit WaitingForOpeners(World& world) : routines(world) {}
    RoutineList routines;
};

Routine hearOf(pid_t running, Promise<> opened) {
    const auto begun = std::chrono::steady_clock::now();
    int status = 0;
    while (waitpid(running, &status, WNOHANG) == 0) {
        if (std::chrono::steady_clock::now() - begun > longestSearch) opened.resolveIfPending();
        co_await nextFrame();
    }
    if (status == 0)
        opened.resolveIfPending();
    else
        opened.rejectIfPending(std::runtime_error(WIFSIGNALED(status)
                                                      ? formatted("%s was ended by signal %d", opener, WTERMSIG(status))
                                                      : formatted("%s ended with %d", opener, WEXITSTATUS(status))));
}

// The other program gets none of the game's files, which it would hold open after the game has ended. It has a session of
// its own: Ctrl+C in the game's terminal ends the game, not the player's browser.
Promise<> openOnDesktop(World& world, const std::string& address) {
    constexpr int firstOfOwn = 3;  // behind input, output and errors
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addclosefrom_np(&files, firstOfOwn);
    posix_spawnattr_t session;
    posix_spawnattr_init(&session);
    posix_spawnattr_setflags(&session, POSIX_SPAWN_SETSID);
    std::string name = opener, link = address;
    char* const arguments[] = {name.data(), link.data(), nullptr};
    pid_t running = 0;
    const int error = posix_spawnp(&running, opener, &files, &session, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&session);
    if (error != 0) return Promise<>::rejected(std::runtime_error(name + ": " + std::strerror(error)));
    Promise<> opened("a program for " + address);
    world.part<WaitingForOpeners>().routines.start(hearOf(running, opened));
    return opened;
}

}

void DesktopDevice::open(const std::string& link) {
    openOnDesktop(World::current(), link).catchError(detached([this, link](const Failure& failure) {
        logWarning("link not opened: " + failure.message());
        linkFailed(link);
    }));
}

}
