#pragma once
#include <optional>

#include "core/events/EventHub.h"
#include "models/Inventory.h"

// What the player owns, and what of it the player has chosen to play with. New subscribers hear at once how things are
// now: all clubs, balls and pins, and the player's own choice, even where a mode lends other things.
//
// Items that have changed are new objects: an object that you keep has the old figures.
namespace Game {

struct InventoryClubUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryClub>> inventoryClubs;  // that are new, or have changed
};
struct InventoryBallUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryBall>> inventoryBalls;
};
struct InventoryPinUpdatedEvent : EventHubEvent {
    // None when the player entered a match or an event, which may have used some up: then look at all pins.
    std::optional<std::vector<std::shared_ptr<InventoryPin>>> inventoryPins;
};
struct InventorySpecialPinsUpdatedEvent : EventHubEvent {};

struct InventoryClubSelectedEvent : EventHubEvent {};  // the clubs of the player's bag
struct InventoryBallSelectedEvent : EventHubEvent {
    std::shared_ptr<InventoryBall> inventoryBall;  // none when the player does not own it
};
struct InventoryPinSelectedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryPin>> inventoryPins;  // one for each slot, none for an empty one
};

}
