#pragma once
#include <set>

#include "core/events/EventBus.h"
#include "models/Inventory.h"

// What the player does with the clubs of the bag. Replays record it, and play it again through
// BagInventoryScreenController.
namespace Game {

struct ClubScreenToggleEvent : EventBase {  // the bag, during a round
    explicit ClubScreenToggleEvent(bool open) : open(open) {}
    const bool open;
};
struct ClubScrollUpdatedEvent : EventBase {
    explicit ClubScrollUpdatedEvent(float pageScroll) : pageScroll(pageScroll) {}
    const float pageScroll;  // 1 is the top
};
struct ClubInfoToggleEvent : EventBase {
    ClubInfoToggleEvent(std::string clubId, bool open) : clubId(std::move(clubId)), open(open) {}
    const std::string clubId;  // empty when the window closes
    const bool open;
};
struct ClubInfoSelectEvent : EventBase {
    explicit ClubInfoSelectEvent(std::set<std::string> selectedClubIds) : selectedClubIds(std::move(selectedClubIds)) {}
    const std::set<std::string> selectedClubIds;  // all clubs in play
};
struct ClubInfoUpgradeEvent : EventBase {
    explicit ClubInfoUpgradeEvent(std::shared_ptr<InventoryClub> club) : updatedInventoryClub(std::move(club)) {}
    const std::shared_ptr<InventoryClub> updatedInventoryClub;
};

}
