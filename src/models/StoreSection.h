#pragma once
#include <string_view>

#include "models/Model.h"

namespace Game {

// The shelves of the store. Where a header only hands one on, `enum class StoreSection;` is enough.
enum class StoreSection { DAILY_CLUBS, BAGS, BALLS, PREMIUM, COINS, SPECIAL_OFFER, CRESTAL_PASS, PINS };

StoreSection getStoreScreenSectionFromItemType(std::string_view type);
Map<std::string, StoreSection> storeInternalLinks();  // as links into the game name them

}
