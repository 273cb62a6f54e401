#pragma once
#include "models/Inventory.h"
#include "models/ReplayAction.h"

// What the player does with the clubs of the bag. Replays record it, and play it again through
// BagInventoryScreenController.
namespace Game {

struct ClubScreenToggleEvent final : UserAction<ClubScreenToggleEvent, "ClubChangeScreenToggle"> {
    explicit ClubScreenToggleEvent(bool open = false) : open(open) {}
    bool open;  // the bag, during a round
    static void describe(auto& f) { UserAction::describe(f), f("open", &ClubScreenToggleEvent::open); }
};
struct ClubScrollUpdatedEvent final : UserAction<ClubScrollUpdatedEvent, "ClubScrollUpdated", Pace::Ongoing> {
    explicit ClubScrollUpdatedEvent(float pageScroll = 0) : pageScroll(pageScroll) {}
    float pageScroll;  // 1 is the top
    static void describe(auto& f) { UserAction::describe(f), f("scrollPos", &ClubScrollUpdatedEvent::pageScroll); }
};
struct ClubInfoToggleEvent final : UserAction<ClubInfoToggleEvent, "ClubChangeToggleClubInfo"> {
    explicit ClubInfoToggleEvent(std::string clubId = {}, bool open = false) : clubId(std::move(clubId)), open(open) {}
    std::string clubId;  // empty when the window closes
    bool open;
    static void describe(auto& f) {
        UserAction::describe(f), f("clubId", &ClubInfoToggleEvent::clubId), f("open", &ClubInfoToggleEvent::open);
    }
};
struct ClubInfoSelectEvent final : UserAction<ClubInfoSelectEvent, "ClubChangeInfoSelect"> {
    explicit ClubInfoSelectEvent(std::set<std::string> selectedClubIds = {})
        : selectedClubIds(std::move(selectedClubIds)) {}
    std::set<std::string> selectedClubIds;  // all clubs in play
    static void describe(auto& f) {
        UserAction::describe(f), f("selectedClubIds", &ClubInfoSelectEvent::selectedClubIds);
    }
};
struct ClubInfoUpgradeEvent final : UserAction<ClubInfoUpgradeEvent, "ClubChangeInfoUpgrade"> {
    ClubInfoUpgradeEvent() = default;
    explicit ClubInfoUpgradeEvent(const InventoryClub& club)
        : updatedInventoryClub(std::make_shared<InventoryClub>(club)) {}
    std::shared_ptr<InventoryClub> updatedInventoryClub;  // as it is now: the player's own goes on changing
    static void describe(auto& f) {
        UserAction::describe(f), f("updatedInventoryClub", &ClubInfoUpgradeEvent::updatedInventoryClub);
    }
};

}
