/*
 * Lets the server throw whenever one chosen player's hole or event is counted, and plays a battle
 * with that player and another. The battle must still be completed, the log must name the one who
 * was left out, and both must be able to join again.
 */
#include "BattleClient.h"
#include "features/progression/Deeds.h"

// A fault that meets one player in a battle costs the others nothing.
using namespace Game;

namespace {

// A page that cannot count what this player does.
struct FaultyPage : ServerPage {
    explicit FaultyPage(GameServer& server) {
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed&) { fail(call); });
        server.hear<EventEnded>([](ServerCall& call, const EventEnded&) { fail(call); });
    }
    // Throws for the chosen player only, so the same events of others pass through the same page
    // unharmed.
    static void fail(const ServerCall& call) {
        if (call.player.id == playerId) throw std::runtime_error("this cannot be counted");
    }
    // Static, so that the test can choose the player without having the page in hand. While it is
    // empty, the page is meant to meet nobody.
    static inline std::string playerId;
};
const ServerPageClass<FaultyPage> faultyPage;

}

TEST(OneFaultyPlayer, HoldsNobodyUpInABattle) {
    LogCapture log;
    BattleClient ada("Ada", {.frameTime = 0.1f}), bob("Bob", {.frameTime = 0.1f, .with = &ada});
    const std::string id = ada.open()->id;
    for (auto* player : {&ada, &bob}) ASSERT_EQ(player->join(id), "");
    for (auto* player : {&ada, &bob}) ASSERT_EQ(player->enterMatch(id), "");
    // Set after the entry, so the faults begin with the play and not with the join.
    FaultyPage::playerId = bob.user().id;
    const auto isOver = [&] { return ada.battle()->getBattleMatchCompletedEvent() != nullptr; };
    EXPECT_TRUE(ada.runUntil([&] { return ada.playOnBattle(), bob.playOnBattle(), isOver(); }, 400));
    ada.run(2);
    // The value would outlive this test, and the joins below are to run without a fault.
    FaultyPage::playerId.clear();
    EXPECT_GT(bob.battleShots.shots, 0);
    EXPECT_TRUE(log.contains("leaves out " + bob.user().id));
    for (auto* player : {&ada, &bob}) EXPECT_EQ(player->join(player->open()->id), "");
}
