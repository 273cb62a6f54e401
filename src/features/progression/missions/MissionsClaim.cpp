/*
 * Describes claims of rewards without carrying them out: each `claimOf` function returns the touch
 * lock, the window to open and a function `ask`. Nothing goes to the server until `ask` is called.
 * Tasks and pins need one request each, while season rewards go through `claimEach`, which sends
 * its requests one by one and gathers what they bring.
 */
#include "features/progression/missions/MissionsScreenController.h"

#include "core/AnalyticsServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/progression/AchievementServiceApi.h"
#include "features/progression/RewardSeasonServiceApi.h"
#include "features/progression/missions/MissionsList.h"
#include "features/progression/season/SeasonRewardsList.h"
#include "features/store/RewardIds.h"
#include "ui/modals/NotificationController.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

using Rewards = BagOpening::Rewards;

constexpr const char* missionLock = "MISSIONS_REWARD_COLLECT_LOCK";
constexpr const char* seasonLock = "SEASON_REWARD_COLLECT_LOCK";

OpenMysteryRewardsLoadData missionWindow() {
    return {.mysteryBagType = BagType::special, .locationOpened = "missions", .rewardSource = "mission"};
}

// Keeps rewards with a count of zero out of the list that the window gets.
void addUnlessEmpty(Rewards& won, const RewardedItem& item) {
    if (item.getNumberOfRewards()) won.push_back(item);
}

// --- missions

void tellClubPoints(int points) {
    constexpr float shownFor = 2;  // seconds
    UIManager::instance()
        ->showNotification(std::make_shared<NotificationLoadData>(
            std::nullopt, translate("missions", "club-points", {{"points", std::to_string(points)}}), 0, shownFor))
        .ifPossible();
}

MissionsClaim claimOfPins() {
    return {.lockKey = missionLock,
            .window = {.mysteryBagType = BagType::pin,
                       .storeItemType = "pinPack",
                       .locationOpened = "missions",
                       .rewardSource = "pin"},
            .ask = [] {
                // Posted inside `ask`, so it is counted when the claim is made and not when it is
                // only described.
                AnalyticsUtils::post("award-bag", {{"SOURCE", "h2h"}, {"TYPE", "Pin"}});
                return getService<RewardServiceApi>().claimPinsEarned();
            }};
}

MissionsClaim claimOfTask(const MissionsItemData& task) {
    OpenMysteryRewardsLoadData window = missionWindow();
    // Each level may be absent; the bag then stays the special one from `missionWindow`.
    if (task.reward && task.reward->attributes && task.reward->attributes->bagType)
        window.mysteryBagType = *task.reward->attributes->bagType;
    const auto bag = std::make_shared<Game::BagReward>();  // the answer fills it, before the window opens
    window.bagReward = bag;
    // The window and this function share one bag object, so filling it here also changes what the
    // window shows. The other values are copied out of the row, which may be gone when the answer
    // comes.
    const auto ask = [bag, id = task.groupId, index = task.itemIndex, clubPoints = task.forceGuildPoints.value_or(0)] {
        return getService<AchievementServiceApi>().claimAchievementItemReward(id, index).then(
            detached([bag, clubPoints](const AchievementReward& reward) {
                *bag = reward.bagReward.value_or(Game::BagReward());
                Rewards won;
                // The bag's item comes first and is added whatever its count; only the other item
                // is checked for being empty.
                if (reward.rewardedBagItem) won.push_back(*reward.rewardedBagItem);
                if (reward.rewardedItem) addUnlessEmpty(won, *reward.rewardedItem);
                // The points are told in a notice of their own, and only if the claim has brought
                // something and the task gives the club more than 0.
                if (!won.empty() && clubPoints > 0) tellClubPoints(clubPoints);
                return won;
            }));
    };
    return {missionLock, window, ask};
}

// --- the season

struct OfRank {
    // One claimable reward of the season: its stage, and which of the rewards of that stage.
    int stage;
    SeasonReward which;
};

// Claims one reward after the other. If one fails, the player sees what has been claimed so far, and the rest
// can be claimed later.
Promise<Rewards> claimEach(const std::string& season, std::vector<OfRank> left, const Rewards& won) {
    // The end of the recursion, which is also reached at once if there was nothing to claim.
    if (left.empty()) return Promise<Rewards>::resolved(won);
    const OfRank next = left.front();
    left.erase(left.begin());
    // The next request starts only after this one has succeeded. With A, B and C, if B fails, its
    // own handler resolves with A's reward, and C is not requested. If A fails, `won` is still
    // empty and the failure is passed on to the caller.
    return getService<RewardSeasonServiceApi>()
        .claimRewardSeasonItemReward(season, next.stage, next.which == SeasonReward::Standard)
        .then(detached([season, left, won](const RewardedItem& item) {
            Rewards more = won;
            addUnlessEmpty(more, item);
            return claimEach(season, left, more);
        }))
        .catchError(detached([won](const Failure& failure) {
            return won.empty() ? Promise<Rewards>::rejected(failure) : Promise<Rewards>::resolved(won);
        }));
}

MissionsClaim claimOfRanks(const std::string& season, const std::vector<OfRank>& rewards) {
    // `ask` holds its own copies of the season's id and the list, so the claim can outlive the
    // data it was made from.
    return {seasonLock, missionWindow(), [season, rewards] { return claimEach(season, rewards, {}); }};
}

}

// A pin row has no group id or task index, so it cannot take the way of a task.
MissionsClaim claimOf(const MissionsItemData& row) { return row.isPinBagRow ? claimOfPins() : claimOfTask(row); }

MissionsClaim claimOf(const SeasonRewardsItemData& row, SeasonReward which) {
    MissionsClaim claim = claimOfRanks(row.seasonId, {{row.stageItem.stage, which}});
    const auto& reward = row.reward(which);
    if (!reward) return claim;
    // Several packs share one window; the first one decides how the bag looks.
    if (!reward->clubPackIds.empty()) claim.window.mysteryBagType = getBagTypeFromRewardId(reward->clubPackIds[0]);
    if (!reward->pinPackIds.empty()) claim.window.storeItemType = "pinPack";
    // Comes after the check for pin packs on purpose: if a reward has both, the special pins win.
    if (!reward->specialPins.empty()) claim.window.storeItemType = "specialPinPack";
    return claim;
}

// The rewards are listed stage by stage, and this is the order in which they are requested. If one
// fails, those of the earlier stages are already claimed.
MissionsClaim claimOfAll(const RewardSeasonUserData::Entry& season) {
    std::vector<OfRank> rewards;
    for (const auto& stage : season.stages)
        for (SeasonReward which : seasonRewards)
            if (stage.canClaim(which, season.boughtSeasonPass)) rewards.push_back({stage.stage, which});
    return claimOfRanks(season.seasonId, rewards);
}

}
