#pragma once
#include <string>

#include "models/GameDataVocabulary.h"

namespace Game {

// What BlueprintPaths::CrestalCupTrophyScreen opens with.
struct CrestalCupScreenLoadData {
    std::string userId;  // whose cups are shown
    CrestalCupType startOnView = CrestalCupType::OVERALL;
};

}
