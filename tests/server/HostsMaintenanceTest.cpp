/*
 * Announces and ends maintenances through the host's files, and checks what becomes of a search, a
 * match, a battle entry and a tournament round; the last tests replace the server itself in the
 * middle of a match. Players who are shown out get back by tapping flagButton, once the
 * maintenance file has been emptied. Coins are read from the server before and after, because
 * stakes and fees have to come back whole.
 */
#include "../features/h2h/EndedHole.h"
#include "HostsFiles.h"
#include "features/battles/BattleByTouches.h"
#include "features/h2h/MatchScreens.h"
#include "features/store/server/Rewards.h"
#include "features/tournaments/round/RoundByTouches.h"
#include "models/User.h"

using namespace Game;

TEST_F(HostsFiles, AMaintenanceEndsASearch) {
    const auto coins = [&] { return server->player(ada->user()->id).get<User>().globalProgress->virtualCoins; };
    const auto before = coins();
    // Far enough ahead that she can still reach the button that starts a search.
    const Instant begins = server->now() + 90s;
    content.write(maintenance,
                  "{\"repair\": {\"first\": \"" + toText(begins) + "\", \"length\": \"PT1H\", \"entries\": [{}]}}");
    ada->play("headToHeadButton");
    // Rests until one second before the maintenance, whatever time the way to the button took:
    // after 20 of the 90 seconds it rests for 69. The 15 seconds of the next tap then carry the
    // search across the beginning.
    ada->rest(toSeconds(begins - server->now()) - 1);
    ada->tap("playFlag", 15);
    EXPECT_EQ(matchOf(*ada), "");
    EXPECT_EQ(coins(), before);
    EXPECT_TRUE(ada->shows("system", "maintenance-title")) << ada->whatIsThere();
    write(maintenance, "{}");
    ada->tap("flagButton", 0);
    ada->reachMenu();
    // Leaves a forgotten search enough time to find an opponent before the last check.
    ada->rest(15);
    EXPECT_EQ(matchOf(*ada), "") << "the search doesn't go on by itself";
}

// The opponent waits, and plays by the same rules.
TEST_F(HostsFiles, AMatchIsFoundAgainWithAnOlderGame) {
    meetInAMatch();
    const std::string match = matchOf(*ada);
    content.write(maintenance, fromNowOn("repair", "{}"));
    // Asks for a version above the game's own. With the maintenance, a new start now meets two
    // reasons to be kept out, and the running match has to outweigh both.
    write(remote, R"({"leastVersion": {"stringVal": "99.0"}})");
    ada->killAndStart();
    EXPECT_TRUE(ada->runUntil([&] { return matchOf(*ada) == match; }, 30)) << ada->whatIsThere();
}

TEST_F(HostsFiles, AMaintenanceWaitsForTheEndOfAMatch) {
    meetInAMatch();
    write(maintenance, fromNowOn("repair", "{}"));
    ada->rest(10);
    EXPECT_FALSE(matchOf(*ada).empty() || matchOf(*bob).empty()) << "they may go on";
    // Ends the hole on the server instead of playing it out, so both phones get their results
    // without further touches.
    endHole(*server, ada->user()->id, 1);
    for (Phone* phone : both()) {
        ASSERT_TRUE(phone->shows(matchResultsScreen)) << phone->whatIsThere();
        // The button can't be tapped as soon as the results appear, so it is waited for.
        ASSERT_TRUE(phone->runUntil([&] { return phone->canTap("quietButton"); }));
        phone->tap("quietButton", 0);
    }
    EXPECT_TRUE(bothSee("system", "maintenance-title", 20)) << ada->whatIsThere() << bob->whatIsThere();
    // The maintenance still lasts, so this tap must lead back to the same screen and not into the
    // menu.
    ada->tap("flagButton", 5);
    EXPECT_TRUE(bothSee("system", "maintenance-title", 20)) << "nobody comes in: " << ada->whatIsThere();
    write(maintenance, "{}");
    for (Phone* phone : both()) phone->tap("flagButton", 0);
    for (Phone* phone : both()) phone->reachMenu();
}

// Ada waits for a battle, Bob has put a round of a tournament aside, and Eve looks after the server.
TEST_F(HostsFiles, AMaintenanceTakesNobodysFeeAndKeepsOnlyTheWantedIn) {
    Phone eve{{.with = &*ada}};
    const std::string adas = ada->user()->id, eves = eve.user()->id;
    const auto coins = [&] { return server->player(adas).get<User>().globalProgress->virtualCoins; };
    const auto before = coins();
    {
        // The round is entered in Bob's world. The braces end this scope and the round's helper
        // before his phone is killed and before Ada's world is taken in hand.
        World::Scope inHand(bob->world);
        RoundByTouches round(*bob);
        ASSERT_TRUE(round.enter() && round.waitForTurn()) << bob->whatIsThere();
    }
    // Killing the game before the round is finished is what puts it aside; the end of the test
    // enters it again.
    bob->killAndStart();
    {
        World::Scope inHand(ada->world);
        const auto joined = getService<BattleServiceApi>().joinEvent(
            BattleByTouches(*ada).open()->id, DivisionType::Rookie, CurrencyType::Virtual, false);
        joined.ifPossible();
        ASSERT_TRUE(ada->runUntil([&] { return joined.isResolved(); }));
    }
    // The fee must really have been taken, or finding the old balance later would say nothing
    // about paying it back.
    EXPECT_LT(coins(), before);
    // Only Eve's id is on the list, so Ada and Bob are shown out while she keeps her menu.
    write(maintenance, fromNowOn("repair", R"({"mayStay": [")" + eves + R"("]})"));
    EXPECT_TRUE(bothSee("system", "maintenance-title", 20)) << ada->whatIsThere() << bob->whatIsThere();
    EXPECT_EQ(coins(), before);
    // With the fee paid back, the entry must be gone as well, or she would take part for nothing.
    EXPECT_TRUE(server->player(adas).get<User>().battleUserData->activeEntries.empty());
    bob->tap("flagButton", 5);
    EXPECT_TRUE(bob->shows("system", "maintenance-title")) << "nobody waits for the end of his round";
    EXPECT_TRUE(eve.canTap("playButton")) << eve.whatIsThere();

    write(maintenance, "{}");
    // Eve was never shown out, so she has no flagButton to tap. After losing her connection she
    // must be able to play again without doing anything.
    eve.link->cutSockets();
    ada->rest(10);
    EXPECT_TRUE(eve.canTap("playButton")) << "she knows of it: " << eve.whatIsThere();
    for (Phone* phone : both()) phone->tap("flagButton", 0);
    for (Phone* phone : both()) phone->reachMenu();
    World::Scope inHand(bob->world);
    RoundByTouches round(*bob);
    EXPECT_TRUE(round.enter()) << "it waits for him: " << bob->whatIsThere();
}

// The server is ended for a repair, for longer than players may stay away from a match.
struct Repair : HostsFiles {
    const std::string adas = ada->user()->id, bobs = bob->user()->id;
    // Empty until repairServerDuringAMatch has run; state() can't be used before that.
    std::string match;

    // The match id is read first, while the phone still has its match. The sockets are cut before
    // the old server is destroyed, and only then does a new one start. The repair takes hardly any
    // time here: the ten minutes on both phones' clocks stand for its length.
    void repairServerDuringAMatch() {
        meetInAMatch();
        match = matchOf(*ada);
        server->cutSockets();
        server.reset();
        startServer();
        for (Phone* phone : both()) phone->link->weather().clockAhead = 10min;
    }
    // Taps flagButton until it stays away for three seconds, at most ten times, since one tap may
    // come before the server can be reached. It doesn't tell whether the player got in, so callers
    // check state() afterwards.
    void comeBack(Phone& phone) {
        for (int i = 0; i < 10 && phone.runUntil([&] { return phone.canTap("flagButton"); }, 3); ++i)
            phone.tap("flagButton", 5);
    }
    // Looked up in the present server on each call. The reference belongs to that server and must
    // not be kept across a restart.
    const H2HMatch& state() { return server->shared().get<H2HMatch>(match); }
    std::int64_t coinsOf(const std::string& id) {  // with those that wait to be claimed
        // Stays zero if the attempt below fails before its last line. Claiming really changes the
        // player, but a grant that has been claimed no longer waits, so calling this again doesn't
        // count it twice.
        std::int64_t coins = 0;
        (void)server->attempt("a test", [&] {
            ServerCall& call = server->callOf(server->player(id));
            // The ids are gathered first, so that the list isn't walked while claiming changes it.
            std::vector<std::int64_t> grants;
            for (auto& grant : call.player.get<User>().rewards->rewardsToClaim) grants.push_back(grant->grantId);
            claimGrants(call, grants);
            coins = call.player.get<User>().globalProgress->virtualCoins;
        });
        return coins;
    }
};

TEST_F(Repair, BothFindTheirMatchAgain) {
    repairServerDuringAMatch();
    for (Phone* phone : both()) comeBack(*phone);
    // The server notes since when a side is away; both notes must be gone before the match counts
    // as found again.
    EXPECT_TRUE(ada->runUntil([&] { return !state().sides[0].awaySince && !state().sides[1].awaySince; }, 30));
    EXPECT_FALSE(state().endedAt);
}

TEST_F(Repair, WithoutTheOtherOneNobodyLosesTheStake) {
    // Taken before the match, while the stakes are still with the players. Older grants are
    // claimed here too, so they can't pass for a returned stake later.
    const std::int64_t before[] = {coinsOf(adas), coinsOf(bobs)};
    repairServerDuringAMatch();
    // Bob stays away on purpose, and the server has to end the match without him within the 90
    // seconds below.
    comeBack(*ada);
    EXPECT_TRUE(ada->runUntil([&] { return state().endedAt.has_value(); }, 90));
    // Equal and not merely no less: she gets her stake back, but wins nothing from an opponent who
    // couldn't return.
    EXPECT_EQ(coinsOf(adas), before[0]);
    EXPECT_EQ(coinsOf(bobs), before[1]);
}
