#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

namespace Game {

// How far a player has come in the qualifying school. The server counts.
struct QSchoolUserData {
    std::string group;     // names the list of steps in the game data
    int itemProgress = 0;  // matches played towards the active step
    std::vector<std::string> skippedItemIds, completedItemIds;
    std::string activeItemId;  // empty when none is left
    bool enabled = false;      // whether there is a school for the player at all

    bool isDone(const std::string& itemId) const {
        return std::ranges::count(completedItemIds, itemId) || std::ranges::count(skippedItemIds, itemId);
    }
    static void describe(auto& f) {
        f("group", &QSchoolUserData::group), f("itemProgress", &QSchoolUserData::itemProgress);
        f("skippedItemIds", &QSchoolUserData::skippedItemIds);
        f("completedItemIds", &QSchoolUserData::completedItemIds);
        f("activeItemId", &QSchoolUserData::activeItemId), f("enabled", &QSchoolUserData::enabled);
    }
};

}
