#pragma once

namespace Game {

struct Inventory;

// What everybody owns from the beginning, in the selected bag: a beginner's clubs, the plain ball, and no pins.
void setDefaultInventory(Inventory& inventory);

}
