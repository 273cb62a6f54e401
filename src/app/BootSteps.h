#pragma once
#include "ui/views/FlowManager.h"

namespace Game {

// What features bring to the start of the game, once the player is signed in (FeatureStart.h). The flow manager takes
// one step after the other.
struct BootSteps {
    using GameMode = std::optional<FlowManager::GameModeLaunchData>;
    struct Step {
        std::string name;  // for the log, when it fails
        std::function<Promise<>()> run;
        // Then a NonFatalException says that the player is on his way to another place, and no menu opens.
        bool maySendElsewhere = false;
    };

    // Each finds out whether the player has left a match that goes on, and gives the mode to play it in.
    std::vector<std::function<Promise<GameMode>()>> activeMatches;
    // The match of a player who has only seen the tutorial.
    std::function<Promise<FlowManager::GameModeLaunchData>()> firstMatch;
    std::vector<Step> beforeTheMenu;                   // those that may send him elsewhere come last
    std::vector<std::function<void()>> behindTheMenu;  // notifications during the game
};

}
