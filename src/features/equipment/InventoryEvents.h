#pragma once
#include "core/events/EventHub.h"
#include "models/Inventory.h"

// What the player has chosen to play with. Whoever subscribes hears at once what is chosen now.
namespace Game {

struct InventoryClubSelectedEvent : EventHubEvent {};  // the clubs of his bag
struct InventoryBallSelectedEvent : EventHubEvent {
    std::shared_ptr<InventoryBall> inventoryBall;  // none when he does not own it
};
struct InventoryPinSelectedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryPin>> inventoryPins;  // one for each slot, none for an empty one
};

}
