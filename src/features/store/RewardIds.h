#pragma once
#include "models/GameDataVocabulary.h"

// What the ids of rewards and packs say: "reward.store.clubPack.tier-3.gold", "pins.pin_compass_1.2".
namespace Game {

// The bag holds what the player's own highest tour has.
bool isHighestTierReward(const std::string& id);
// Behind the last dot; `special` when no type stands there.
BagType getBagTypeFromRewardId(const std::string& rewardId);
// Behind "tier-". Of the player's highest tour, that one; 0 where no number stands, -1 when the id ends too early.
int getTourFromRewardId(const std::string& rewardId);

// Behind "specialPinPack": "store.specialPinPack.practicePins.5". Where no special pin stands there, practice pins.
SpecialPin getSpecialPinFromStoreId(const std::string& storeId);

// "store.battleToken.cost_0.99": the store item that a price in real money is paid with.
std::string tokenItemId(std::string_view begins, float price);

}
