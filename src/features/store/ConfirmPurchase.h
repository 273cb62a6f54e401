#pragma once
#include "engine/async/Promise.h"
#include "models/StoreItemDefn.h"
#include "ui/views/Window.h"

namespace Game {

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

}
