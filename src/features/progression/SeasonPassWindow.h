#pragma once
#include "ui/views/Window.h"

namespace Game {

// What the window at missionsPurchasePassModal opens with. The window sells the pass of
// the present season.
struct SeasonPassLoadData {
    enum class Offers { Pass, PassWithRanks, Both } type = Offers::Both;
};
inline constexpr Window<SeasonPassLoadData> missionsPurchasePassModal{
    "Blueprints/Screens/Missions/MissionsPurchasePassModal"};

}
