/*
 * Counts the entries a reward will show and lists the members of the reward records under their
 * keys. A describe method hands a Fields object one pair of key and member pointer after another,
 * so each key is tied to its member here and not to the member's name. Records built on
 * RewardAmounts pass through f.inherit first for the shared amounts. A member added to a record
 * needs its own pair here as well.
 */
#include "models/Rewards.h"

#include "engine/describe/Fields.h"

namespace Game {

// Starts from the count of the base and takes one off if there are challenge tickets. Stage
// unlocks add one however many they are, while each pack id adds one. With a base count of 3 that
// includes challenge tickets, 5 stage unlocks and 2 club packs, the result is 3 - 1 + 1 + 2 = 5.
int RewardItem::getNumberOfRewards() const {
    return countKinds() - int(sponsorshipTicketsChallenge > 0) + int(rewardSeasonStageUnlocks > 0) +
           int(clubPackIds.size() + ballPackIds.size() + pinPackIds.size());
}

// Challenge tickets stay in this count, and each entry of attributes counts as a reward of its
// own.
int RewardedItem::getNumberOfRewards() const {
    return countKinds() + int(clubCardPacks.size() + ballCardPacks.size() + pinCardPacks.size() + attributes.size());
}

// An empty list of rewards gives false.
bool BagRewardPreview::hasCoins() const {
    return std::ranges::any_of(rewards, [](auto& reward) { return reward.coins > 0; });
}

void RewardItem::MetaData::describe(Fields<MetaData>& f) {
    f("virtualRange", &MetaData::virtualRange), f("premiumRange", &MetaData::premiumRange),
        f("ballChance", &MetaData::ballChance), f("virtualAmount", &MetaData::virtualAmount),
        f("premiumAmount", &MetaData::premiumAmount), f("bagImage", &MetaData::bagImage),
        f("bagType", &MetaData::bagType);
}

void RewardItem::describe(Fields<RewardItem>& f) {
    using T = RewardItem;
    f("id", &T::id), f.inherit<RewardAmounts>(), f("clubPackIds", &T::clubPackIds), f("ballPackIds", &T::ballPackIds),
        f("pinPackIds", &T::pinPackIds), f("unlocks", &T::unlocks), f("metadata", &T::metadata),
        f("rewardSeasonStageUnlocks", &T::rewardSeasonStageUnlocks), f("ticketCapacity", &T::ticketCapacity);
}

void RewardedItem::describe(Fields<RewardedItem>& f) {
    using T = RewardedItem;
    // clubSeasonPoints is inherited from RewardAmounts, yet it is named here beside the inherit
    // call.
    f("id", &T::id), f.inherit<RewardAmounts>(), f("clubSeasonPoints", &T::clubSeasonPoints),
        f("clubCardPacks", &T::clubCardPacks), f("ballCardPacks", &T::ballCardPacks),
        f("pinCardPacks", &T::pinCardPacks), f("attributes", &T::attributes);
}

void RewardInstance::describe(Fields<RewardInstance>& f) {
    using T = RewardInstance;
    f("id", &T::id), f.inherit<RewardAmounts>(), f("trophies", &T::trophies), f("practiceTickets", &T::practiceTickets),
        f("clubCardPacks", &T::clubCardPacks), f("ballCardPacks", &T::ballCardPacks),
        f("pinCardPacks", &T::pinCardPacks), f("attributes", &T::attributes);
}

void MysteryBagDistribution::describe(Fields<MysteryBagDistribution>& f) {
    using T = MysteryBagDistribution;
    f("id", &T::id), f("bagType", &T::bagType), f("tier", &T::tier), f("numCommon", &T::numCommon),
        f("numRare", &T::numRare), f("numEpic", &T::numEpic);
}

void BagRewardPreview::RewardDefn::describe(Fields<RewardDefn>& f) {
    using T = RewardDefn;
    f("maxRank", &T::maxRank), f("coins", &T::coins), f("premium", &T::premium), f("clubDefn", &T::clubDefn),
        f("clubMulti", &T::clubMulti), f("ballDefn", &T::ballDefn), f("pinDefn", &T::pinDefn),
        f("masteryPins", &T::masteryPins), f("specialPins", &T::specialPins);
}

void ProgressiveRewardTrack::describe(Fields<ProgressiveRewardTrack>& f) {
    using T = ProgressiveRewardTrack;
    f("id", &T::id), f("requirements", &T::requirements), f("rewardIds", &T::rewardIds);
}

}
