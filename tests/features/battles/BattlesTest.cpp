#include "BattleClient.h"

#include "features/leaderboards/LeagueUserData.h"
#include "features/store/server/Rewards.h"

using namespace Game;

static std::int64_t coinsOf(BattleClient& player) { return player.player().get<User>().globalProgress->virtualCoins; }

TEST(Battles, WhoIsAlonePlaysFromTheLobbyToHisReward) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    const auto info = ada.open();
    ASSERT_TRUE(info);
    ada.battleStrokes = [](int, int) { return Stroke{.isHoled = true, .after = 6, .flight = 6}; };
    const Instant tapped = ada.server.now();
    ASSERT_EQ(ada.join(info->id), "");
    ASSERT_EQ(ada.enterMatch(info->id), "");
    const auto battle = ada.battle();
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.shots > 0; }));
    EXPECT_LT(ada.server.now() - tapped, 40s);

    // The meter follows the table, and nobody shares a place.
    ASSERT_TRUE(ada.playBattleUntil([&] {
        return battle->lastBattleStageRankingUpdatedEvent && battle->lastBattleStageRankingUpdatedEvent->points >= 3000;
    }));
    EXPECT_EQ(battle->lastBattleStageRankingUpdatedEvent->rank, 1);
    std::vector<int> field;
    for (int stage = 0; stage < 3; ++stage) {
        ASSERT_TRUE(ada.playBattleUntil(
            [&] { return battle->getBattleStageEvent<BattleStageResultsEvent>(stage) != nullptr; }));
        const auto& table = *battle->lastBattleStageLeaderboard;
        field.push_back(int(table.rows.size()));
        std::set<int> places;
        for (auto& row : table.rows) EXPECT_TRUE(places.insert(row.rank.value()).second);
        EXPECT_FALSE(battle->isEliminated);
    }
    EXPECT_EQ(field, (std::vector{24, 12, 5}));
    ASSERT_TRUE(ada.runUntil([&] { return battle->getBattleMatchCompletedEvent() != nullptr; }));
    ASSERT_TRUE(battle->rewardToClaim);
    ada.run(0.5);

    const auto entry = ada.entry(info->id);
    ASSERT_TRUE(entry && !entry->activeMatch && ada.battles().getCompletedUserBattleEntry(info->id));
    EXPECT_EQ(entry->battleMatchId, battle->matchInfo->id);
    const auto grant = ada.battles().getPendingRewardGrant(entry->rewardDefnId, true);
    ASSERT_TRUE(grant);
    EXPECT_EQ(grant->battleRewardDefn.place, 1);
    EXPECT_EQ(grant->battleRewardDefn.winnerUserId, ada.user().id);
    const std::int64_t before = coinsOf(ada);
    ada.asServer([&](ServerCall& call) { claimGrants(call, {grant->grantId}); });
    EXPECT_EQ(coinsOf(ada), before + battle->rewardToClaim->coins);
    EXPECT_TRUE(ada.user().matchUserData->activeMatches.empty());
    EXPECT_EQ(ada.failure(), "");
}

TEST(Battles, WhoIsOutEntersTheNextOneAtOnce) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    ada.battleStrokes = [](int, int shot) { return Stroke{.feet = 55, .isTaken = shot == 0, .flight = 6}; };
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    EXPECT_NE(ada.join(ada.open()->id), "");  // he waits in one
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_TRUE(ada.playBattleUntil([&] { return ada.battle()->isEliminated; }));
    ASSERT_TRUE(ada.battles().getActiveUserBattleEntry(id));  // it goes on without him
    EXPECT_FALSE(ada.entry(id)->activeMatch);
    EXPECT_TRUE(ada.battles().isUserEliminated(id, ada.entry(id)->activeMatch));
    EXPECT_GT(ada.battle()->getCurrentStageLBEntry()->rank, 12);
    const std::string next = ada.open()->id;
    EXPECT_NE(next, id);
    ASSERT_EQ(ada.join(next), "");
    ASSERT_TRUE(ada.runUntil([&] { return ada.battles().getCompletedUserBattleEntry(id).has_value(); }, 400));
    EXPECT_EQ(ada.failure(), "");
}

TEST(Battles, WhoLeavesTheLobbyHasHisFeeBack) {
    BattleClient ada("Ada", {.frameTime = 0.1f});
    ada.player().change<User>().leagueUserData->maxDivisionIdReached = 2;
    ada.player().change<User>().globalProgress->virtualCoins = 150;
    const std::string id = ada.open()->id;
    const auto leave = [&] {
        const auto asked = ada.speaks([&] { return ada.battles().cancelEvent(id); });
        ada.runUntil([&] { return !asked.isPending(); });
        return asked.isResolved() && asked.value();
    };
    EXPECT_EQ(ada.join(id, DivisionType::Pro), "UNKOWN");  // not reached yet
    ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
    EXPECT_EQ(coinsOf(ada), 50);
    EXPECT_TRUE(leave());
    EXPECT_EQ(coinsOf(ada), 150);
    EXPECT_FALSE(ada.entry(id));
    ASSERT_EQ(ada.join(id, DivisionType::Rookie), "");
    ASSERT_TRUE(ada.runUntil([&] { return ada.entry(id) && ada.entry(id)->activeMatch; }));
    EXPECT_FALSE(leave());  // it has begun
    EXPECT_EQ(coinsOf(ada), 50);
}

TEST(Battles, TwoPlayersSeeEachOthersBallsAndResidents) {
    BattleClient ada("Ada", {.frameTime = 0.1f}), bob("Bob", {.frameTime = 0.1f, .with = &ada});
    const std::string id = ada.open()->id;
    ASSERT_EQ(ada.join(id), "");
    ASSERT_EQ(bob.join(id), "");
    ASSERT_EQ(ada.enterMatch(id), "");
    ASSERT_EQ(bob.enterMatch(id), "");
    EXPECT_EQ(ada.battle()->matchInfo->id, bob.battle()->matchInfo->id);
    ASSERT_TRUE(ada.runUntil(
        [&] {
            ada.playOnBattle(), bob.playOnBattle();
            return ada.battle()->getBattleStageEvent<BattleStageResultsEvent>(0) != nullptr;
        },
        120));
    std::map<std::string, int> seenByAda;
    for (auto& shot : ada.seen) ++seenByAda[shot.substr(0, shot.find(' '))];
    EXPECT_EQ(seenByAda[bob.user().id], bob.shots);
    EXPECT_EQ(seenByAda.size(), 5u);
    EXPECT_FALSE(seenByAda.contains(ada.user().id));
    EXPECT_EQ(ada.failure() + bob.failure(), "");
}
