/*
 * Looks up each owned item by its id in the game's tables and stores the definition in the item.
 * The overload for a whole inventory picks the right one for clubs, balls and pins, skipping null
 * entries.
 */
#include "features/equipment/InventoryReferences.h"

namespace Game {

void updateReferences(InventoryClub& club, const GlobalGameData& gameData) {
    // Cleared first, so that a club whose id or level is not found keeps no definition from an
    // earlier level.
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
    // A cast to the kind that the pin is not yields null, as does a missing definition.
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
