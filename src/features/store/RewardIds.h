#pragma once
#include "models/GameDataVocabulary.h"

// Reads the ids of rewards and packs, such as "reward.store.clubPack.tier-3.gold" or "pins.pin_compass_1.2".
namespace Game {

// Whether the bag holds what the player's highest tour has.
bool isHighestTierReward(const std::string& id);
// The type after the last dot; `special` if there is none.
BagType getBagTypeFromRewardId(const std::string& rewardId);
// The number after "tier-". For a bag of the player's highest tour, that tour. 0 if there is no number, -1 if
// the id ends too early.
int getTourFromRewardId(const std::string& rewardId);

// What `mysteryBagDistribution` has for a bag of pins: "pin.silver.tier.3".
std::string pinBagId(BagType type, int tour);

// The pin after "specialPinPack", as in "store.specialPinPack.practicePins.5". If it names no special
// pin: practice pins.
SpecialPin getSpecialPinFromStoreId(const std::string& storeId);

// "store.battleToken.cost_0.99": the id of the store item that stands for a price in real money.
std::string tokenItemId(std::string_view begins, float price);

}
