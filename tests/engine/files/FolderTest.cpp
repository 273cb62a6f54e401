#include "engine/files/Folder.h"

#include <gtest/gtest.h>

#include <mutex>
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

using namespace engine;

namespace {
std::mutex flushing;
std::vector<std::string> flushed;  // under the names that they had at that moment
}

// Stands before the system's own.
extern "C" int fsync(int file) {
    std::string name = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file)).filename();
    std::lock_guard lock(flushing);
    flushed.push_back(name.substr(0, name.find('.')) + name.substr(std::min(name.rfind('.'), name.size())));
    return int(::syscall(SYS_fsync, file));
}

TEST(Folder, IsNeverLeft) {
    World world;
    auto& folder = world.part<DataFolder>();
    using namespace std::string_view_literals;
    for (std::string_view name : {"/etc/passwd"sv, "../x"sv, "a/../../x"sv, "a\0b"sv, ".."sv})
        EXPECT_THROW(folder.at(name), std::invalid_argument) << name;
    folder.write("a/b.txt", "one");
    folder.write("a/b.txt", "two");
    EXPECT_EQ(folder.read("a/b.txt"), "two");
    EXPECT_EQ(folder.inside("a").files(), std::vector<std::string>{"b.txt"});  // no temporary file is left
    EXPECT_EQ(folder.read("missing"), std::nullopt);
    EXPECT_THROW(folder.write("a", "over a folder"), FileError);
}

TEST(Folder, WhatAKilledProcessLeftGoesWithTheNextStart) {
    World other;
    Folder device = other.part<DataFolder>().inside("player");
    for (std::string name : {"saved/a.json.77-3.part", "b.77-4.part", "part", "new.78-1.part"}) {
        device.write(name, "half");
        if (!name.starts_with("new"))
            last_write_time(device.at(name), std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    }
    World world({.dataFolder = device.at(""), .usesThreads = false});
    world.part<DataFolder>();
    world.frame();
    EXPECT_EQ(device.files(), (std::vector<std::string>{"new.78-1.part", "part"}));
    EXPECT_TRUE(device.inside("saved").files().empty());
}

// A new name may reach the disk long before what is written under it.
TEST(CredentialStore, IsOnTheDiskBeforeItTakesTheOldOnesPlace) {
    World world({.usesThreads = false});
    auto& store = world.part<CredentialStore>();
    flushed.clear();
    store.set("guest", "g1");
    EXPECT_EQ(flushed, (std::vector<std::string>{"store.part", "credentials"}));
    flushed.clear();
    world.part<Preferences>().save();
    EXPECT_TRUE(flushed.empty());  // not while somebody plays
    world.frame();
    EXPECT_EQ(flushed, std::vector<std::string>{"preferences.json"});
}

TEST(Preferences, LastOnceSavedAndSurviveADamagedFile) {
    World other;
    std::filesystem::path path = other.part<DataFolder>().at("player");
    {
        World world({.dataFolder = path});
        auto& preferences = world.part<Preferences>();
        preferences.set("volume", 0.25);
        preferences.set("name", "Robin");
        preferences.save();
        preferences.set("name", "never saved");
        world.part<CredentialStore>().set("token", "t0");
    }
    {
        World world({.dataFolder = path});
        EXPECT_EQ(world.part<Preferences>().fraction("volume"), 0.25f);
        EXPECT_EQ(world.part<Preferences>().text("name"), "Robin");
        EXPECT_EQ(world.part<CredentialStore>().get("token"), "t0");
        auto permissions = std::filesystem::status(path / "credentials").permissions();
        EXPECT_EQ(permissions, std::filesystem::perms::owner_all);
    }
    Folder(path).write("preferences.json", "{\"volume\":");
    LogCapture log;
    World world({.dataFolder = path});
    EXPECT_EQ(world.part<Preferences>().number("volume", 7), 7);
    EXPECT_TRUE(log.contains("unreadable"));
}

TEST(Device, OpensOnlyKnownLinks) {
    struct Opener : Device {
        void open(const std::string& link) override { opened.push_back(link); }
        std::vector<std::string> opened;
    } device;
    LogCapture log;
    for (std::string link : {"https://golf.example/help", "MAILTO:help@golf.example", "market://details?id=golf"})
        EXPECT_TRUE(device.openLink(link)) << link;
    for (std::string link : {"file:///etc/passwd", "javascript:alert(1)", "https", "http://a b", "-x", ""})
        EXPECT_FALSE(device.openLink(link)) << link;
    EXPECT_EQ(device.opened.size(), 3u);
}
