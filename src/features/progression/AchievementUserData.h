#pragma once
#include "engine/describe/Json.h"
#include "models/Rewards.h"

// Missions, which the protocol calls achievements: groups of tasks for a day, a week or a season. The server pushes
// what there is to do; the player's document says how far the player has come. AchievementServiceApi links the two.
namespace Game {

enum class AchievementActionType { Cumulative, AmountOrGreater, AmountOrLess };

// For groups and seasons: a month has 30 days here, a year 365.
inline Duration exactLength(Period period) {
    period.days += period.months * 30 + period.years * 365;
    period.months = period.years = 0;
    return period.duration();
}

// A group of tasks, as the server has chosen it for this player.
struct AchievementConfig {
    struct Item {            // a task
        std::string action;  // what the player has to do; see MissionTexts.h
        AchievementActionType actionType{};
        int amountRequired = 0;
        std::optional<DivisionType> division;
        std::string actionStrParam;              // which ball or which bag; empty for any
        std::optional<CurrencyPrice> skipPrice;  // none: it cannot be skipped
        bool unlocksNext = false;                // the tasks after it open when this one is done
        std::vector<RewardInstance> rewards;
        std::optional<Period> length;  // tasks end with their group; this one and `metadata` are only carried
        Json metadata;

        const RewardInstance* standardReward() const { return rewards.empty() ? nullptr : &rewards[0]; }
        const RewardInstance* premiumReward() const { return rewards.size() > 1 ? &rewards[1] : nullptr; }
        // Only Cumulative tasks have progress; the others are either done or not.
        int maxProgress() const { return actionType == AchievementActionType::Cumulative ? amountRequired : 1; }
        static void describe(Fields<Item>& f);
    };
    std::string id;
    std::string locId;  // for its texts: "daily-missions"
    std::optional<Instant> startTime;
    std::optional<Period> length;
    std::optional<CurrencyPrice> upgradeRewardsPrice;  // of the season pass, if it brings more for these tasks
    std::vector<RewardInstance> rewards;               // for the whole group
    std::vector<Item> items;
    Json metadata;  // only carried

    std::string kind() const { return locId.substr(0, locId.find('-')); }  // "daily", "weekly" or "season"
    const RewardInstance* standardReward() const { return rewards.empty() ? nullptr : &rewards[0]; }
    const RewardInstance* premiumReward() const { return rewards.size() > 1 ? &rewards[1] : nullptr; }
    std::optional<Duration> duration() const;
    std::optional<Instant> expirationTime() const;
    bool hasExpired(Instant now) const { return expirationTime() && now > *expirationTime(); }
    static void describe(Fields<AchievementConfig>& f);
};

struct AchievementData {
    std::vector<AchievementConfig> configs;           // of the present groups
    std::vector<AchievementConfig> completedConfigs;  // of ended groups, as long as the player's document names them
    static void describe(Fields<AchievementData>& f);
};

// The player's state in a group. The queries read the linked configuration: without it there is nothing to claim.
struct UserAchievement {
    struct Item {
        enum class State { Achieved, Failed };
        int progressAmount = 0;
        bool rewardClaimed = false, usePremiumRewards = false;
        std::optional<State> state;  // none while it is open
        std::optional<Instant> expirationTime;
        int clubPoints = 0;  // that the player's club got when it was achieved

        int itemIndex = 0;
        std::shared_ptr<const AchievementConfig::Item> config;  // keeps the whole push that it belongs to

        bool isAvailable() const { return !state; }
        bool isAchieved() const { return state == State::Achieved; }
        bool isFailed() const { return state == State::Failed; }
        bool isUnclaimed() const { return isAchieved() && !rewardClaimed; }
        bool hasRewardsToClaim() const { return isUnclaimed() && config && !config->rewards.empty(); }
        bool canSkip() const { return !isAchieved() && config && config->skipPrice; }
        static void describe(Fields<Item>& f);
    };
    bool usePremiumRewards = false;
    std::vector<Item> items;

    std::string id;
    std::shared_ptr<const AchievementConfig> config;

    // Each returns the first such task, or none.
    const Item* firstAvailableItem() const;
    const Item* firstLockedItem() const;  // itself open, but it keeps the tasks after it closed
    const Item* firstNonCollectedItem() const;

    bool allItemRewardsClaimed() const { return !firstAvailableItem() && !firstNonCollectedItem(); }
    bool completed() const;
    bool hasRewardsToClaim() const;  // of the group itself
    bool canUpgradeRewards() const;
    Duration timeRemaining(Instant now) const;  // below 0 once it is over; 0 if it has no end
    bool isExpired(Instant now) const;          // also true at the very instant of its end
    static void describe(Fields<UserAchievement>& f);
};

struct AchievementUserData {
    Map<std::string, UserAchievement> activeAchievements;  // by the group's id
    Map<std::string, Json> completedAchievements;  // when all of a group was collected, by its id, until the group ends

    int tasksToClaim() const;
    std::vector<std::string> activeIds() const;  // in the map's order; two lists can be compared
    void afterRead();
    static void describe(Fields<AchievementUserData>& f);
};

// What a claim has brought.
struct AchievementReward {
    std::optional<RewardedItem> rewardedItem, rewardedBagItem;  // the bag is shown first
    std::optional<BagReward> bagReward;
    static void describe(Fields<AchievementReward>& f);
};

}
