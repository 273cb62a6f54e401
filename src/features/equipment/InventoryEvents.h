#pragma once
#include <optional>

#include "core/events/EventHub.h"
#include "models/Inventory.h"

// What the player owns, and what of it he has chosen to play with. Whoever subscribes hears at once how things are now:
// all of his clubs, balls and pins, and his own choice, also where a mode lends him other things.
//
// Items that have changed are new objects: who keeps one has the old figures.
namespace Game {

struct InventoryClubUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryClub>> inventoryClubs;  // that are new, or have changed
};
struct InventoryBallUpdatedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryBall>> inventoryBalls;
};
struct InventoryPinUpdatedEvent : EventHubEvent {
    // None when he entered a match or an event, which may have used some up: look at all.
    std::optional<std::vector<std::shared_ptr<InventoryPin>>> inventoryPins;
};
struct InventorySpecialPinsUpdatedEvent : EventHubEvent {};

struct InventoryClubSelectedEvent : EventHubEvent {};  // the clubs of his bag
struct InventoryBallSelectedEvent : EventHubEvent {
    std::shared_ptr<InventoryBall> inventoryBall;  // none when he does not own it
};
struct InventoryPinSelectedEvent : EventHubEvent {
    std::vector<std::shared_ptr<InventoryPin>> inventoryPins;  // one for each slot, none for an empty one
};

}
