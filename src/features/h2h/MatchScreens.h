#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "models/CourseConfig.h"
#include "models/GlobalGameData.h"
#include "ui/views/Window.h"

// The screens of matches that other features know, too.
namespace Game {

// The search for an opponent. The fee is taken when there is one.
struct VersusData {
    std::shared_ptr<const H2HConfigItem> tour;
    CurrencyType currency = CurrencyType::Virtual;
    std::string rematchMatchId;  // of a rematch that has been made already: nobody is searched
    std::string userLobbyId;     // of a friend's lobby
    bool usingMasteryPin = false;
};
inline constexpr Window<VersusData> loadingVsMatch{"Blueprints/Screens/Gameplay/LoadingVsMatch", LayerType::Screen};

// The choice of a tour. Without this record it leads to the search for an opponent.
struct TourSelectionData {
    // Called once the player has chosen a tour and can pay for it.
    std::function<void(std::shared_ptr<const H2HConfigItem> tour, CurrencyType currency, bool usingMasteryPin)>
        onItemSelected;
    bool isFriendTourSelection = false;  // only tours on which friends can be challenged
};
inline constexpr Window<OrNone<TourSelectionData>> tourSelectionScreen{
    "Blueprints/Screens/TourSelection/TourSelectionScreen", LayerType::Screen};

inline constexpr Window<struct MatchResultsData> matchResultsScreen{"Blueprints/Screens/Gameplay/MatchResultsScreen",
                                                                    LayerType::Screen};
inline constexpr Window<> h2hSimultaneousGameMode{"Blueprints/Screens/Gameplay/H2HSimultaneousGameMode",
                                                  LayerType::Gameplay};

inline std::string tourLogoOf(const H2HConfigItem& tour) {
    std::string name = tour.getName();
    std::ranges::replace(name, ' ', '_');
    return "Images/regions/tourLogo_" + name;
}

}
