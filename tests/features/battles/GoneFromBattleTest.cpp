/*
 * Ends an account in the middle of a battle and checks that the remaining player gets on. The
 * first test goes the whole way with two phones, from the request for deletion to the next battle
 * of the new account. The second puts a player without an account into a stored battle and lets a
 * new server find it.
 */
#include "BattleByTouches.h"
#include "BattleClient.h"
#include "account/server/AccountPage.h"
#include "account/service/DeletionService.h"

// Somebody's account ends while they are in a battle: nobody else loses anything by it.
using namespace Game;

TEST(GoneFromBattle, TheOthersPlayOnAndTheNextBattleBegins) {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone ada{server};
    {
        // The services are looked up in the world that is in scope, so the request has to be made
        // inside Ada's.
        World::Scope inHand(ada.world);
        getService<DeletionServiceApi>().requestUserDeletion().ifPossible();
        ada.rest();
    }
    const Instant ends = ada.onServer().get<Account>().deletionTime.value();
    // The phone comes back two minutes before the account ends, for example after 58 minutes if an
    // hour were left. That is enough to join and begin, and too little to finish.
    ada.killAndStart(ends - server.now() - 2min);

    Phone bob{{.with = &ada}};
    BattleByTouches adas{ada}, bobs{bob};
    ASSERT_TRUE(adas.join() && bobs.join());
    ASSERT_TRUE(adas.play()) << ada.whatIsThere();
    ASSERT_TRUE(bobs.play()) << bob.whatIsThere();
    const std::string adasId = ada.user()->id, first = bobs.id;
    // Both must be in the same battle, or the count of 1 further down would say nothing about
    // Ada's leaving.
    ASSERT_EQ(bobs.atServer().players.size(), 2u);
    ASSERT_TRUE(bobs.waitForTurn()) << bob.whatIsThere();
    bobs.hit(), bobs.score(1500);
    ASSERT_TRUE(ada.runUntil([&] { return server.now() > ends; }, 120));
    // The account has to end while the battle still runs; otherwise the test would not meet its
    // case.
    ASSERT_FALSE(bobs.atServer().isOver);
    ada.killAndStart();
    ASSERT_NE(ada.user()->id, adasId);
    EXPECT_EQ(bobs.atServer().players.size(), 1u);
    const int stage = bobs.atServer().stage;
    // Either a later stage or the end will do, as both show that the battle no longer waits for
    // the one who is gone.
    const auto goesOn = [&] { return bobs.atServer().stage > stage || bobs.atServer().isOver; };
    EXPECT_TRUE(bob.runUntil(goesOn, 120)) << writeJson(bobs.atServer());

    adas.listen();
    EXPECT_TRUE(adas.join());
    EXPECT_NE(adas.id, first);
    EXPECT_TRUE(adas.play()) << ada.whatIsThere();
}

// Older servers kept a player whose account had ended, and the battle never went on.
TEST(GoneFromBattle, ABattleThatHangsGoesOnWithTheNextStartOfTheServer) {
    World disk;
    const Folder folder = disk.part<DataFolder>().inside("server");
    std::string id;
    Instant now;
    {
        GameServer server({.folder = folder});
        BattleClient bob("Bob", {.server = &server});
        ASSERT_EQ(bob.join(bob.open()->id), "");
        // The match has to exist in the shared data before a player can be put into it, which
        // takes up to 70 seconds in the lobby.
        ASSERT_TRUE(bob.runUntil([&] { return !server.shared().names<BattleMatch>().empty(); }, 70));
        id = server.shared().names<BattleMatch>().front();
        bob.asServer([&](ServerCall&) {
            BattlePlayer gone;
            gone.userId = "player-99";
            server.shared().change<BattleMatch>(id).players.push_back(gone);
        });
        now = server.now();
    }
    GameServer server({.folder = folder});
    // The server is stepped alone for 600 steps of one second; no client is connected that could
    // move the battle on.
    for (const Instant end = now + 10min; now < end; now += 1s) server.step(now);
    EXPECT_TRUE(server.shared().get<BattleMatch>(id).isOver) << writeJson(server.shared().get<BattleMatch>(id));
}
