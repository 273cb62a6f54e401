/*
 * Builds the gear a new player starts with and ties owned items to their definitions in the game
 * data. A starting inventory gets one bag, the default choice is written into it, and the clubs
 * and the ball named there are added as owned. Linking runs over clubs, balls and pins and leaves
 * the lookup to the overload for the item's type.
 */
#include "features/equipment/PlayersGear.h"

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
    // The bag has to exist first, because setDefaultInventory writes into the selected one.
    const InventoryBag& bag = inventory->bags.emplace_back();
    setDefaultInventory(*inventory);
    for (auto& id : bag.selectedClubIds)
        inventory->clubs[id] = std::make_shared<InventoryClub>(InventoryClub{.clubId = id, .level = 1});
    inventory->balls[bag.selectedBallId] =
        std::make_shared<InventoryBall>(InventoryBall{.ballId = bag.selectedBallId, .quantity = 1});
    return inventory;
}

void updateReferences(InventoryClub& club, const GlobalGameData& gameData) {
    // Cleared first, so that a club whose level is not in the table does not keep the definition
    // of an earlier level.
    club.config = nullptr;
    if (const auto* levels = gameData.clubProgressionConfig.get(club.clubId))
        for (auto& level : *levels)
            if (level && level->level == club.level) return void(club.config = level);
}
void updateReferences(InventoryBall& ball, const GlobalGameData& gameData) {
    ball.config = gameData.ballProgressionConfig.valueOr(ball.ballId);
}
void updateReferences(InventoryPin& pin, const GlobalGameData& gameData) {
    pin.config = gameData.pinProgressionConfig.valueOr(pin.pinId);
    // Both casts read config, so they come after it; a definition of another kind gives null.
    pin.statConfig = std::dynamic_pointer_cast<StatPinProgressionItem>(pin.config);
    pin.propConfig = std::dynamic_pointer_cast<PropPinProgressionItem>(pin.config);
}

void updateInventoryReferences(Inventory& inventory, const GlobalGameData& gameData) {
    auto link = [&gameData](auto& owned) {
        for (auto& [id, item] : owned)
            if (item) updateReferences(*item, gameData);
    };
    link(inventory.clubs);
    link(inventory.balls);
    link(inventory.pins);
}

}
