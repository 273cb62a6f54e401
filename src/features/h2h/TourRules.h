#pragma once
#include <algorithm>
#include <map>

#include "engine/text/PlainText.h"
#include "models/CourseConfig.h"
#include "models/GlobalGameData.h"
#include "models/RewardGrants.h"
#include "models/User.h"

// Rules of the tours, which both the client and the server follow.
namespace Game {

// The matches after which a tour opens whatever the player has won; none if only trophies open it.
inline std::optional<int> matchesForTour(const GlobalGameData& gameData, const H2HConfigItem& tour) {
    constexpr int second = 2;
    return tour.tour == second ? readNumber<int>(gameData.getSetting("matchesForSecondTour").value_or(""))
                               : std::nullopt;
}
// A tour opens at its trophies. The second one opens after some matches at the latest, so that who loses sees other
// holes, too.
inline bool opensTour(const GlobalGameData& gameData, const H2HConfigItem& tour, int maxTrophies, int matches) {
    if (maxTrophies >= tour.trophiesRequiredToUnlock) return true;
    const auto enough = matchesForTour(gameData, tour);
    return enough && matches >= *enough;
}
inline bool isTourOpen(const GlobalGameData& gameData, const H2HConfigItem& tour, const User& user) {
    const auto& standing = user.h2hUserData;
    return standing ? opensTour(gameData, tour, standing->getTotalMaxTrophies(),
                                standing->getTotalWins() + standing->getTotalLosses())
                    : opensTour(gameData, tour, 0, 0);
}

// The highest tour on which a player has played; matches far below it bring nothing to the player's club. `played` has a
// row for each such tour. Trophies that just suffice for a tour don't count it yet.
int highestTourPlayed(const GlobalGameData& gameData, int maxTrophies, const auto& played) {
    int highest = 1;
    for (auto& [tour, row] : played) {
        const auto* config = gameData.h2hConfig.get(tour);
        if (config && maxTrophies > (*config)->trophiesRequiredToUnlock) highest = std::max(highest, tour);
    }
    return highest;
}
inline int highestTourPlayed(const GlobalGameData& gameData, const User& user) {
    const auto& standing = user.h2hUserData;
    return standing ? highestTourPlayed(gameData, standing->getTotalMaxTrophies(), standing->entries) : 1;
}

// The open tour on which the flag stands, by the tours' numbers and fees: the highest that the player can pay three
// times, so that two lost matches do not end the evening. If there is none, the first.
inline int offeredTour(const std::map<int, int>& fees, std::int64_t coins) {
    constexpr int feesAtHand = 3;
    int offered = fees.empty() ? 0 : fees.begin()->first;
    for (auto& [tour, fee] : fees)
        if (std::int64_t(fee) * feesAtHand <= coins) offered = tour;
    return offered;
}

// The coins that the winner of a match gets when there is no slot left for the bag. A bag holds about a fee in coins,
// and cards. With less than half of the fee, other modes would pay more than twice as much.
inline int coinsInsteadOfBag(const H2HConfigItem& tour) { return tour.coinCost * 3 / 5; }

// What a match has paid besides, with all that pins have added.
inline int coinsWithoutBag(const H2HMatchRewardGrant& grant, const H2HConfigItem& tour) {
    using Award = h2HRewardsDefn::MysteryBagAwardType;
    const bool isBagPaidOut = grant.h2HRewardsDefn.mysteryBagAwardType == Award::NONE_MAXED_OUT;
    return grant.rewardItem.virtualCoins - (isBagPaidOut ? coinsInsteadOfBag(tour) : 0);
}

}
