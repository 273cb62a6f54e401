#include "server/ServerState.h"

#include <gtest/gtest.h>

#include "engine/log/Log.h"

using namespace Game;

namespace {

struct Pocket {
    std::string content;
    static void describe(Fields<Pocket>& f) { f("content", &Pocket::content); }
};

struct ServerStateTest : testing::Test {
    ServerStateTest() { std::filesystem::remove_all(path); }
    ~ServerStateTest() override { std::filesystem::remove_all(path); }
    std::set<std::string> files() const {
        std::set<std::string> names;
        for (auto& file : std::filesystem::recursive_directory_iterator(path))
            if (file.is_regular_file()) names.insert(file.path().lexically_relative(path).string());
        return names;
    }
    std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("serverstate-test-" + std::to_string(::getpid()));
    Folder folder{path};
};

TEST_F(ServerStateTest, OneFileForEachOwnerAndOneForEachLargeOrNamedRecord) {
    {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada"), all(store, "shared");
        ada.change<Pocket>().content = "a ball";
        ada.change<Pocket>("left/../..").content = "a glove";
        ada.change<Pocket>("right").content = "a tee";
        all.change<Pocket>().content = std::string(100'000, 'x');
        store.save();
    }
    EXPECT_EQ(files(), (std::set<std::string>{"players/Ada.json", "players/Ada/Pocket/left%2f%2e%2e%2f%2e%2e.json",
                                              "players/Ada/Pocket/right.json", "shared.json", "shared/Pocket.json"}));
    {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada"), all(store, "shared");
        EXPECT_EQ(ada.get<Pocket>().content, "a ball");
        EXPECT_EQ(ada.get<Pocket>("left/../..").content, "a glove");
        EXPECT_EQ(ada.names<Pocket>(), (std::vector<std::string>{"left/../..", "right"}));
        EXPECT_EQ(all.get<Pocket>().content.size(), 100'000u);
        EXPECT_FALSE(ada.has<Pocket>("middle"));
        ada.remove<Pocket>("right");
        all.change<Pocket>().content = "small again";
        store.save();
        EXPECT_EQ(ada.names<Pocket>(), std::vector<std::string>{"left/../.."});
    }
    EXPECT_FALSE(folder.exists("players/Ada/Pocket/right.json"));
    EXPECT_FALSE(folder.exists("shared/Pocket.json"));
    ServerStore store(folder);
    EXPECT_EQ(ServerState(store, "shared").get<Pocket>().content, "small again");
    EXPECT_EQ(store.names("players"), std::vector<std::string>{"Ada"});
}

TEST_F(ServerStateTest, WhatWasNotSavedGoesBack) {
    for (bool isOnDisk : {false, true}) {
        ServerStore store(isOnDisk ? std::optional(folder) : std::nullopt);
        ServerState ada(store, "players/Ada");
        ada.change<Pocket>().content = "a ball";
        ada.change<Pocket>("left").content = "a glove";
        store.save();
        ada.change<Pocket>().content = "a coin";
        ada.remove<Pocket>("left");
        EXPECT_FALSE(ada.has<Pocket>("left"));
        EXPECT_EQ(ada.get<Pocket>("left").content, "");
        ada.change<Pocket>("right").content = "a coin";
        store.restore();
        EXPECT_EQ(ada.get<Pocket>().content, "a ball");
        EXPECT_EQ(ada.get<Pocket>("left").content, "a glove");
        EXPECT_EQ(ada.names<Pocket>(), std::vector<std::string>{"left"});
    }
    // A full disk, for one: a folder stands where the file should be.
    std::filesystem::create_directories(folder.at("shared.json/x"));
    ServerStore store(folder);
    ServerState all(store, "shared");
    all.change<Pocket>().content = "a coin";
    EXPECT_THROW(store.save(), FileError);
    store.restore();
    EXPECT_EQ(all.get<Pocket>().content, "");
}

TEST_F(ServerStateTest, AChangeOfSeveralFilesSurvivesAKillWholeOrNotAtAll) {
    auto contents = [this] {
        ServerStore store(folder);
        return ServerState(store, "players/Ada").get<Pocket>().content + " " +
               ServerState(store, "players/Bob").get<Pocket>().content;
    };
    auto give = [this](const std::string& toAda, const std::string& toBob) {
        ServerStore store(folder);
        ServerState ada(store, "players/Ada"), bob(store, "players/Bob");
        ada.change<Pocket>().content = toAda;
        bob.change<Pocket>().content = toBob;
        store.save();
    };
    give("coin", "nothing");
    std::string before = *folder.read("players/Bob.json");
    give("nothing", "coin");
    // Killed after Ada's file had its place.
    folder.write("players/Bob.json.new", *folder.read("players/Bob.json"));
    folder.write("players/Bob.json", before);
    EXPECT_EQ(contents(), "nothing nothing");
    folder.write("changes", R"({"written": ["players/Ada.json", "players/Bob.json"]})");
    EXPECT_EQ(contents(), "nothing coin");
    EXPECT_EQ(files(), (std::set<std::string>{"players/Ada.json", "players/Bob.json"}));
}

TEST_F(ServerStateTest, AnUnreadableFileIsPutAside) {
    folder.write("players/Ada.json", "{\"half a file");
    LogCapture log;
    ServerStore store(folder);
    EXPECT_EQ(ServerState(store, "players/Ada").get<Pocket>().content, "");
    EXPECT_TRUE(log.contains("players/Ada"));
    EXPECT_EQ(files(), std::set<std::string>{"players/Ada.damaged"});
}

}
