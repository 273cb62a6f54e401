/*
 * Folds rewards into one total and counts the separate entries in it. Both the sum and the counts
 * start from an empty reward and add one element at a time with aggregateRewardedItem, so they
 * follow the same merging rules. That function leaves plain amounts to the type's own += and then
 * merges the packs by id or by card. The search for an unclaimed challenge reward stands apart and
 * changes nothing.
 */
#include "features/store/RewardSums.h"

namespace Game {

namespace {

// Keeps the order in which ids first appear: {a, b} and {b, c} give {a, b, c}.
void addIds(std::vector<std::string>& ids, const std::vector<std::string>& more) {
    for (auto& id : more)
        if (!std::ranges::count(ids, id)) ids.push_back(id);
}

// The member pointer idOf serves both to read the key and as the projection for the search. Three
// cards of one club and two more of it become one pack of five.
template <class Pack>
void addCards(std::vector<Pack>& packs, const std::vector<Pack>& more, auto Pack::*idOf) {
    for (auto& pack : more) {
        auto same = std::ranges::find(packs, pack.*idOf, idOf);
        if (same == packs.end())
            packs.push_back(pack);
        else
            same->count += pack.count;
    }
}

template <class Item>
int linesOf(const std::vector<Item>& items) {
    Item total;
    for (auto& item : items) aggregateRewardedItem(total, item);
    return total.getNumberOfRewards();
}

}

void aggregateRewardedItem(RewardItem& aggregated, const RewardItem& item) {
    // Put back after +=, so the total keeps the mastery pins it had, whatever the item holds.
    const std::int64_t masteryPins = aggregated.masteryPins;
    aggregated += item;
    aggregated.masteryPins = masteryPins;
    addIds(aggregated.clubPackIds, item.clubPackIds);
    addIds(aggregated.ballPackIds, item.ballPackIds);
    addIds(aggregated.pinPackIds, item.pinPackIds);
}

void aggregateRewardedItem(RewardedItem& aggregated, const RewardedItem& item) {
    aggregated += item;
    addCards(aggregated.clubCardPacks, item.clubCardPacks, &ClubCardPack::club);
    addCards(aggregated.ballCardPacks, item.ballCardPacks, &BallCardPack::ball);
    addCards(aggregated.pinCardPacks, item.pinCardPacks, &PinCardPack::pin);
}

RewardedItem sumOf(const std::vector<RewardedItem>& items) {
    RewardedItem all;
    for (auto& item : items) aggregateRewardedItem(all, item);
    return all;
}

int getNumberOfRewards(const std::vector<RewardItem>& rewardItems) { return linesOf(rewardItems); }
int getNumberOfRewarded(const std::vector<RewardedItem>& rewardedItems) { return linesOf(rewardedItems); }

bool challengeHasUnclaimedReward(const User& user, const std::string& challengeId) {
    return std::ranges::any_of(user.rewards->rewardsToClaim, [&](auto& grant) {
        // Grants of other classes give null here and are passed over.
        auto* challenge = dynamic_cast<const ChallengeRewardGrant*>(grant.get());
        return challenge && challenge->challengeRewardDefn.challengeId == challengeId;
    });
}

}
