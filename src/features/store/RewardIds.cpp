/*
 * Finds the parts of dotted ids by searching for fixed marks, and builds two kinds of id. Odd ids
 * do not fail; each reader has a value to fall back on. For ids of the highest tier the tour comes
 * from the player's progress, so the same id can give another number later.
 */
#include "features/store/RewardIds.h"

#include <charconv>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/PlainText.h"
#include "features/equipment/PinServiceApi.h"
#include "features/h2h/H2HServiceApi.h"

namespace Game {

static constexpr std::string_view highestTier = ".highest-unlocked-tier.";

bool isHighestTierReward(const std::string& id) { return id.find(highestTier) != id.npos; }

BagType getBagTypeFromRewardId(const std::string& rewardId) {
    // Without a dot, `rfind` gives npos, and adding 1 wraps to 0: the whole id is taken.
    const std::string last = rewardId.substr(rewardId.rfind('.') + 1);
    const auto number = readNumber<int>(last);
    // A number is turned into its name first, so both spellings pass through the same lookup.
    return enumValue<BagType>(number ? enumText(BagType(*number)) : last).value_or(BagType::special);
}

int getTourFromRewardId(const std::string& rewardId) {
    if (isHighestTierReward(rewardId)) {
        return getService<H2HServiceApi>().getHighestTourUnlocked(player());
    }
    constexpr std::string_view tier = "tier-";
    const std::size_t found = rewardId.rfind(tier);
    if (found == rewardId.npos) return 0;
    // For "reward.store.clubPack.tier-3.gold" this cuts out "3". If the id stopped after "tier-3",
    // no dot would follow, and the result would be -1.
    const std::size_t number = found + tier.size(), end = rewardId.find('.', number);
    if (end == rewardId.npos) return -1;
    return readNumber<int>(rewardId.substr(number, end - number)).value_or(0);
}

std::string pinBagId(BagType type, int tour) {
    return "pin." + std::string(enumText(type)) + ".tier." + std::to_string(tour);
}

SpecialPin getSpecialPinFromStoreId(const std::string& storeId) {
    constexpr std::string_view pack = "specialPinPack.";
    // Without the mark, the search begins at 0 and the first part of the id is looked up. If no
    // dot follows the name, `substr` stops at the end of the id.
    const std::size_t found = storeId.find(pack), begin = found == storeId.npos ? 0 : found + pack.size();
    const std::string_view name = std::string_view(storeId).substr(begin, storeId.find('.', begin) - begin);
    return PinServiceApi::getSpecialPinOfStoreId(name).value_or(SpecialPin::PRACTICE_PIN);
}

std::string tokenItemId(std::string_view begins, float price) {
    char digits[64];  // a float has at most 39 before the point
    // Without a precision, `to_chars` writes the fewest digits that read back as the same float:
    // 0.99f becomes "0.99".
    const auto end = std::to_chars(std::begin(digits), std::end(digits), price, std::chars_format::fixed).ptr;
    return std::string(begins) + std::string(digits, end);
}

}
