#pragma once
#include <memory>

namespace Game {

struct Inventory;

// What everybody owns from the beginning, in the selected bag: a beginner's clubs, the plain ball, and no pins.
void setDefaultInventory(Inventory& inventory);
std::shared_ptr<Inventory> beginnersInventory();  // the same as a new player's own, with its clubs and ball

}
