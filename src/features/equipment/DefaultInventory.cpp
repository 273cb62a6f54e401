#include "features/equipment/DefaultInventory.h"

#include "models/Inventory.h"

namespace Game {

static constexpr int pinPlaces = 3;

void setDefaultInventory(Inventory& inventory) {
    InventoryBag& bag = inventory.selectedBag();
    bag.selectedBallId = "basic";
    bag.selectedClubIds = {"driver_beginner",     "wood_beginner",  "long_iron_beginner",  "short_iron_beginner",
                           "rough_iron_beginner", "wedge_beginner", "sand_wedge_beginner", "putter_1"};
    bag.selectedPinIds.assign(pinPlaces, {});
}

}
