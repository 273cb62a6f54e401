#pragma once
#include "models/GlobalGameData.h"
#include "models/Inventory.h"

namespace Game {

// What everybody owns from the beginning, in the selected bag: a beginner's clubs, the plain ball, and no pins.
void setDefaultInventory(Inventory& inventory);
std::shared_ptr<Inventory> beginnersInventory();  // the same as a new player's own, with its clubs and ball

// Links an owned item to its definition, which has its stats. An item that is not in the tables stays without one.
void updateReferences(InventoryClub& club, const GlobalGameData& gameData);
void updateReferences(InventoryBall& ball, const GlobalGameData& gameData);
void updateReferences(InventoryPin& pin, const GlobalGameData& gameData);
void updateInventoryReferences(Inventory& inventory, const GlobalGameData& gameData);  // all of them

}
