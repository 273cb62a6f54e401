#include "features/equipment/InventoryReferences.h"

namespace Game {

template <class T>
static T definitionOf(const Map<std::string, T>& table, const std::string& id) {
    auto found = table.find(id);
    return found == table.end() ? T() : found->second;
}

void updateInventoryReferences(Inventory& inventory, const GlobalGameData& gameData) {
    for (auto& [id, club] : inventory.clubs) {
        if (!club) continue;
        const auto levels = definitionOf(gameData.clubProgressionConfig, club->clubId);
        auto level = std::ranges::find_if(levels, [&](auto& one) { return one && one->level == club->level; });
        club->config = level == levels.end() ? nullptr : *level;
    }
    for (auto& [id, ball] : inventory.balls)
        if (ball) ball->config = definitionOf(gameData.ballProgressionConfig, ball->ballId);
    for (auto& [id, pin] : inventory.pins) {
        if (!pin) continue;
        pin->config = definitionOf(gameData.pinProgressionConfig, pin->pinId);
        pin->statConfig = std::dynamic_pointer_cast<StatPinProgressionItem>(pin->config);
        pin->propConfig = std::dynamic_pointer_cast<PropPinProgressionItem>(pin->config);
    }
}

}
