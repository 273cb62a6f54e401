#pragma once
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

}
