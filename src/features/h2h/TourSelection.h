#pragma once
#include <functional>
#include <memory>

#include "models/CourseConfig.h"
#include "ui/views/Window.h"

namespace Game {

// The choice of a tour. Without this record it leads to the search for an opponent.
struct TourSelectionData {
    // Called once the player has chosen a tour and can pay for it.
    std::function<void(std::shared_ptr<const H2HConfigItem> tour, CurrencyType currency, bool usingMasteryPin)>
        onItemSelected;
    bool isFriendTourSelection = false;  // only tours on which friends can be challenged
};
inline constexpr Window<OrNone<TourSelectionData>> tourSelectionScreen{
    "Blueprints/Screens/TourSelection/TourSelectionScreen", LayerType::Screen};

}
