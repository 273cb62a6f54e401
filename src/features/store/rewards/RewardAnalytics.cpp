#include "features/store/rewards/RewardAnalytics.h"

#include "core/AnalyticsServiceApi.h"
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
    const Line amounts[] = {
        {"currency", "VIRTUAL_CURRENCY", reward.virtualCoins},
        {"currency", "PREMIUM_CURRENCY", reward.premium},
        {"luckyShots", "LUCKY_SHOTS", reward.luckyShots},
        {"luckyPutts", "LUCKY_PUTTS", reward.miniGolfShots},
        {"rewardSeasonPoints", "REWARD_SEASON_POINTS", reward.rewardSeasonPoints},
        {"clubSeasonPoints", "REWARD_CLUB_SEASON_POINTS", reward.clubSeasonPoints},
        {"sponsorshipTicketsH2H", "SPONSORSHIP_TICKETS_H2H", reward.sponsorshipTicketsH2H},
        {"sponsorshipTicketsBattle", "SPONSORSHIP_TICKETS_BATTLE", reward.sponsorshipTicketsBattle},
        {"sponsorshipTicketsTournament", "SPONSORSHIP_TICKETS_TOURNAMENT", reward.sponsorshipTicketsTournament},
        {"sponsorshipTicketsChallenge", "SPONSORSHIP_TICKETS_CHALLENGE", reward.sponsorshipTicketsChallenge},
        {"masteryPins", std::string(enumText(masteryPinTier())), reward.masteryPins},
    };
    for (auto& line : amounts)
        if (line.amount > 0) lines.push_back(line);
    return lines;
}

}

void tellClaimedRewards(const OpenMysteryRewardsLoadData& bag, const RewardedItem& reward) {
    std::string type = bag.mysteryBagType ? std::string(enumText(*bag.mysteryBagType)) : "N/A";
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
    std::string place = bag.locationOpened;
    for (char& letter : place) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    if (place != "tournament" && place != "battle" && place != "lucky-shot") return;
    std::string type = "N/A";
    if (bag.mysteryBagType) {
        type = enumText(*bag.mysteryBagType);
        type[0] = char(std::toupper(static_cast<unsigned char>(type[0])));
    }
    AnalyticsUtils::post("award-bag", {{"SOURCE", bag.locationOpened}, {"TYPE", type}});
}

}
