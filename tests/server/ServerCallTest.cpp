/*
 * Checks that a server call which touches several players takes effect for all of them, or for
 * none when something in it throws. Both tests give coins through giveReward, inside a player's
 * command and from the server itself, and compare the players' totals afterwards.
 */
#include "InCall.h"
#include "account/UserServiceApi.h"
#include "engine/log/Log.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"

using namespace Game;

namespace {

// A signed-in player with a game of their own. Passing another one as with puts both on the same
// server, so that one must outlive this.
struct OnePlayer : LocalGame {
    explicit OnePlayer(const std::string& name, Options options = {}) : LocalGame(std::move(options)) {
        signInAs(name);
        speaks([] { getService<UserServiceApi>().loginUser({}); });
        run(1);
    }
    User& user() {
        return *speaks([] { return getService<UserServiceApi>().getUser(); });
    }
    std::int64_t coins() { return user().globalProgress->virtualCoins; }
};

Reward coins(int amount) {
    Reward reward;
    reward.things.virtualCoins = amount;
    return reward;
}

}

TEST(ServerCall, ChangesAnyPlayerWhoHearsOfIt) {
    OnePlayer ada("Ada"), bob("Bob", {.with = &ada});
    const auto first = ada.coins();
    auto both = [&](ServerCall& call) {
        giveReward(call, coins(10));
        giveReward(ada.server.callOf(bob.player()), coins(200));
        // Ada's 10 and this 1 must add up to 11, so neither change may overwrite the other.
        giveReward(ada.server.callOf(ada.player()), coins(1));  // the same call again
    };
    EXPECT_TRUE(inCommand(ada, both)) << ada.report();
    EXPECT_EQ(ada.coins(), first + 11);
    EXPECT_EQ(bob.coins(), first + 200);
    ada.asServer(both);
    EXPECT_EQ(ada.coins(), first + 22);
    EXPECT_EQ(bob.coins(), first + 400);

    bob.link->cutSockets();  // what Bob misses is in the session's next messages
    ada.asServer(both);
    bob.run(5);
    EXPECT_EQ(bob.coins(), first + 600);
}

// All who hear a deed are a part of the call that tells it.
TEST(ServerCall, WhenAHearerThrowsNothingHasHappened) {
    LogCapture log;
    OnePlayer ada("Ada");
    int heard = 0;
    bool throws = true;
    // This hearer changes a shared record before the next one throws, so there is something to
    // take back.
    ada.server.hear<ThingsWon>([&](ServerCall& call, const ThingsWon&) {
        ++heard;
        call.server.shared().change<H2HUserData>("count").getTourEntry(1).wins++;
    });
    ada.server.hear<ThingsWon>([&](ServerCall&, const ThingsWon&) {
        if (throws) throw std::runtime_error("a fault of one who counts");
    });
    const auto first = ada.coins();
    const std::string document = writeJson(ada.player().get<User>());
    auto win = [](ServerCall& call) { giveReward(call, coins(10)); };
    EXPECT_FALSE(inCommand(ada, win));
    EXPECT_TRUE(ada.server.attempt("a test", [&] { win(ada.server.callOf(ada.player())); }));
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(ada.coins(), first);
    // Compares the whole document, as a change other than the coins could be left behind too.
    EXPECT_EQ(writeJson(ada.player().get<User>()), document);
    EXPECT_FALSE(ada.server.shared().has<H2HUserData>("count"));

    throws = false;
    ada.asServer(win);
    EXPECT_EQ(ada.coins(), first + 10);
    // Two failed calls counted before this one, so a total of 1 shows that nothing of theirs
    // remained.
    EXPECT_EQ(ada.server.shared().get<H2HUserData>("count").getTotalWins(), 1);
}
