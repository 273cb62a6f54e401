#include <fcntl.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "assets/ContentServer.h"

// The system may end a game at any moment. What it finds at its next start differs only by the changes to the disk that
// were made before, so a process ends itself at each of them in turn. These take the place of the C library's
// functions.
namespace {

constexpr int killed = 9;
int changesUntilDeath = 0;  // 0: it lives on

void aboutToChange() {
    if (changesUntilDeath > 0 && --changesUntilDeath == 0) ::_exit(killed);
}

}

extern "C" {
int rename(const char* from, const char* to) noexcept {
    aboutToChange();
    return int(::syscall(SYS_renameat, AT_FDCWD, from, AT_FDCWD, to));
}
int remove(const char* path) noexcept {
    aboutToChange();
    if (::syscall(SYS_unlinkat, AT_FDCWD, path, 0) == 0) return 0;
    return errno == EISDIR ? int(::syscall(SYS_unlinkat, AT_FDCWD, path, AT_REMOVEDIR)) : -1;
}
int unlinkat(int folder, const char* path, int flags) noexcept {
    aboutToChange();
    return int(::syscall(SYS_unlinkat, folder, path, flags));
}
ssize_t writev(int file, const iovec* parts, int count) {
    aboutToChange();
    return ::syscall(SYS_writev, file, parts, count);
}
ssize_t write(int file, const void* bytes, std::size_t size) {
    aboutToChange();
    return ::syscall(SYS_write, file, bytes, size);
}
}

using namespace Game;

// An update over a bad line: it is whole after the next start, fetches only what is missing, and leaves nothing behind.
TEST(KilledProcess, TheNextStartIsWhole) {
    ContentServer server;
    World storage;
    const Folder& disk = storage.part<DataFolder>();
    const std::string bundles = "DownloadedAssets/DownloadedBundles/android";
    auto lake = [&](int width) {
        return ContentServer::Files{{"pictures/Images/lake.png", encodePng(Image(width, 4))},
                                    {"meshes/lake.glb", std::string(600'000, 'a')}};
    };
    LogCapture log;
    server.put("courses/lake_01_a", lake(10), {"common_a"});
    server.put("common_a", {{"pictures/Images/flag.png", encodePng(Image(20, 4))}});
    server.release(7);
    {
        ContentPlayer player(server, disk.at("before"));
        player.start();
        ASSERT_EQ(player.loadLater("lake"), 10);
    }
    server.put("courses/lake_01_b", lake(11), {"common_a"});
    server.put("common_a", {{"pictures/Images/flag.png", encodePng(Image(20, 4))}});
    server.release(8);

    int change = 0, status = killed;
    while (status == killed) {
        disk.remove("now");
        std::filesystem::copy(disk.at("before"), disk.at("now"), std::filesystem::copy_options::recursive);
        const pid_t process = ::fork();
        if (process == 0) {
            changesUntilDeath = change + 1;
            server.faults["lake_01_b"] = {[](auto&, auto& reply) { reply.breaksAfter = 300; },
                                          [](auto&, auto& reply) { reply.response.body.pop_back(); }};
            ContentPlayer player(server, disk.at("now"));
            player.start();
            ::_exit(player.loadLater("lake") == 11 ? 0 : 1);
        }
        ASSERT_EQ(::waitpid(process, &status, 0), process);
        status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
        ASSERT_TRUE(status == 0 || status == killed) << "after change " << change;

        const bool wasThere = disk.exists("now/" + bundles + "/courses/lake_01_b");
        server.forgetAnswers();
        ContentPlayer player(server, disk.at("now"));
        player.start();
        EXPECT_EQ(player.assets->getManifestId(), 8) << change;
        EXPECT_EQ(player.loadLater("lake"), 11) << change;
        EXPECT_EQ(server.timesAsked("lake_01_b"), wasThere ? 0 : 1) << change;
        EXPECT_EQ(server.timesAsked("common_a"), 0) << change;
        EXPECT_EQ(disk.inside("now/" + bundles).files(), (std::vector<std::string>{"common_a", "manifest.json"}));
        EXPECT_EQ(disk.inside("now/" + bundles + "/courses").files(), std::vector<std::string>{"lake_01_b"}) << change;
        ++change;
    }
    EXPECT_GT(change, 7);  // the old bundle, the manifest, three transfers, a bad file, the new bundle
}
