#include <unistd.h>

#include "MatchClient.h"
#include "net/services/DivoServiceApi.h"

using namespace Game;

namespace {

// The game's own content, but with another configuration.
struct OwnContent {
    explicit OwnContent(const DivoConfigs& remote) {
        const Folder content(path);
        auto take = [&](const std::filesystem::path& from, const std::filesystem::path& to) {
            std::filesystem::create_directories(to);
            for (auto& each : std::filesystem::directory_iterator(from))
                if (each.path().filename() != "events" && each.path().filename() != "remote.json")
                    std::filesystem::create_symlink(absolute(each.path()), to / each.path().filename());
        };
        take("content", path), take("content/events", path / "events");
        content.write("events/remote.json", writeJson(remote));
    }
    ~OwnContent() { std::filesystem::remove_all(path); }
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("own-content-" + std::to_string(::getpid()));
};

}

TEST(TrophiesKept, WhileNobodyLosesAny) {
    for (const char* end : {"2020-01-02T00:00:00Z", "2090-01-01T00:00:00Z"}) {
        DivoConfig schedule;
        schedule.stringVal = std::string(R"({"start": "2020-01-01T00:00:00Z", "end": ")") + end + "\"}";
        DivoConfigs remote;
        remote["zeroTrophiesLostSchedule"] = schedule;
        const OwnContent content(remote);
        GameServer server({.content = content.path.string()});
        MatchClient ada("Ada", {.server = &server});
        ada.asServer([](ServerCall& call) {
            auto& standing = call.player.change<User>().h2hUserData;
            if (!standing) standing = std::make_shared<H2HUserData>();
            TourEntry& entry = standing->getTourEntry(2);
            entry.trophies = entry.maxTrophies = 50;
            call.player.change<User>().globalProgress->virtualCoins = 10'000;
        });
        const auto joined = ada.join(2);
        ASSERT_TRUE(ada.runUntil([&] { return joined.isResolved(); }, 20)) << ada.report();
        ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });
        ASSERT_TRUE(ada.runUntil([&] { return ada.end().has_value(); }, 20)) << ada.report();
        const bool losesNone = ada.speaks([] { return H2HServiceApi::isZeroTrophiesLostInEffect(); });
        EXPECT_EQ(losesNone, std::string_view(end).starts_with("2090")) << "the client knows, too";
        EXPECT_EQ(ada.player().get<User>().h2hUserData->getTourEntry(2).trophies,
                  losesNone ? 50 : 50 - ada.tour(2)->trophiesLost);
    }
}
