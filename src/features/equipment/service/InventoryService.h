/*
 * Declares the service that answers what clubs, balls and pins a player owns or has selected, and
 * that upgrades and selects them. Lookups are const and take a User, an Inventory or a bare id,
 * while upgradeClub and the select methods answer later through promises. Server-side changes have
 * a path of their own: the private methods receive SidebandData and an Inventory to alter. Club,
 * ball and pin events are each published through a separate member, so a listener can follow one
 * kind alone.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class InventoryService : public Object, public InventoryServiceApi {
public:
    InventoryService();
    // Reports false from construction until the flag is set, since the flag starts as false.
    bool isValid() const override { return fullyInitialized; }

    Promise<OwnedClub> upgradeClub(const User& user, const std::string& clubId, int level) override;
    // Const covers only the service's own members. The inventory comes in by non-const reference,
    // so it is the caller's object that gets changed.
    void updateClub(const OwnedClub& updatedClub, Inventory& userInventory) const override;
    Promise<InventoryBag> selectClub(const User& user, const std::string& clubId) override;
    OwnedClub getUserInventoryClub(const User& user, const std::string& clubId) const override;
    OwnedClub getInventoryClub(const Inventory& inventory, const std::string& clubId) const override;
    std::shared_ptr<ClubProgressionItem> getClubProgressionItem(const std::string& clubId, int level) const override;
    bool isInventoryClubUpgradeable(const InventoryClub& club) const override;
    bool isInventoryClubUpgradeableAndAffordable(const InventoryClub& club) const override;
    OwnedClub getSelectedClub(const User& user, ClubType clubType) const override;
    // Works on an inventory that the caller already holds, so no User is needed.
    OwnedClub getSelectedClub(const Inventory& inventory, ClubType clubType) const override;
    float getHighestClubAttribute(ClubType clubType, ClubAttributes attribute) const override;

    Promise<InventoryBag> selectBall(const User& user, const std::string& ballId, const std::string& from) override;
    OwnedBall getSelectedBall(const User& user) const override;
    OwnedBall getUserInventoryBall(const User& user, const std::string& ballId) const override;
    int getTotalInventoryBallsCollected(const User& user) const override;
    std::shared_ptr<BallProgressionItem> getBallProgressionItem(const std::string& ballId) const override;
    Map<std::string, std::shared_ptr<BallProgressionItem>> getBallProgressionItemList() const override;
    Map<std::string, std::shared_ptr<BallProgressionItem>> getReleasedBallProgressionItemList() const override;
    int getBallAttributeLevel(const std::string& ballId, BallAttributes attribute) const override;

    Promise<InventoryBag> selectPin(const User& user, const std::string& pinId, int pinIndex) override;
    std::vector<OwnedPin> getSelectedPins(const User& user) const override;
    OwnedPin getUserInventoryPin(const User& user, const std::string& pinId) const override;
    int getUserInventorySpecialPin(const User& user, SpecialPin specialPin) const override;
    std::shared_ptr<PinProgressionItem> getPinProgressionItem(const std::string& pinId) const override;
    std::vector<std::shared_ptr<PinProgressionItem>> getPinProgressionItems(
        const std::vector<std::string>& pinIds) const override;

    // Also const towards the service while free to alter the inventory passed in.
    void updateInventoryReferences(Inventory& inventory) const override;

private:
    // The cache is asked on each call and no copy is kept in a member, so two calls may see
    // different tables if the cache was refilled between them.
    GameData tables() const { return gameData.getCachedGlobalGameData(); }  // none before the first login
    std::shared_ptr<Inventory> playersInventory() const;                    // likewise
    void apply(const SidebandData& sideband);
    // Both take methods get the inventory by non-const reference and return nothing, so their
    // effect shows only in that object.
    void takeItems(Inventory& inventory, const SidebandData& sideband);
    void takeChoices(Inventory& inventory, const SidebandData& sideband);

    // References can't be rebound after construction, so these three services have to outlive this
    // object.
    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameDataServiceApi& gameData;
    bool fullyInitialized = false;
    Published<InventoryClubUpdatedEvent> clubsUpdated;
    Published<InventoryBallUpdatedEvent> ballsUpdated;
    Published<InventoryBallSelectedEvent> ballSelected;
    Published<InventoryClubSelectedEvent> clubsSelected;
    Published<InventoryPinUpdatedEvent> pinsUpdated;
    Published<InventoryPinSelectedEvent> pinsSelected;
    Published<InventorySpecialPinsUpdatedEvent> specialPinsUpdated;
};

}
