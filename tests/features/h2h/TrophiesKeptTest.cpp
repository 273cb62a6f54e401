/*
 * Plays a forfeited match under three schedules for losing no trophies: one that is over, one that
 * goes on, and one that ends while the match runs. Ada gives up, and her standing on the server
 * must agree with what both players are shown. The schedule reaches the server as a remote
 * configuration, so each round needs a server of its own.
 */
#include "../../server/OwnEvents.h"
#include "MatchClient.h"
#include "features/h2h/results/MatchGains.h"
#include "net/services/DivoServiceApi.h"

using namespace Game;

// What holds when a match is made holds to its end, for both players.
TEST(TrophiesKept, WhileNobodyLosesAny) {
    constexpr Duration soon = 30s;
    const Instant begin = ManualClock().utc();
    const struct {
        // The third row is the telling one: the match is made before `to`, but 30 seconds are
        // played before Ada forfeits, so the schedule has run out by then. She must still lose
        // nothing.
        Instant from, to;
        bool losesNone;
    } times[] = {{begin - 24h, begin - 1h, false}, {begin - 24h, begin + 24h, true}, {begin - 24h, begin + soon, true}};
    for (auto& time : times) {
        SCOPED_TRACE(toText(time.to));
        DivoConfig schedule;
        schedule.stringVal = "{\"start\": \"" + toText(time.from) + "\", \"end\": \"" + toText(time.to) + "\"}";
        DivoConfigs remote;
        remote["zeroTrophiesLostSchedule"] = schedule;
        OwnEvents server("remote.json", writeJson(remote));
        MatchClient ada("Ada", {.server = &*server}), bob("Bob", {.with = &ada});
        std::vector<Promise<MatchInfo>> joined;
        for (MatchClient* player : {&ada, &bob}) {
            player->asServer(
                [](ServerCall& call) {
                    auto& standing = call.player.change<User>().h2hUserData;
                    if (!standing) standing = std::make_shared<H2HUserData>();
                    TourEntry& entry = standing->getTourEntry(2);
                    // With 50 trophies there is something to lose.
                    entry.trophies = entry.maxTrophies = 50;
                    call.player.change<User>().globalProgress->virtualCoins = 10'000;
                },
                0.1);
        }
        const auto first = ada.join(2), second = bob.join(2);
        ASSERT_TRUE(ada.runUntil([&] { return first.isResolved() && second.isResolved(); }, 20)) << ada.report();
        ada.run(toSeconds(soon));
        ada.speaks([&] { ada.h2h().sendForfeitMatchAction(); });
        ASSERT_TRUE(ada.runUntil([&] { return ada.end() && bob.end(); }, 20)) << ada.report();
        // In the first round the tour's own setting tells the loss; in the others 50 trophies must
        // remain.
        const int lost = time.losesNone ? 0 : ada.tour(2)->trophiesLost;
        EXPECT_EQ(ada.player().get<User>().h2hUserData->getTourEntry(2).trophies, 50 - lost);
        const auto shownTo = [](MatchClient& player) {
            player.run(1);
            return player.speaks([&] {
                const auto& grants = player.player().get<User>().rewards->rewardsToClaim;
                // The newest grant stands last, and it is the one of this match.
                const auto won = std::dynamic_pointer_cast<H2HMatchRewardGrant>(grants.back());
                return MatchGains(*player.session(), *won);
            });
        };
        EXPECT_EQ(shownTo(ada).trophies, -lost);
        EXPECT_EQ(shownTo(bob).opponentTrophies, -lost);
    }
}
