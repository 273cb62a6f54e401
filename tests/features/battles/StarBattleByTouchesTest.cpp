#include "BattleByTouches.h"
#include "core/text/Translation.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/store/server/Rewards.h"

using namespace Game;

namespace {

// The star battle at half past, from the battles' home on.
struct StarBattleByTouches : testing::Test {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone{server};
    BattleByTouches battle{phone};

    void openEntry() {
        phone.reachMenu();
        phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 1;  // in which he gets to the last stage
        phone.killAndStart(29min);
        battle.listen();
        phone.reachMenu();
        phone.asServer([](ServerCall& call) {
            RewardedItem ticket;
            ticket.sponsorshipTicketsBattle = 1;
            giveReward(call, ticket);
        });
        phone.play("BattleWidget");
        ASSERT_TRUE(phone.shows(BlueprintPaths::BattleHomeScreen)) << phone.whatIsThere();
        phone.tap("Star Battle", 3);
        ASSERT_TRUE(phone.shows(BlueprintPaths::BattleEnterModal)) << phone.whatIsThere();
    }
    int tickets() { return phone.onServer().get<User>().globalProgress->sponsorshipTicketsBattle; }
};

}

TEST_F(StarBattleByTouches, IsComparedWithTheStarAtTheEnd) {
    openEntry();
    if (HasFatalFailure()) return;
    EXPECT_EQ(tickets(), 1);  // who may watch as well is asked first
    phone.tap("fee", 3);
    EXPECT_EQ(tickets(), 0);
    ASSERT_TRUE(phone.shows(BlueprintPaths::BattleStagingScreen)) << phone.whatIsThere();
    ASSERT_TRUE(phone.runUntil([&] { return battle.mode(); }, 60)) << phone.whatIsThere();
    const auto session = battle.session();
    while (battle.waitForTurn(90)) battle.playStage();
    ASSERT_TRUE(phone.shows(BlueprintPaths::BattleEventEndFlow)) << phone.whatIsThere();
    const auto own = session->getCurrentStageLBEntry(),
               star = session->getAnyCurrentStageLBEntry(session->division.config->featuredUserIds.front());
    ASSERT_TRUE(own && star);
    EXPECT_TRUE(phone.shows("battle", own->rank < star->rank ? "vip.won" : "vip.lost")) << phone.whatIsThere();
    const auto goOn = [&] { phone.tapText("common", "button-continue"); };
    goOn();
    EXPECT_TRUE(phone.shows("battle", "vip.stat-score")) << phone.whatIsThere();
    goOn(), goOn();
    EXPECT_TRUE(phone.shows("battle", "event-results-without-announcer")) << phone.whatIsThere();
    goOn();
    phone.tapText("battle", "alert-quit-vip-lobby-button");
    EXPECT_TRUE(phone.runUntil([&] { return phone.canTap("continueButton"); }, 10)) << phone.whatIsThere();
}
