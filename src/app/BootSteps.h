#pragma once
#include "ui/views/FlowManager.h"

namespace Game {

// What features add to the start of the game, for the time when the player is signed in (FeatureStart.h). The flow
// manager runs one step after the other.
struct BootSteps {
    using GameMode = std::optional<FlowManager::GameModeLaunchData>;
    struct Step {
        std::string name;  // for the log, when it fails
        std::function<Promise<>()> run;
        // If true, a NonFatalException means that the player is on the way to another place, and no menu opens.
        bool maySendElsewhere = false;
    };

    // Each function checks whether the player has left a match that is still running, and gives the mode to play it in.
    std::vector<std::function<Promise<GameMode>()>> activeMatches;
    // Gives the first match, for a player who has only done the tutorial.
    std::function<Promise<FlowManager::GameModeLaunchData>()> firstMatch;
    std::vector<Step> beforeTheMenu;                   // those that may lead the player elsewhere come last
    std::vector<std::function<void()>> behindTheMenu;  // notifications during the game
};

}
