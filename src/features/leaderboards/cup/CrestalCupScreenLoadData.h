/*
 * Carries what the trophy room needs to open: whose cups, and which part comes first, the whole
 * cup by default.
 */
#pragma once
#include <string>

#include "models/GameDataVocabulary.h"
#include "ui/views/Window.h"

namespace Game {

struct CrestalCupScreenLoadData {
    std::string userId;  // whose cups are shown
    CrestalCupType startOnView = CrestalCupType::OVERALL;
};
inline constexpr Window<CrestalCupScreenLoadData> crestalCupTrophyScreen{
    "Blueprints/Screens/CrestalCup/ZCTrophyRoomScreen", LayerType::Screen};

}
