/*
 * Tests what is kept on disk: the data folder, which no name may lead out of, and the credentials
 * and preferences stored in it, along with the check on links that a Device opens. A World that
 * goes away and another on the same folder play the part of a restart. To see the order in which
 * files reach the disk, fsync is replaced for the whole test program by one that notes each name
 * and then does the real work. Credentials are written at once and twice, while preferences wait
 * for save.
 */
#include "engine/files/Folder.h"

#include <gtest/gtest.h>

#include <sys/syscall.h>
#include <unistd.h>
#include <mutex>

#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

using namespace engine;

namespace {
// Guards flushed, since a World that uses threads may flush from several at once.
std::mutex flushing;
std::vector<std::string> flushed;  // under the names that they had at that moment
}

// Stands before the system's own.
extern "C" int fsync(int file) {
    // The link under /proc leads to the path that the open file has now, which tells whether it
    // was flushed before or after its renaming.
    std::string name = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file)).filename();
    std::lock_guard lock(flushing);
    // Keeps what stands before the first dot and from the last one on, which drops the changing
    // numbers: "store.json.77-3.part" becomes "store.part". A name without dots, such as that of a
    // folder, stays whole, because min turns npos into the length and the second part is empty.
    flushed.push_back(name.substr(0, name.find('.')) + name.substr(std::min(name.rfind('.'), name.size())));
    // Goes to the kernel directly, as a call of fsync would end up here again.
    return int(::syscall(SYS_fsync, file));
}

TEST(Folder, IsNeverLeft) {
    World world;
    auto& folder = world.part<DataFolder>();
    using namespace std::string_view_literals;
    // The sv literals keep their length, so "a\0b" arrives with its zero byte. As a plain C string
    // it would end there and be the harmless name "a".
    for (std::string_view name : {"/etc/passwd"sv, "../x"sv, "a/../../x"sv, "a\0b"sv, ".."sv})
        EXPECT_THROW(folder.at(name), std::invalid_argument) << name;
    folder.write("a/b.txt", "one");
    folder.write("a/b.txt", "two");
    EXPECT_EQ(folder.read("a/b.txt"), "two");
    EXPECT_EQ(folder.inside("a").files(), std::vector<std::string>{"b.txt"});  // no temporary file is left
    EXPECT_EQ(folder.read("missing"), std::nullopt);
    EXPECT_THROW(folder.write("a", "over a folder"), FileError);
}

TEST(Folder, TextsBeginWithTheirFirstLetterWhateverTheEditorPutsBefore) {
    World world;
    auto& folder = world.part<DataFolder>();
    folder.write("hole.txt", "\xEF\xBB\xBFhole");
    EXPECT_EQ(folder.read("hole.txt"), "hole");
    // The limit counts bytes of the file: three for the mark and two for "ho".
    EXPECT_EQ(folder.read("hole.txt", 5), "ho");
}

TEST(Folder, WhatAKilledProcessLeftGoesWithTheNextStart) {
    World other;
    Folder device = other.part<DataFolder>().inside("player");
    for (std::string name : {"saved/a.json.77-3.part", "b.77-4.part", "part", "new.78-1.part"}) {
        device.write(name, "half");
        // Makes the leftovers an hour old. The one called new stays fresh, as a write still under
        // way would be, and must not be removed. The file "part" is old too but lacks the numbered
        // ending, so it also stays.
        if (!name.starts_with("new"))
            last_write_time(device.at(name), std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    }
    // Without threads the clearing is done by the end of frame(), and the files can be checked
    // without waiting.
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
    // Each copy is flushed under its temporary name, then renamed, and then its folder is flushed
    // so that the new name lasts too. The second copy begins only when the first is finished, so
    // one of them is whole at any moment.
    EXPECT_EQ(flushed, (std::vector<std::string>{"store.part", "credentials", "store.part", "credentials-copy"}));
    world.frame();
    flushed.clear();
    world.part<Preferences>().save();
    EXPECT_TRUE(flushed.empty());  // not while somebody plays
    world.frame();
    // The file already has its final name when it is flushed, unlike the credentials, which are
    // flushed before the renaming.
    EXPECT_EQ(flushed, std::vector<std::string>{"preferences.json"});
}

// A guest has nothing else to come back with.
TEST(CredentialStore, SurvivesTheLossOfEitherCopyAndTellsOfTheLossOfBoth) {
    constexpr std::string_view copies[] = {"credentials/store.json", "credentials-copy/store.json"};
    // Spoils one copy in the given way. It reads the file first, and value() throws if there is
    // none, so it also proves that the copy had been written. The noise needs its length of 5
    // because it begins with a zero byte; "other" is valid JSON of the wrong shape.
    auto damage = [](const Folder& device, std::string_view file, const std::string& way) {
        const std::string whole = device.read(file).value();
        if (way == "missing") device.remove(file);
        if (way == "half") device.write(file, whole.substr(0, whole.size() / 2));
        if (way == "empty") device.write(file, "");
        if (way == "noise") device.write(file, std::string("\0\xff{]\x01", 5));
        if (way == "other") device.write(file, "[1, 2]");
    };
    LogCapture log;
    for (const std::string way : {"missing", "half", "empty", "noise", "other"})
        for (const int lost : {0, 1, 2}) {
            SCOPED_TRACE(way + " " + std::to_string(lost));
            World shelf;
            const auto folder = shelf.part<DataFolder>().at("player");
            const Folder device(folder);
            // Each call is one run of the program: the World ends with it, so the next call knows
            // only what is on disk.
            auto start = [&](auto use) {
                World world({.dataFolder = folder, .usesThreads = false});
                use(world.part<CredentialStore>());
                world.frame();
            };
            start([](CredentialStore& store) {
                EXPECT_FALSE(store.hasLostAll());
                store.set("guest", "g0"), store.set("guest", "g1");
            });
            // 0 and 1 stand for the copy that is spoiled, 2 for both.
            for (int i = 0; i < 2; ++i)
                if (lost == i || lost == 2) damage(device, copies[i], way);
            start([&](CredentialStore& store) {
                EXPECT_EQ(store.hasLostAll(), lost == 2);
                EXPECT_EQ(store.get("guest"), lost == 2 ? "" : "g1");
            });
            // With one copy spoiled, both are there again and the unreadable one is kept beside
            // them, which makes 3 files. With both spoiled only those two remain. A missing file
            // leaves nothing to set aside, so the counts are then 2 and 0.
            EXPECT_EQ(device.inside("credentials").files().size() + device.inside("credentials-copy").files().size(),
                      (lost == 2 ? 0u : 2u) + (way == "missing" ? 0u
                                               : lost == 2      ? 2u
                                                                : 1u))
                << "what cannot be read lies aside";
            if (lost == 2)
                start([](CredentialStore& store) { EXPECT_TRUE(store.hasLostAll()) << "until they have another"; });
            // Setting a credential ends the state of loss and writes both copies anew, so spoiling
            // the first must again be survived.
            start([](CredentialStore& store) { store.set("guest", "g2"); });
            damage(device, copies[0], way);
            start([](CredentialStore& store) {
                EXPECT_FALSE(store.hasLostAll());
                EXPECT_EQ(store.get("guest"), "g2");
            });
        }
}

// The power fails between the two.
TEST(CredentialStore, TheNewerCopyCounts) {
    World shelf;
    const auto folder = shelf.part<DataFolder>().at("player");
    const Folder device(folder);
    for (const std::string_view older : {"credentials/store.json", "credentials-copy/store.json"}) {
        World first({.dataFolder = folder, .usesThreads = false});
        first.part<CredentialStore>().set("guest", "old");
        const std::string before = device.read(older).value();
        first.part<CredentialStore>().set("guest", "new");
        // Puts one copy back to its earlier content, as if it had never received the second write.
        // Both copies are readable now, so only their age can decide.
        device.write(older, before);
        World later({.dataFolder = folder, .usesThreads = false});
        EXPECT_EQ(later.part<CredentialStore>().get("guest"), "new");
    }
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
        // Set after save, so it must be gone in the next World. The token below needs no save,
        // because the store writes it at once.
        preferences.set("name", "never saved");
        world.part<CredentialStore>().set("token", "t0");
    }
    {
        World world({.dataFolder = path});
        EXPECT_EQ(world.part<Preferences>().fraction("volume"), 0.25f);
        EXPECT_EQ(world.part<Preferences>().text("name"), "Robin");
        EXPECT_EQ(world.part<CredentialStore>().get("token"), "t0");
        auto permissions = std::filesystem::status(path / "credentials").permissions();
        // Compared exactly: the owner has all rights, and the group and others have none.
        EXPECT_EQ(permissions, std::filesystem::perms::owner_all);
    }
    // Cut off in the middle, so the file cannot be parsed. Each preference then falls back to the
    // default given by the caller, here 7.
    Folder(path).write("preferences.json", "{\"volume\":");
    LogCapture log;
    World world({.dataFolder = path});
    EXPECT_EQ(world.part<Preferences>().number("volume", 7), 7);
    EXPECT_TRUE(log.contains("unreadable"));
}

TEST(Device, OpensOnlyKnownLinks) {
    // Notes the links that get through openLink instead of opening them. The count at the end
    // proves that none of the refused ones reached open.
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
