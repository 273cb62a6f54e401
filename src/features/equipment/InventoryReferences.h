#pragma once
#include "models/GlobalGameData.h"
#include "models/Inventory.h"

namespace Game {

// Gives what is owned its definition, from which its stats are read. What is not in the tables stays without.
void updateReferences(InventoryClub& club, const GlobalGameData& gameData);
void updateReferences(InventoryBall& ball, const GlobalGameData& gameData);
void updateReferences(InventoryPin& pin, const GlobalGameData& gameData);
void updateInventoryReferences(Inventory& inventory, const GlobalGameData& gameData);  // all of them

}
