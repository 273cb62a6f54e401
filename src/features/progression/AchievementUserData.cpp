/*
 * Names the fields of achievement groups, their tasks and the player's progress for reading and
 * writing, and answers questions about that progress. The player's groups and tasks point to their
 * configuration through `config`, which may be null; the methods here then act as if there were no
 * reward, no end and nothing to unlock. Ids and task positions are not among the fields, so
 * afterRead() has to fill them in before anyone relies on them.
 */
#include "features/progression/AchievementUserData.h"

#include "engine/describe/Fields.h"

namespace Game {

using Task = AchievementConfig::Item;
using UserTask = UserAchievement::Item;

void Task::describe(Fields<Task>& f) {
    f("action", &Task::action), f("actionType", &Task::actionType), f("amountRequired", &Task::amountRequired);
    f("division", &Task::division), f("actionStrParam", &Task::actionStrParam), f("skipPrice", &Task::skipPrice);
    f("unlocksNext", &Task::unlocksNext), f("rewards", &Task::rewards);
    f("duration", &Task::length), f("metadata", &Task::metadata);
}
void AchievementConfig::describe(Fields<AchievementConfig>& f) {
    using G = AchievementConfig;
    // The data says "duration", but the member is `length`, as the name duration() belongs to the
    // method that converts it.
    f("id", &G::id), f("locId", &G::locId), f("startTime", &G::startTime), f("duration", &G::length);
    f("upgradeRewardsPrice", &G::upgradeRewardsPrice), f("rewards", &G::rewards), f("items", &G::items);
    f("metadata", &G::metadata);
}
void AchievementData::describe(Fields<AchievementData>& f) {
    f("configs", &AchievementData::configs), f("completedConfigs", &AchievementData::completedConfigs);
}
// `itemIndex` and `config` are left out on purpose of the reader: the index is set in afterRead(),
// and neither is part of the data.
void UserTask::describe(Fields<UserTask>& f) {
    f("progressAmount", &UserTask::progressAmount), f("rewardClaimed", &UserTask::rewardClaimed);
    f("usePremiumRewards", &UserTask::usePremiumRewards), f("state", &UserTask::state);
    f("expirationTime", &UserTask::expirationTime), f("clubPoints", &UserTask::clubPoints);
}
void UserAchievement::describe(Fields<UserAchievement>& f) {
    f("usePremiumRewards", &UserAchievement::usePremiumRewards), f("items", &UserAchievement::items);
}
void AchievementUserData::describe(Fields<AchievementUserData>& f) {
    f("activeAchievements", &AchievementUserData::activeAchievements);
    f("completedAchievements", &AchievementUserData::completedAchievements);
}
void AchievementReward::describe(Fields<AchievementReward>& f) {
    f("rewardedItem", &AchievementReward::rewardedItem), f("rewardedBagItem", &AchievementReward::rewardedBagItem);
    f("bagReward", &AchievementReward::bagReward);
}

// --- groups

std::optional<Duration> AchievementConfig::duration() const {
    return length ? std::optional(exactLength(*length)) : std::nullopt;
}
std::optional<Instant> AchievementConfig::expirationTime() const {
    // A group without a start or without a length has no end.
    return startTime && length ? std::optional(*startTime + exactLength(*length)) : std::nullopt;
}

// --- the player's state

template <class Is>
static const UserTask* first(const std::vector<UserTask>& items, Is is) {
    // The result points into the vector, so it is good only until the vector changes. Null means
    // that no task fits.
    const auto found = std::ranges::find_if(items, is);
    return found == items.end() ? nullptr : &*found;
}

const UserTask* UserAchievement::firstAvailableItem() const { return first(items, &UserTask::isAvailable); }
const UserTask* UserAchievement::firstLockedItem() const {
    return first(items, [](const UserTask& task) {
        // Locked means neither achieved nor waiting with rewards, in a task that is configured
        // with `unlocksNext`. A task without a configuration never counts.
        return !task.isAchieved() && !task.hasRewardsToClaim() && task.config && task.config->unlocksNext;
    });
}
const UserTask* UserAchievement::firstNonCollectedItem() const {
    return first(items, [](const UserTask& task) { return !task.rewardClaimed; });
}

bool UserAchievement::completed() const {
    // Achieving every task is not enough; their rewards must be claimed too. With two achieved
    // tasks and one reward unclaimed, the group is not completed. A group without tasks is.
    return std::ranges::all_of(items, &UserTask::isAchieved) && !firstNonCollectedItem();
}
// The group's own rewards come last: they wait until the reward of each task has been claimed.
bool UserAchievement::hasRewardsToClaim() const { return completed() && config && !config->rewards.empty(); }
bool UserAchievement::canUpgradeRewards() const {
    if (usePremiumRewards) return false;
    // A premium reward of the group is enough, and otherwise one of a task whose reward is still
    // unclaimed. Tasks already claimed have nothing left to upgrade.
    return (config && config->premiumReward()) || std::ranges::any_of(items, [](const UserTask& task) {
               return !task.rewardClaimed && task.config && task.config->premiumReward();
           });
}
Duration UserAchievement::timeRemaining(Instant now) const {
    const auto end = config ? config->expirationTime() : std::nullopt;
    // Negative once the end has passed, and zero if there is no end.
    return end ? *end - now : Duration();
}
bool UserAchievement::isExpired(Instant now) const {
    // The end has to be checked first, because timeRemaining() also gives zero for a group that
    // never ends. With an end at 12:00, the group is expired from 12:00 on.
    return config && config->expirationTime() && timeRemaining(now) <= Duration();
}

// Counts tasks, not groups: two groups with two and one claimable tasks give 3. The group's own
// rewards and completed groups are not counted.
int AchievementUserData::tasksToClaim() const {
    int count = 0;
    for (auto& [id, group] : activeAchievements)
        count += int(std::ranges::count_if(group.items, &UserTask::hasRewardsToClaim));
    return count;
}
std::vector<std::string> AchievementUserData::activeIds() const {
    std::vector<std::string> ids;
    for (auto& [id, group] : activeAchievements) ids.push_back(id);
    return ids;
}
// Copies each map key into its group and numbers the tasks from 0 by their place in the list. Code
// that reorders or removes tasks afterwards would leave these numbers wrong. Completed groups get
// neither an id nor numbers here.
void AchievementUserData::afterRead() {
    for (auto& [id, group] : activeAchievements) {
        group.id = id;
        for (std::size_t i = 0; i < group.items.size(); ++i) group.items[i].itemIndex = int(i);
    }
}

}
