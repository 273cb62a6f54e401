/*
 * Feeds a signed-in game hand-made server messages and compares the events that come out with what
 * is expected. The table test runs a script of pushes and states through one Wire for each order,
 * whose listener writes the linked groups into one string. The season test pushes user states of
 * its own in the same way, and the last test fills an entry by hand, with no game behind it. After
 * a push the game has to run for a moment before its result is looked at.
 */
#include "MissionVisit.h"
#include "account/UserCommands.h"
#include "features/progression/service/MissionCommands.h"

using namespace Game;

namespace {

// What the server sends, one after the other: "push a b" brings what there is to do in these groups, "state a" how far
// the player is in them; "a+" has two tasks, and "=a" is an ended one. Each event tells its groups.
struct Order {
    const char* sent;
    // Events are parted by " | " and groups by a blank. Behind the id stands the action of each
    // task, so "a11" is group a with two tasks, both from push 1.
    const char* told;
};

// Splits at white space, so the blank that stays behind a comma of the script does no harm. A line
// needs at least one word, as its first one is read unasked.
std::vector<std::string> words(const std::string& line) {
    std::istringstream stream(line);
    return {std::istream_iterator<std::string>(stream), {}};
}

struct Wire : MissionVisit {
    Wire() {
        EventHub::instance()->subscribe<UserAchievementDataUpdatedEvent>(
            &listener, [this](const UserAchievementDataUpdatedEvent& event) {
                told += told.empty() ? "" : " | ";
                for (auto& [id, group] : event.achievement->activeAchievements) {
                    // No blank goes before the first id, nor behind " | ", which ends with one
                    // already.
                    told += told.empty() || told.ends_with(' ') ? id : " " + id;
                    ASSERT_TRUE(group.config) << id;
                    for (auto& task : group.items) told += task.config->action;
                }
            });
        // Lets the events of the sign-in arrive before the text is emptied, so that it begins with
        // the first line of the script.
        run(0.1);
        told.clear();
    }
    void sends(const std::string& line) {
        const auto all = words(line);
        if (all[0] == "push") {
            AchievementDataUpdatedMessage push;
            for (std::size_t i = 1; i < all.size(); ++i) {
                // Also serves as the index of the id: in "=b" it is 1 and finds b, in "a+" it is 0
                // and finds a.
                const bool isEnded = all[i][0] == '=';
                AchievementConfig group{.id = std::string(1, all[i][isEnded])};
                group.items.resize(all[i].ends_with('+') ? 2 : 1);
                // The number of the push stands in as the action, which shows later which push a
                // task was linked to.
                for (auto& task : group.items) task.action = std::to_string(pushes);
                auto& data = push.updatedAchievementData;
                (isEnded ? data.completedConfigs : data.configs).push_back(std::move(group));
            }
            // States do not count: in "push a, state a, push a" the second push is number 1.
            ++pushes;
            player().push<AchievementTopic>(push);
        } else {
            UserStateUpdatedMessage push;
            push.sideband = std::make_shared<SidebandData>();
            push.sideband->achievements = std::make_shared<AchievementUserData>();
            for (std::size_t i = 1; i < all.size(); ++i)
                push.sideband->achievements->activeAchievements[std::string(1, all[i][0])].items.resize(
                    all[i].ends_with('+') ? 2 : 1);
            player().push<UserTopic>(push);
        }
        run(0.2);
    }
    std::string told;
    int pushes = 0;
};

}

// Behind each group the number of the push that its tasks are linked to.
TEST(AchievementService, StatesAndPushesInEveryOrder) {
    // In "push a, state a, state b, push a b" the first state finds its tasks in push 0 and gives
    // a0. State b finds none and stays silent until push 1 brings them, which gives b1.
    const Order orders[] = {
        {"push a, state a", "a0"},
        {"state a, push a", "a0"},
        {"push a, state a, push a", "a0 | a1"},
        {"push a, state a, state b, push a b", "a0 | b1"},
        {"push a, state a, state b, push a, push a b", "a0 | a2"},  // dropped: the player keeps what was there
        {"push a, state b, state a, push a b", "a0 | a1"},          // an older one does not come back
        {"push a, state b, state c, push a b c", "c1"},
        {"push a =b, state a b", "a0 b0"},
        {"push a, state a+, push a+", "a11"},
        {"push a, state", ""},
        {"push a, state a, push b", "a0"},
        {"state a, push b, state b", "b0"},
    };
    for (auto& order : orders) {
        SCOPED_TRACE(order.sent);
        // A new game for each order, so that no group or push number is left from the one before.
        Wire ada;
        std::istringstream lines(order.sent);
        for (std::string line; std::getline(lines, line, ',');) ada.sends(line);
        EXPECT_EQ(ada.told, order.told);
        for (auto& [id, group] : ada.user().achievements->activeAchievements)  // also when the push is gone
            for (auto& task : group.items) EXPECT_FALSE(task.config->action.empty());
    }
}

TEST(RewardSeasonService, KnowsTheSeasonThatRunsAndTheOneBefore) {
    MissionVisit ada;
    auto& service = getService<RewardSeasonServiceApi>();
    std::vector<std::string> told;
    EventHub::instance()->subscribe<UserRewardSeasonDataUpdatedEvent>(
        &ada.listener, [&](const UserRewardSeasonDataUpdatedEvent& event) {
            told.push_back(event.rewardSeason->activeEntry ? event.rewardSeason->activeEntry->seasonId : "none");
        });
    ada.run(0.1);
    const std::string present = ada.season().seasonId;
    EXPECT_EQ(told, std::vector{present});
    EXPECT_TRUE(service.getConfig(present));
    ASSERT_TRUE(service.getPreviousRewardSeasonConfig());
    EXPECT_TRUE(service.getConfig(service.getPreviousRewardSeasonConfig()->id));
    EXPECT_FALSE(service.getConfig("nobody's"));

    // Replaces the season part of the user's state. The present season is among the ended ones
    // here, so that it can still be found when no entry is active.
    auto tell = [&](std::optional<RewardSeasonUserData::Entry> active) {
        UserStateUpdatedMessage push;
        push.sideband = std::make_shared<SidebandData>();
        push.sideband->rewardSeason = std::make_shared<RewardSeasonUserData>();
        push.sideband->rewardSeason->activeEntry = std::move(active);
        push.sideband->rewardSeason->completedEntries = {{.seasonId = present}, {.seasonId = "long ago"}};
        ada.player().push<UserTopic>(push);
        ada.run(0.2);
    };
    told.clear();
    // A season without a known config raises no event, and the entry that was there stays.
    tell(RewardSeasonUserData::Entry{.seasonId = "unknown"});
    EXPECT_TRUE(told.empty());
    EXPECT_EQ(ada.season().seasonId, present);
    // From here on season() must not be asked, since it reads the active entry without a check.
    tell(std::nullopt);
    EXPECT_EQ(told, std::vector<std::string>{"none"});
    EXPECT_TRUE(ada.seasons().getEntry(present)->config);
    // An ended season that has no config keeps its entry all the same.
    EXPECT_FALSE(ada.seasons().getEntry("long ago")->config);
    EXPECT_EQ(ada.seasons().getTotalSeasonPoints(), 0);
}

TEST(RewardSeason, TheTrackAnswersForItsVault) {
    auto config = std::make_shared<RewardSeasonConfig>();
    config->vaultIndex = 2;
    RewardSeasonUserData::Entry entry;
    for (int i = 0; i < 6; ++i) {
        // Six stages want 10 to 60 points, and the first three are unlocked. That reaches the
        // vault's index 2, so the season is complete while the stages behind the vault are not.
        config->stages.push_back({.stage = i, .pointsRequired = 10 * (i + 1)});
        entry.stages.push_back({.unlocked = i < 3, .stage = i});
    }
    entry.config = config;
    EXPECT_TRUE(entry.isRewardSeasonComplete());
    EXPECT_FALSE(entry.isVaultAndRewardSeasonComplete());
    EXPECT_EQ(entry.getNumberOfStagesUntilCompletion(), 1);
    EXPECT_EQ(entry.rewardsToClaim(), 3);
    // Being unlocked does not make a stage the current one: the index is -1 although all six are
    // open.
    for (auto& stage : entry.stages) stage.unlocked = true;
    EXPECT_EQ(entry.getCurrentStageIndex(), -1);
    EXPECT_EQ(entry.getNumberOfStagesUntilCompletion(), 5);
}
