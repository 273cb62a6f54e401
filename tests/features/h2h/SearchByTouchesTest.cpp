#include "../../Phone.h"
#include "../../server/OddQuestions.h"
#include "EndedHole.h"
#include "models/User.h"
#include "server/CommandAsked.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

struct Search : testing::Test {
    Phone ada;
    std::int64_t coins() { return ada.onServer().get<User>().globalProgress->virtualCoins; }
    bool isInAMatch() { return matchPlayedBy(ada.server, ada.user()->id) != nullptr; }
    void begin(double thenRest) {
        if (!ada.canTap("playFlag")) ada.play("headToHeadButton");
        ada.tap("playFlag", thenRest);
    }
    void expectToBeBackAtTheTours() {
        ada.tap("backButton", 1);
        EXPECT_TRUE(ada.canTap("playFlag")) << ada.whatIsThere();
    }
};

}

// Nobody waits for a server that does not answer. Once it does, the search is over, and has cost nothing.
TEST_F(Search, IsLeftAtOnceAlsoWithoutALink) {
    const std::int64_t before = coins();
    for (auto fails : {&LocalLink::Weather::isHanging, &LocalLink::Weather::isDown}) {
        begin(0.5);
        ada.link->weather().*fails = true;
        if (ada.link->weather().isDown) ada.link->cutSockets();
        expectToBeBackAtTheTours();
        ada.link->weather() = {};
        ada.rest(12);
        EXPECT_FALSE(isInAMatch());
        EXPECT_EQ(coins(), before);
    }
    begin(8);
    EXPECT_TRUE(isInAMatch()) << "the next one finds somebody";
}

// An opponent is found while the tap is on its way: nobody pays for a match that they never saw.
TEST_F(Search, CostsNothingWhenItWasLeftInTheLastMoment) {
    const std::int64_t before = coins();
    begin(0);
    ada.link->weather().delay = 1s;
    ASSERT_TRUE(ada.runUntil([&] { return isInAMatch(); }, 10));
    expectToBeBackAtTheTours();
    ada.link->weather() = {};
    ada.rest(3);
    EXPECT_FALSE(isInAMatch());
    EXPECT_EQ(coins(), before);
    EXPECT_EQ(ada.user()->globalProgress->virtualCoins, before);
    EXPECT_TRUE(ada.onServer().get<User>().rewards->rewardsToClaim.empty());
    ada.killAndStart();
    EXPECT_TRUE(ada.canTap("playButton")) << "the start leads into no match: " << ada.whatIsThere();
}

// For another player who is free one waits longer. Whoever has never played a hole is none.
TEST_F(Search, DoesNotWaitForStrangers) {
    HostileClient stranger(ada.server, "somebody");
    begin(4.5);
    EXPECT_TRUE(isInAMatch());
}

// Whatever the reason: here a page of the server keeps the player out.
TEST_F(Search, EndsWhenItIsRefused) {
    ada.server.hear<CommandAsked>([](ServerCall&, const CommandAsked& asked) {
        if (asked.name == "JoinH2HMatchRequest") throw KeptOut("CLOSED");
    });
    begin(3);
    EXPECT_TRUE(ada.shows("game", "alert.unable-create")) << ada.whatIsThere();
    ada.tapText("common", "ok");
    EXPECT_TRUE(ada.canTap("playFlag")) << ada.whatIsThere();
}

// A start for which the server is too slow leads home instead of into the match. That match must not keep the player from
// the next one.
TEST_F(Search, GoesOnAfterAStartThatGaveUpTheMatch) {
    begin(8);
    ASSERT_TRUE(isInAMatch());
    ada.server.faults.heldCommands.insert("GetMatchInfoCommand");
    ada.killAndStart();
    ASSERT_TRUE(ada.runUntil([&] { return ada.canTap("playButton"); })) << ada.whatIsThere();
    ada.server.faults.heldCommands.clear();
    ada.server.releaseCommands();
    ada.rest(2);
    EXPECT_FALSE(isInAMatch()) << "nobody plays it";
    begin(8);
    EXPECT_TRUE(isInAMatch()) << ada.whatIsThere();
}
