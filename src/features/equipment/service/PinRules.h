#pragma once
#include "models/GlobalGameData.h"
#include "models/Pins.h"

namespace Game {

// Why a pin may not be worn beside others.
enum class PinClash {
    None,
    BallStat,  // another one raises the same of the ball, or one of them raises all of it
    ClubStat,  // likewise of the clubs
    Group      // another one of its kind
};
PinClash clashOf(const PinProgressionItem& pin, const std::vector<std::shared_ptr<PinProgressionItem>>& worn);

// The id of the league's division that opens a place on the bag; none for the first place, which is always open.
std::optional<int> divisionThatOpens(const GlobalGameData& gameData, int place);

}
