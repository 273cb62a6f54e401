#pragma once
#include <functional>
#include <memory>

#include "models/CourseConfig.h"

namespace Game {

// With which the choice of a tour opens (BlueprintPaths::TourSelectionScreen). Without it, the search for an opponent
// follows.
struct TourSelectionData {
    // Once the player has chosen, and can pay.
    std::function<void(std::shared_ptr<const H2HConfigItem> tour, CurrencyType currency, bool usingMasteryPin)>
        onItemSelected;
    bool isFriendTourSelection = false;  // only tours on which friends can be challenged
};

}
