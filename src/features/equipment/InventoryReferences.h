#pragma once
#include "models/GlobalGameData.h"
#include "models/Inventory.h"

namespace Game {

// Gives every owned club, ball and pin its definition, from which its stats are read. Ids that are not in the tables
// stay without.
void updateInventoryReferences(Inventory& inventory, const GlobalGameData& gameData);

}
