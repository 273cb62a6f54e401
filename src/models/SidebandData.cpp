#include "models/SidebandData.h"

#include "engine/describe/Fields.h"
#include "models/FeatureRecords.h"

namespace Game {

std::vector<std::shared_ptr<RewardGrant>> applySideband(User& user, const SidebandData& sideband) {
    if (sideband.globalProgress) {
        if (!user.globalProgress) user.globalProgress = std::make_shared<GlobalProgress>();
        *user.globalProgress = *sideband.globalProgress;  // copied, so that everybody who holds the wallet sees it
    }
    if (sideband.pinsEarned) user.numberOfPinsEarned = *sideband.pinsEarned;
    if (sideband.updatedFtueStages)
        user.ftueStages.insert(sideband.updatedFtueStages->begin(), sideband.updatedFtueStages->end());
    if (sideband.targetedAdsConsentState) user.targetedAdsConsentState = sideband.targetedAdsConsentState;
    if (sideband.bannerAdsDisabled) user.bannerAdsDisabled = sideband.bannerAdsDisabled;
    if (sideband.forcingFtueMatchId) user.forcingFtueMatchId = *sideband.forcingFtueMatchId;
    if (sideband.updatedTourEntries && user.h2hUserData)
        for (auto& entry : *sideband.updatedTourEntries) user.h2hUserData->entries[entry.tour] = entry;
    if (sideband.store) user.store = sideband.store;
    if (user.store && sideband.storeItemsPurchased) user.store->itemsPurchased = *sideband.storeItemsPurchased;
    if (user.store && sideband.dailyClubsPurchased) user.store->dailyClubsPurchased = *sideband.dailyClubsPurchased;

    std::vector<std::shared_ptr<RewardGrant>> added;
    if (!sideband.rewardsAdded && !sideband.passiveBonuses) return added;
    if (!user.rewards) user.rewards = std::make_shared<Rewards>();
    if (sideband.passiveBonuses) user.rewards->passiveBonuses = *sideband.passiveBonuses;
    for (auto& grant : sideband.rewardsAdded.value_or(std::vector<std::shared_ptr<RewardGrant>>())) {
        auto& waiting = user.rewards->rewardsToClaim;
        if (std::ranges::any_of(waiting, [&](auto& known) { return known->grantId == grant->grantId; })) continue;
        waiting.push_back(grant);
        added.push_back(grant);
    }
    return added;
}

void LeaderboardSidebandData::describe(Fields<LeaderboardSidebandData>& f) {
    f("userEntry", &LeaderboardSidebandData::userEntry), f("totalEntries", &LeaderboardSidebandData::totalEntries);
}
void StoreItemWrapper::describe(Fields<StoreItemWrapper>& f) {
    f("updatedStoreItems", &StoreItemWrapper::updatedStoreItems);
}

void SidebandData::describe(Fields<SidebandData>& f) {
    using S = SidebandData;
    f("globalProgress", &S::globalProgress), f("pinsEarned", &S::pinsEarned),
        f("notificationData", &S::notificationData);
    f("updatedFtueStages", &S::updatedFtueStages), f("updatedPromoCodeEntries", &S::updatedPromoCodeEntries);
    f("removedActivePromotionalContestIds", &S::removedActivePromotionalContestIds),
        f("rewardsAdded", &S::rewardsAdded);
    f("passiveBonuses", &S::passiveBonuses), f("referralUserData", &S::referralUserData),
        f("mysteryBoxUserData", &S::mysteryBoxUserData);
    f("updatedInventoryClubs", &S::updatedInventoryClubs), f("updatedInventoryBalls", &S::updatedInventoryBalls),
        f("inventoryPins", &S::inventoryPins);
    f("specialPins", &S::specialPins), f("updatedSelectedBallIds", &S::updatedSelectedBallIds),
        f("updatedSelectedPinIds", &S::updatedSelectedPinIds);
    f("selectedClubIds", &S::selectedClubIds), f("updatedTourEntries", &S::updatedTourEntries),
        f("storeItemsPurchased", &S::storeItemsPurchased);
    f("updatedStoreItems", &S::storeItemWrapper), f("store", &S::store),
        f("dailyClubsPurchased", &S::dailyClubsPurchased);
    f("leagueUserData", &S::leagueUserData), f("updatedLeaderboardEntry", &S::updatedLeaderboardEntry),
        f("giftUserData", &S::giftUserData);
    f("tournamentUserData", &S::tournamentUserData), f("battleUserData", &S::battleUserData),
        f("matchUserData", &S::matchUserData);
    f("h2hUserData", &S::h2hUserData), f("messagingUserState", &S::messagingUserState),
        f("luckyShotUserData", &S::luckyShotUserData);
    f("updatedFriendChallengeStats", &S::updatedFriendChallengeStats), f("achievements", &S::achievements),
        f("rewardSeason", &S::rewardSeason);
    f("crestalCupUserData", &S::crestalCupUserData), f("targetedAdsConsentState", &S::targetedAdsConsentState);
    f("bannerAdsDisabled", &S::bannerAdsDisabled), f("guild", &S::guildUserData),
        f("courseMastery", &S::courseMasteryData);
    f("messages", &S::userMessageData), f("watchAndEarnUserData", &S::watchAndEarnUserData),
        f("challenge", &S::challenge);
    f("forcingFtueMatchId", &S::forcingFtueMatchId), f("qSchool", &S::qSchool), f("miniGames", &S::miniGamesUserData);
}

}
