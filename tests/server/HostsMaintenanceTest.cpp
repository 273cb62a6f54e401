#include "HostsFiles.h"
#include "models/User.h"

using namespace Game;

TEST_F(HostsFiles, AMaintenanceEndsASearch) {
    const auto coins = [&] { return server->player(ada->user()->id).get<User>().globalProgress->virtualCoins; };
    const auto before = coins();
    const Instant begins = server->now() + 90s;
    content.write(maintenance,
                  "{\"repair\": {\"first\": \"" + toText(begins) + "\", \"length\": \"PT1H\", \"entries\": [{}]}}");
    ada->play("headToHeadButton");
    ada->rest(toSeconds(begins - server->now()) - 1);
    ada->tap("playFlag", 15);
    EXPECT_EQ(matchOf(*ada), "");
    EXPECT_EQ(coins(), before);
    EXPECT_TRUE(ada->shows("system", "maintenance-title")) << ada->whatIsThere();
    write(maintenance, "{}");
    ada->tap("flagButton", 0);
    ada->reachMenu();
    ada->rest(15);
    EXPECT_EQ(matchOf(*ada), "") << "the search doesn't go on by itself";
}

// The opponent waits, and plays by the same rules.
TEST_F(HostsFiles, AMatchIsFoundAgainWithAnOlderGame) {
    meetInAMatch();
    const std::string match = matchOf(*ada);
    content.write(maintenance, fromNowOn("repair", "{}"));
    write(remote, R"({"leastVersion": {"stringVal": "99.0"}})");
    ada->killAndStart();
    EXPECT_TRUE(ada->runUntil([&] { return matchOf(*ada) == match; }, 30)) << ada->whatIsThere();
}
