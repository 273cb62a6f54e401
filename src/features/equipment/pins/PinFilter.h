#pragma once
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GlobalGameData.h"

namespace Game {

using StatFilterOption = CourseMasteryServiceApi::StatFilterOption;
using PropFilterOption = CourseMasteryServiceApi::PropFilterOption;
using GameModeRequired = PropPinProgressionItem::GameModeRequired;

// The pins that a player can choose from, the strongest first: the player's own, and those that everybody has.
std::vector<OwnedPin> statPinsOf(const Inventory& inventory, const GlobalGameData& gameData, StatFilterOption option);
// With a mode, only those that pay there.
std::vector<OwnedPin> propPinsOf(const Inventory& inventory, const GlobalGameData& gameData, PropFilterOption option,
                                 std::optional<GameModeRequired> mode);

}
