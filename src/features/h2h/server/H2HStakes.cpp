/*
 * Prices entry into a match and settles the bag, coins and pin that go with a win. feeOf computes
 * an amount and takes nothing, while addPrizes records its decisions in two places: `defn` for the
 * results and `reward` for what is handed over, so the two must agree.
 */
#include "features/h2h/server/H2HStakes.h"

#include "features/h2h/service/BagInstead.h"
#include "features/progression/server/SeasonTrack.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents) {
    const int coins = entryFor(opponents, {tour.coinCost, tour.friendChallengeCoinCost, 0});
    if (currency == CurrencyType::Virtual) return CurrencyPrice{float(coins), currency};
    if (currency == CurrencyType::SponsorshipTicketsH2H) return CurrencyPrice{float(tour.sponsorshipCost), currency};
    return std::nullopt;
}

// Most bags are plain ones.
static BagType bagOf(Random& chance) {
    // With an even draw from 0 to 1 this gives 70% bronze, 23% silver, 6% gold and 1% platinum;
    // 0.95, for instance, is gold.
    const float draw = chance.unit();
    if (draw < 0.7f) return BagType::bronze;
    if (draw < 0.93f) return BagType::silver;
    return draw < 0.99f ? BagType::gold : BagType::platinum;
}

void addPrizes(ServerCall& call, int tour, bool isFirstMatch, h2HRewardsDefn& defn, Reward& reward) {
    defn.mysteryBagType = isFirstMatch ? BagType::bronze : bagOf(call.server.random);
    const bool hasSlot = freeBagSlots(call) > 0;
    defn.mysteryBagAwardType =
        hasSlot ? h2HRewardsDefn::MysteryBagAwardType::AWARDED : h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
    if (hasSlot)
        reward.wonBags.push_back({.type = defn.mysteryBagType, .tour = tour});
    else
        reward.things.virtualCoins += coinsInsteadOfBag(*gameDataOf(call.server).h2hConfig.at(tour));
    if (isFirstMatch) return;  // new players have not been told of the chest yet
    // Stays 1 even when the pins already fill the chest; pinAwardType then tells that none was
    // added.
    defn.pins = 1;
    const bool hasRoom = call.player.get<User>().numberOfPinsEarned < pinsForChest(call);
    defn.pinAwardType = hasRoom ? h2HRewardsDefn::PinAwardType::AWARDED : h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
    if (hasRoom) reward.pinsEarned = defn.pins;
}

}
