/*
 * Reports opened bags to analytics. linesOf() flattens a reward into rows of type, item and
 * amount, and tellClaimedRewards() posts one event for each row, with the details of the bag
 * repeated in it. tellAwardedBag() posts a single event for the bag itself, for three places only.
 */
#include "features/store/rewards/RewardAnalytics.h"

#include "core/AnalyticsServiceApi.h"
#include "core/text/PlayerText.h"
#include "engine/text/PlainText.h"
#include "features/store/rewards/RevealedReward.h"

namespace Game {

namespace {

struct Line {
    const char* type;
    std::string item;
    std::int64_t amount;
};

std::vector<Line> linesOf(const RewardedItem& reward) {
    std::vector<Line> lines;
    for (auto& pack : reward.ballCardPacks) lines.push_back({"ball", pack.ball, pack.count});
    for (auto& pack : reward.clubCardPacks) lines.push_back({"club", pack.club, pack.count});
    for (auto& pack : reward.pinCardPacks) lines.push_back({"pin", pack.pin, pack.count});
    for (auto& [pin, count] : reward.specialPins) lines.push_back({"specialPin", std::string(enumText(pin)), count});
    // Currencies without an amount give no line. For mastery pins the item is the player's tier at
    // the time of the report, since the table has no fixed name for it.
    for (auto& each : currencies())
        if (const std::int64_t amount = reward.*each.amount; amount > 0)
            lines.push_back(
                {each.reportType,
                 each.type == CurrencyType::MasteryPins ? std::string(enumText(masteryPinTier())) : each.reportItem,
                 amount});
    return lines;
}

}

// The reward is passed apart from the bag so that a caller can report a sum of several rewards, as
// PrizeRow does. An empty reward posts nothing.
void tellClaimedRewards(const OpenMysteryRewardsLoadData& bag, const RewardedItem& reward) {
    std::string type = bag.mysteryBagType ? std::string(enumText(*bag.mysteryBagType)) : "N/A";
    // Special bags share one type, so the id of the reward is added to tell them apart, as in
    // "special - abc".
    if (bag.mysteryBagType == BagType::special) type += " - " + reward.id;
    for (auto& line : linesOf(reward))
        AnalyticsUtils::post("claim-bag-rewards", {{"BAG_TYPE", type},
                                                   {"REWARD_TYPE", line.type},
                                                   {"REWARD_ITEM", line.item},
                                                   {"REWARD_AMOUNT", line.amount},
                                                   {"LOCATION_OPENED", bag.locationOpened},
                                                   {"SOURCE", bag.rewardSource}});
}

void tellAwardedBag(const OpenMysteryRewardsLoadData& bag) {
    // Lower case serves the comparison alone; the event carries the place as it was written.
    const std::string place = inLowerCase(bag.locationOpened);
    if (place != "tournament" && place != "battle" && place != "lucky-shot") return;
    const std::string type = bag.mysteryBagType ? ToUpperCaseFirstChar(enumText(*bag.mysteryBagType)) : "N/A";
    AnalyticsUtils::post("award-bag", {{"SOURCE", bag.locationOpened}, {"TYPE", type}});
}

}
