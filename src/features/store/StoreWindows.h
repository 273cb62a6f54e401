#pragma once
#include "engine/async/Promise.h"
#include "engine/describe/Json.h"
#include "engine/object/Object.h"
#include "models/GameDataVocabulary.h"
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

// The modal only asks; it buys nothing itself.
struct ConfirmPurchaseLoadData {
    CurrencyPrice cost;
    std::shared_ptr<StoreItemDefn> storeItemDefn;
    // Resolved when the player wants to buy, rejected with a NonFatalException when the modal closes otherwise. To let
    // the player try again, the caller puts a new promise here. So the modal reads it only when the button is pressed
    // or the modal hides.
    Promise<> promise{"purchase confirmed"};
    std::optional<StoreItemDefn::ItemInfo> rewardItem;  // shows only this part of an offer, and sells nothing
};
inline constexpr Window<ConfirmPurchaseLoadData> confirmPurchaseModal{"Blueprints/Modals/ConfirmPurchaseModal"};

struct OutOfCurrencyLoadData {
    std::vector<CurrencyPrice> currenciesInNeed;  // with the whole price, not only the missing part
    // Resolved with the currency that the player wants more of, rejected with a NonFatalException if
    // the player gives up.
    Promise<CurrencyPrice> currencyToPurchasePromise{"currency to get more of"};
    Json::Object analyticDictionary;  // what the player wanted to pay for
};
inline constexpr Window<OutOfCurrencyLoadData> oocModal{"Blueprints/Modals/OOC/OOCModal"};

}
