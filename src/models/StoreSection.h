#pragma once
#include <string_view>

#include "models/Model.h"

namespace Game {

// The sections of the store. A header that only passes one on can declare it with `enum class StoreSection;`.
enum class StoreSection { DAILY_CLUBS, BAGS, BALLS, PREMIUM, COINS, SPECIAL_OFFER, CRESTAL_PASS, PINS };

StoreSection getStoreScreenSectionFromItemType(std::string_view type);
Map<std::string, StoreSection> storeInternalLinks();  // by their names in links into the game

}
