#pragma once
#include "engine/async/Promise.h"
#include "engine/object/Object.h"
#include "models/StoreItemDefn.h"
#include "ui/views/Window.h"

namespace Game {

class UIView;
enum class StoreSection;

// To just show the store, leave this out.
struct StoreLoadData {
    std::optional<StoreSection> startingSection;
    std::optional<CurrencyPrice> currencyInNeed;  // what the player has too little of
    // Settled when the store closes: resolved with the item that the player bought to get that currency, else rejected
    // with a NonFatalException.
    std::optional<Promise<std::shared_ptr<StoreItemDefn>>> purchasePromise;
    Ref<UIView> fromView;
    std::string startingSpecialSection;  // the storeItemId of the special offer that is shown first
};
inline constexpr Window<OrNone<StoreLoadData>> storeScreen{"Blueprints/Screens/Store/StoreScreen"};

}
