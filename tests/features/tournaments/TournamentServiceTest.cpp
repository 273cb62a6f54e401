/*
 * Drives the tournament service through RoundClients and looks at what they then hold: the linked
 * schedule, the events seen, the entry with its active match. Direct calls on the service go
 * through speaks(), and the clients are run on until an answer or another player's shot has come.
 * The last test needs no client and checks a plain function.
 */
#include "RoundClient.h"
#include "features/store/RewardIds.h"
#include "features/tournaments/service/TournamentService.h"

using namespace Game;

TEST(TournamentService, TheScheduleIsLinkedThoughItComesBeforeTheGameData) {
    RoundClient ada("Ada");
    ASSERT_TRUE(ada.running());
    for (auto& info : *ada.schedule)
        for (auto& division : info->config->divisions)
            for (auto& stage : division.stages) {
                EXPECT_TRUE(stage.holeInfo.front().configItem) << info->id;
                // Nine holes of par 3 would give exactly 27; the par must exceed that.
                EXPECT_GT(stage.getParOfHoles(stage.numHoles()), 3 * stage.numHoles()) << info->id;
            }
    // What was over long ago can still be asked for; nobody knows the other one.
    auto config = [&](const std::string& id) {
        const auto asked = ada.speaks([&] { return ada.tournaments().getTournamentConfig(id); });
        asked.ifPossible();
        ada.runUntil([&] { return !asked.isPending(); }, 20);
        return asked.isResolved() ? asked.value() : nullptr;
    };
    EXPECT_TRUE(config("heron-nine-5"));
    EXPECT_FALSE(config("moon-golf-5"));
    EXPECT_EQ(ada.failure(), "");
}

TEST(TournamentService, WhoLeavesHearsNothingMoreAndCanAlwaysLeave) {
    RoundClient ada("Ada"), bob("Bob", {.with = &ada});
    const std::string id = ada.running()->id;
    ada.speaks([&] { ada.tournaments().exitEvent(id), ada.tournaments().exitEvent(std::string("moon-golf-5")); });
    ASSERT_EQ(ada.play(id), "");
    ASSERT_EQ(bob.play(id), "");
    ASSERT_TRUE(bob.playUntil([&] { return bob.shotAt == RoundClient::Shot{0, 0, 0}; }));
    ada.run(1);
    // Bob's first shot is the one thing that Ada has seen. After she leaves, two more of his must
    // keep the count at 1.
    EXPECT_EQ(ada.seen.size(), 1u);
    ada.speaks([&] { ada.tournaments().exitEvent(id), ada.tournaments().exitEvent(id); });
    ASSERT_TRUE(bob.playUntil([&] { return bob.shotAt == RoundClient::Shot{0, 0, 2}; }));
    ada.run(1);
    EXPECT_EQ(ada.seen.size(), 1u);
    // Leaving stops the news but not the round: the match stays active, and the resume below takes
    // it up.
    EXPECT_TRUE(ada.entry(id)->activeMatch);
    ASSERT_EQ(ada.resume(id), "");
    ASSERT_TRUE(ada.playUntil([&] { return ada.end().has_value(); }));
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}

TEST(TournamentService, ATokensIdIsThePriceAsItIsWritten) {
    // std::to_string would give 4.500000, and a stream's default form 1e+05 for the last price.
    for (auto& [price, id] :
         std::map<float, std::string>{{0.99f, "0.99"}, {10, "10"}, {4.5f, "4.5"}, {100'000, "100000"}})
        EXPECT_EQ(tokenItemId("cost_", price), "cost_" + id);
}
