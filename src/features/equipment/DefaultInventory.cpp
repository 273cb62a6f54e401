/*
 * Fills the selected bag with the starting choice, and builds a complete inventory around it. The
 * second function derives the owned items from the bag, so both always name the same clubs and
 * ball.
 */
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

std::shared_ptr<Inventory> beginnersInventory() {
    auto inventory = std::make_shared<Inventory>();
    // The bag must exist before the defaults are set, since they are written into the selected
    // one.
    const InventoryBag& bag = inventory->bags.emplace_back();
    setDefaultInventory(*inventory);
    for (auto& id : bag.selectedClubIds)
        inventory->clubs[id] = std::make_shared<InventoryClub>(InventoryClub{.clubId = id, .level = 1});
    inventory->balls[bag.selectedBallId] =
        std::make_shared<InventoryBall>(InventoryBall{.ballId = bag.selectedBallId, .quantity = 1});
    return inventory;
}

}
