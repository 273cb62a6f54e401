#pragma once
#include "models/Rewards.h"
#include "ui/views/Window.h"

namespace Game {

// Sells the pass of the present season.
struct SeasonPassLoadData {
    enum class Offers { Pass, PassWithRanks, Both } type = Offers::Both;
};
inline constexpr Window<SeasonPassLoadData> missionsPurchasePassModal{
    "Blueprints/Screens/Missions/MissionsPurchasePassModal"};

// Sells the next rank, and shows its rewards.
struct PassRankLoadData {
    bool hasPremiumPass = false;
    std::optional<RewardItem> free, paid;
    std::string seasonId;
    int stage = 0;
    CurrencyPrice currencyPrice;
    Instant expireTime{};
};
inline constexpr Window<PassRankLoadData> missionsPurchasePassRankModal{
    "Blueprints/Screens/Missions/MissionsPurchasePassRankModal"};

}
