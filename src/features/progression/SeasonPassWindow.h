#pragma once
#include "ui/views/Window.h"

namespace Game {

// Sells the pass of the present season.
struct SeasonPassLoadData {
    enum class Offers { Pass, PassWithRanks, Both } type = Offers::Both;
};
inline constexpr Window<SeasonPassLoadData> missionsPurchasePassModal{
    "Blueprints/Screens/Missions/MissionsPurchasePassModal"};

}
