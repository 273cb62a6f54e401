#pragma once
#include "engine/describe/Json.h"
#include "models/Rewards.h"

// Missions, which are achievements on the wire: groups of tasks for a day, a week or a season. What there is to do comes
// as a push, how far the player has come stands in his document. AchievementServiceApi brings the two together.
namespace Game {

enum class AchievementActionType { Cumulative, AmountOrGreater, AmountOrLess };

// Of groups and seasons: a month has 30 days here, a year 365.
inline Duration exactLength(Period period) {
    period.days += period.months * 30 + period.years * 365;
    period.months = period.years = 0;
    return period.duration();
}

// A group, as the server has put it together for this player.
struct AchievementConfig {
    struct Item {            // a task
        std::string action;  // what he has to do; see MissionTexts.h
        AchievementActionType actionType{};
        int amountRequired = 0;
        std::optional<DivisionType> division;
        std::string actionStrParam;              // which ball, which bag; empty for any
        std::optional<CurrencyPrice> skipPrice;  // none: it cannot be skipped
        bool unlocksNext = false;                // those behind it open when this one is done
        std::vector<RewardInstance> rewards;

        const RewardInstance* standardReward() const { return rewards.empty() ? nullptr : &rewards[0]; }
        const RewardInstance* premiumReward() const { return rewards.size() > 1 ? &rewards[1] : nullptr; }
        // Of another type than Cumulative it is done at once, or not yet.
        int maxProgress() const { return actionType == AchievementActionType::Cumulative ? amountRequired : 1; }
        static void describe(Fields<Item>& f);
    };
    std::string id;
    std::string locId;  // of its texts: "daily-missions"
    std::optional<Instant> startTime;
    std::optional<Period> length;
    std::optional<CurrencyPrice> upgradeRewardsPrice;
    std::vector<RewardInstance> rewards;  // for all of it
    std::vector<Item> items;

    const RewardInstance* standardReward() const { return rewards.empty() ? nullptr : &rewards[0]; }
    const RewardInstance* premiumReward() const { return rewards.size() > 1 ? &rewards[1] : nullptr; }
    std::optional<Duration> duration() const;
    std::optional<Instant> expirationTime() const;
    bool hasExpired(Instant now) const { return expirationTime() && now > *expirationTime(); }
    static void describe(Fields<AchievementConfig>& f);
};

struct AchievementData {
    std::vector<AchievementConfig> configs;           // of the groups that run
    std::vector<AchievementConfig> completedConfigs;  // of ended ones, as long as the player's document names them
    static void describe(Fields<AchievementData>& f);
};

// The player's state of a group. The queries read the linked configuration: without one there is nothing to claim.
struct UserAchievement {
    struct Item {
        enum class State { Achieved, Failed };
        int progressAmount = 0;
        bool rewardClaimed = false, usePremiumRewards = false;
        std::optional<State> state;  // none while it is open
        std::optional<Instant> expirationTime;

        int itemIndex = 0;
        std::shared_ptr<const AchievementConfig::Item> config;  // holds the whole push that it is a part of

        bool isAvailable() const { return !state; }
        bool isAchieved() const { return state == State::Achieved; }
        bool isFailed() const { return state == State::Failed; }
        bool hasRewardsToClaim() const { return !rewardClaimed && isAchieved() && config && !config->rewards.empty(); }
        bool canSkip() const { return !isAchieved() && config && config->skipPrice; }
        static void describe(Fields<Item>& f);
    };
    bool usePremiumRewards = false;
    std::vector<Item> items;

    std::string id;
    std::shared_ptr<const AchievementConfig> config;

    // Each of them the first one, or none.
    const Item* firstAvailableItem() const;
    const Item* firstLockedItem() const;  // it keeps those behind it closed, and is open itself
    const Item* firstNonCollectedItem() const;

    bool allItemRewardsClaimed() const { return !firstAvailableItem() && !firstNonCollectedItem(); }
    bool completed() const;
    bool hasRewardsToClaim() const;  // of the group itself
    bool canUpgradeRewards() const;
    Duration timeRemaining(Instant now) const;  // below 0 once it is over, 0 for one without an end
    bool isExpired(Instant now) const;          // also in the instant of its end
    static void describe(Fields<UserAchievement>& f);
};

struct AchievementUserData {
    Map<std::string, UserAchievement> activeAchievements;  // by the group's id
    Map<std::string, Json> completedAchievements;          // carried along

    std::vector<std::string> activeIds() const;  // in the map's order, in which they are compared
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
