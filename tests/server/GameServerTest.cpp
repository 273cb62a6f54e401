#include "net/LocalGame.h"

using namespace Game;

namespace {

struct Purse {
    int coins = 0;
    static void describe(Fields<Purse>& f) { f("coins", &Purse::coins); }
};
struct EarnCommand : ClientCommand {
    using Result = Purse;
};
struct EarnPage : ServerPage {
    explicit EarnPage(GameServer& server) {
        server.on<EarnCommand>([](ServerCall& call, const Empty&) {
            auto& purse = call.player.change<Purse>();
            ++purse.coins;
            return purse;
        });
        server.serve("/files/", [](const HttpRequest&) { return HttpResponse{.status = 200, .body = "0123456789"}; });
    }
};
const ServerPageClass<EarnPage> earnPage;

struct GameServerTest : testing::Test {
    ~GameServerTest() override { std::filesystem::remove_all(path); }
    std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("gameserver-test-" + std::to_string(::getpid()));
};

TEST_F(GameServerTest, ItsStateSurvivesAKill) {
    for (int coins : {1, 2, 3}) {
        GameServer server({.folder = Folder(path)});
        LocalGame game({&server});
        game.signInAs("Ada");
        int seen = 0;
        game.connection->runCommand<EarnCommand>().done(&game.listener, [&](const Purse& purse) {
            seen = purse.coins;
            std::string onDisk = *Folder(path).read("state.json");  // before anybody hears of it
            EXPECT_NE(onDisk.find("\"coins\":" + std::to_string(coins)), std::string::npos) << onDisk;
        });
        EXPECT_TRUE(game.runUntil([&] { return seen == coins; }));
    }
    Folder(path).write("state.json", "{\"half a file");
    GameServer server({.folder = Folder(path)});
    EXPECT_EQ(server.player("ANONYMOUS_DEVICE:Ada").get<Purse>().coins, 0);
    EXPECT_TRUE(Folder(path).exists("state-damaged.json"));
}

TEST_F(GameServerTest, ASessionBelongsToItsPlayer) {
    GameServer server;
    LocalGame ada({&server});
    ada.signInAs("Ada");
    ada.runUntil([&] { return ada.connection->serverProxy()->connected(); });
    ada.signInAs("Eve");  // with Ada's session
    ada.link->cutSockets();
    ada.runUntil([&] { return !ada.failures.empty(); });
    EXPECT_EQ(ada.failure(), "SESSION_NOT_FOUND");
}

TEST_F(GameServerTest, FilesComeInPartsAndInTheWaysATestWants) {
    GameServer server;
    auto ask = [&](const char* range) {
        std::string body;
        server.request({.url = "/files/a", .headers = {{"Range", range}}}, [&](Peer::Reply reply) {
            body = std::to_string(reply.response.status) + " " +
                   reply.response.body.substr(0, reply.breaksAfter.value_or(99));
        });
        return body;
    };
    EXPECT_EQ(ask("bytes=4-"), "206 456789");
    EXPECT_EQ(ask("bytes=10-"), "416 ");
    server.faults.ignoresRanges = true;
    EXPECT_EQ(ask("bytes=4-"), "200 0123456789");
    server.faults = {.httpErrors = {1, 503}, .cutBodyAt = 3, .wrongSize = -2};
    EXPECT_EQ(ask("bytes=0-"), "503 ");
    EXPECT_EQ(ask("bytes=0-"), "206 012");
    EXPECT_EQ(ask("bytes=0-"), "206 01234567");
}

}
