#pragma once
#include "ui/views/Window.h"

namespace Game {

// The screens of matches that other features know, too. What they open with is known to matches alone.
inline constexpr Window<struct VersusData> loadingVsMatch{"Blueprints/Screens/Gameplay/LoadingVsMatch",
                                                          LayerType::Screen};
inline constexpr Window<struct MatchResultsData> matchResultsScreen{"Blueprints/Screens/Gameplay/MatchResultsScreen",
                                                                    LayerType::Screen};
inline constexpr Window<> h2hSimultaneousGameMode{"Blueprints/Screens/Gameplay/H2HSimultaneousGameMode",
                                                  LayerType::Gameplay};

}
