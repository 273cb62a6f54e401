/*
 * Merges the changes sent along by the server into the user's records and lists the keys under
 * which those changes arrive. Most parts overwrite the old value, but tutorial stages, tour
 * entries and grants are added to what is there. A new store has to be in place before the
 * purchase counts are written into it. Grants that are already waiting are skipped, so the same
 * data can be applied twice without doubling a reward.
 */
#include "models/SidebandData.h"

#include "engine/describe/Fields.h"
#include "models/FeatureRecords.h"

namespace Game {

std::vector<std::shared_ptr<RewardGrant>> applySideband(User& user, const SidebandData& sideband) {
    // Copied, so that everybody who holds the wallet sees it.
    if (sideband.globalProgress) *user.globalProgress = *sideband.globalProgress;
    if (sideband.pinsEarned) user.numberOfPinsEarned = *sideband.pinsEarned;
    // Stages are only added, never taken away, and a set ignores those it already has.
    if (sideband.updatedFtueStages)
        user.ftueStages.insert(sideband.updatedFtueStages->begin(), sideband.updatedFtueStages->end());
    // Assigned without unwrapping, because the user's own value can be empty too. The check keeps
    // a missing part from clearing it.
    if (sideband.targetedAdsConsentState) user.targetedAdsConsentState = sideband.targetedAdsConsentState;
    if (sideband.bannerAdsDisabled) user.bannerAdsDisabled = sideband.bannerAdsDisabled;
    if (sideband.forcingFtueMatchId) user.forcingFtueMatchId = *sideband.forcingFtueMatchId;
    // Each entry replaces the one of the same tour, and other tours stay as they are. h2hUserData
    // must exist by now.
    if (sideband.updatedTourEntries)
        for (auto& entry : *sideband.updatedTourEntries) user.h2hUserData->entries[entry.tour] = entry;
    // Has to come before the two lines below, which write into the store. If they ran first, their
    // counts would land in the old store and be lost with it. Without a new store, user.store must
    // already exist when counts arrive.
    if (sideband.store) user.store = sideband.store;
    if (sideband.storeItemsPurchased) user.store->itemsPurchased = *sideband.storeItemsPurchased;
    if (sideband.dailyClubsPurchased) user.store->dailyClubsPurchased = *sideband.dailyClubsPurchased;

    std::vector<std::shared_ptr<RewardGrant>> added;
    // Returns before user.rewards is touched, so that record is needed only if grants or bonuses
    // have come.
    if (!sideband.rewardsAdded && !sideband.passiveBonuses) return added;
    if (sideband.passiveBonuses) user.rewards->passiveBonuses = *sideband.passiveBonuses;
    // With bonuses alone the list is empty and the loop does nothing.
    for (auto& grant : sideband.rewardsAdded.value_or(std::vector<std::shared_ptr<RewardGrant>>())) {
        auto& waiting = user.rewards->rewardsToClaim;
        // Checks the growing list, so duplicates within one message are dropped too. If grant A is
        // waiting and A, B, B arrive, only the first B is added and returned.
        if (std::ranges::any_of(waiting, [&](auto& known) { return known->grantId == grant->grantId; })) continue;
        waiting.push_back(grant);
        // The caller gets the same objects that are now waiting, not copies.
        added.push_back(grant);
    }
    return added;
}

void SidebandData::describe(Fields<SidebandData>& f) {
    using S = SidebandData;
    // The key updatedStoreItems fills the wrapper, since the list is nested one level deeper.
    // afterRead then copies the inner list to the member of that name, which therefore has no key
    // of its own.
    f("pinsEarned", &S::pinsEarned), f("notificationData", &S::notificationData),
        f("updatedFtueStages", &S::updatedFtueStages), f("updatedPromoCodeEntries", &S::updatedPromoCodeEntries),
        f("removedActivePromotionalContestIds", &S::removedActivePromotionalContestIds),
        f("rewardsAdded", &S::rewardsAdded), f("passiveBonuses", &S::passiveBonuses),
        f("updatedInventoryClubs", &S::updatedInventoryClubs), f("updatedInventoryBalls", &S::updatedInventoryBalls),
        f("inventoryPins", &S::inventoryPins), f("specialPins", &S::specialPins),
        f("updatedSelectedBallIds", &S::updatedSelectedBallIds), f("updatedSelectedPinIds", &S::updatedSelectedPinIds),
        f("selectedClubIds", &S::selectedClubIds), f("updatedTourEntries", &S::updatedTourEntries),
        f("storeItemsPurchased", &S::storeItemsPurchased), f("updatedStoreItems", &S::storeItemWrapper),
        f("dailyClubsPurchased", &S::dailyClubsPurchased), f("updatedLeaderboardEntry", &S::updatedLeaderboardEntry),
        f("messagingUserState", &S::messagingUserState),
        f("updatedFriendChallengeStats", &S::updatedFriendChallengeStats),
        f("bannerAdsDisabled", &S::bannerAdsDisabled), f("forcingFtueMatchId", &S::forcingFtueMatchId);
    // The records inherited from PlayerRecords add themselves. A record may pass a second name if
    // its key in the message differs from its usual one, and without it the usual name is used.
    eachRecord([&f](std::string_view name, auto record, std::string_view sent = {}) {
        f(sent.empty() ? name : sent, record);
    });
}

}
