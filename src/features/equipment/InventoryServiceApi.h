#pragma once
#include <optional>

#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "models/Inventory.h"
#include "models/User.h"

namespace Game {

// What the player owns, and what of it the player has chosen to play with. New subscribers hear at once how things are
// now: all clubs, balls and pins, and the player's own choice, even where a mode lends other things.
//
// Items that have changed are new objects: an object that you keep has the old figures.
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

using OwnedClub = std::shared_ptr<InventoryClub>;  // or none, as the other two
using OwnedBall = std::shared_ptr<InventoryBall>;
using OwnedPin = std::shared_ptr<InventoryPin>;

// Connects what a player owns with the tables of all clubs, balls and pins. It keeps `User::inventory` as the server
// says, each item linked to its definition, and tells of changes with the events above.
//
// The four functions that ask the server (upgradeClub and the three select...) change nothing before it has answered.
// When the promise resolves, the player's bag is right and everybody has been told. A refusal rejects it.
class InventoryServiceApi {
public:
    static constexpr int MAX_LEVEL = 5;  // of a ball's attribute

    virtual ~InventoryServiceApi() = default;
    virtual bool isValid() const = 0;  // the player has signed in, and the items are linked

    // --- clubs
    // `level` is the one to reach: one above the present level. It costs cards and coins. If the player has too few of
    // them, the club comes back as it is.
    virtual Promise<OwnedClub> upgradeClub(const User& user, const std::string& clubId, int level) = 0;
    virtual void updateClub(const OwnedClub& updatedClub, Inventory& userInventory) const = 0;  // links and stores it
    virtual Promise<InventoryBag> selectClub(const User& user, const std::string& clubId) = 0;  // for its type
    virtual OwnedClub getUserInventoryClub(const User& user, const std::string& clubId) const = 0;
    virtual OwnedClub getInventoryClub(const Inventory& inventory, const std::string& clubId) const = 0;
    // None before the first login, and for what is not in the tables. That is so for all that follow, too.
    virtual std::shared_ptr<ClubProgressionItem> getClubProgressionItem(const std::string& clubId, int level) const = 0;
    virtual bool isInventoryClubUpgradeable(const InventoryClub& club) const = 0;  // it has a next level
    // It has a next level, and the player has enough cards for it. Coins are not looked at.
    virtual bool isInventoryClubUpgradeableAndAffordable(const InventoryClub& club) const = 0;
    virtual OwnedClub getSelectedClub(const User& user, ClubType clubType) const = 0;
    virtual OwnedClub getSelectedClub(const Inventory& inventory, ClubType clubType) const = 0;
    // The best value among all levels of all clubs of the type: a card's bar is full there.
    virtual float getHighestClubAttribute(ClubType clubType, ClubAttributes attribute) const = 0;

    // --- balls. `from` says where it was chosen, for statistics: "changeController", "infoModal", "spinAdjust".
    virtual Promise<InventoryBag> selectBall(const User& user, const std::string& ballId, const std::string& from) = 0;
    virtual OwnedBall getSelectedBall(const User& user) const = 0;
    virtual OwnedBall getUserInventoryBall(const User& user, const std::string& ballId) const = 0;
    virtual int getTotalInventoryBallsCollected(const User& user) const = 0;  // kinds owned now or earlier
    virtual std::shared_ptr<BallProgressionItem> getBallProgressionItem(const std::string& ballId) const = 0;
    virtual Map<std::string, std::shared_ptr<BallProgressionItem>> getBallProgressionItemList() const = 0;
    virtual Map<std::string, std::shared_ptr<BallProgressionItem>> getReleasedBallProgressionItemList() const = 0;
    virtual int getBallAttributeLevel(const std::string& ballId, BallAttributes attribute) const = 0;  // 0 to MAX_LEVEL

    // --- pins
    virtual Promise<InventoryBag> selectPin(const User& user, const std::string& pinId, int pinIndex) = 0;  // "": none
    // One for each place of the bag, none for an empty one.
    virtual std::vector<OwnedPin> getSelectedPins(const User& user) const = 0;
    virtual OwnedPin getUserInventoryPin(const User& user, const std::string& pinId) const = 0;
    virtual int getUserInventorySpecialPin(const User& user, SpecialPin specialPin) const = 0;  // how many
    virtual std::shared_ptr<PinProgressionItem> getPinProgressionItem(const std::string& pinId) const = 0;
    virtual std::vector<std::shared_ptr<PinProgressionItem>> getPinProgressionItems(
        const std::vector<std::string>& pinIds) const = 0;  // one for each id

    // Links all items of anybody's inventory: of a replay, an opponent, a copy.
    virtual void updateInventoryReferences(Inventory& inventory) const = 0;
};

}
