/*
 * Sends news to a player before the things they build on are known, and checks that they are still
 * passed on and complete. The fixture brings a client into a running match whose rewards are not
 * cached, and the tests then push a schedule or a stage's results from the server. The last test
 * signs in step by step, so that the schedule arrives before the game data.
 */
#include "BattleClient.h"
#include "features/battles/service/BattleCommands.h"
#include "features/matches/server/MatchPage.h"

// What a player hears of battles when the news come in an unlucky order.
using namespace Game;

namespace {

struct BattleNews : testing::Test {
    BattleClient ada{"Ada", {.frameTime = 0.25f}};
    Object listener;

    // Just begun: nobody has asked yet what it pays.
    void SetUp() override {
        const auto info = ada.open();
        // The order counts: each step runs only if the one before it went well.
        ASSERT_TRUE(info && ada.join(info->id) == "" && ada.enterMatch(info->id) == "");
        const auto& division = ada.battle()->division;
        ASSERT_FALSE(ada.battles().getCachedBattleRewards(*division.config, division->divisionType));
    }
};

}

TEST_F(BattleNews, AScheduleComesAlthoughNobodyKnowsWhatTheLastBattlePaid) {
    std::optional<std::size_t> battles;
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(
        &listener, [&](const BattleScheduleUpdatedEvent& event) { battles = event.scheduledBattles->size(); });
    ada.run(0.25);
    // An empty optional is less than any number, so this also fails if no event came.
    ASSERT_GT(battles, 0u);
    ada.asServer([](ServerCall& call) { call.player.push<BattleTopic>(BattleScheduleUpdatedMessage()); });
    // The pushed message names no battles, so 0 proves that it got through and that the count is
    // not the old one.
    EXPECT_EQ(battles, 0u);
}

TEST_F(BattleNews, OfAStagesEndSayWhatThePlaceWins) {
    std::vector<bool> knowsReward;
    EventHub::instance()->subscribe<BattleMatchSessionUpdatedEvent>(
        &listener, [&](const BattleMatchSessionUpdatedEvent& event) {
            if (event.matchSession->lastBattleStageLeaderboard)
                knowsReward.push_back(event.matchSession->rewardToClaim.has_value());
        });
    ada.asServer([&](ServerCall& call) {
        auto results = std::make_shared<BattleStageResultsEvent>();
        // Rank 1 is well within the 12 that go on.
        results->stageLeaderboard.rows = {{.userId = call.player.id, .rank = 1}};
        results->stageLeaderboard.maxAdvancingRank = 12;
        tellMatch(call.server, ada.battle()->matchInfo->id, {call.player.id}, {results});
    });
    ada.run(1);
    // Exactly one update with results, and the reward is already in it. Telling the results first
    // and the reward later would give {false, true}.
    EXPECT_EQ(knowsReward, std::vector{true});
}

TEST(BattleNewsAtTheStart, AScheduleBeforeTheGameDataGetsItsHolesLater) {
    LocalGame game;
    BattleInfoPointer battle;
    Object listener;
    EventHub::instance()->subscribe<BattleScheduleUpdatedEvent>(
        &listener, [&](const BattleScheduleUpdatedEvent& event) {
            // Empty schedules are passed over, so whoever waits for a battle can look into its
            // config.
            if (event.scheduledBattles && !event.scheduledBattles->empty()) battle = event.scheduledBattles->front();
        });
    const auto hasHole = [&] {
        return battle->config->divisions.front().stages.front().holeInfo.configItem != nullptr;
    };
    game.signInAs("Ada");
    getService<UserServiceApi>().loginUser({});
    ASSERT_TRUE(game.runUntil([&] { return battle != nullptr; }));
    ASSERT_FALSE(hasHole());
    // Forgets the first battle, so that the wait below ends only with a new event.
    battle = nullptr;
    getService<GameDataServiceApi>().getGlobalGameData(false);
    ASSERT_TRUE(game.runUntil([&] { return battle != nullptr; }, 10)) << "nobody hears of it";
    EXPECT_TRUE(hasHole());
}
