#pragma once
#include "engine/async/Promise.h"
#include "models/StoreItemDefn.h"

namespace Game {

// What the modal at BlueprintPaths::ConfirmPurchaseModal opens with. It asks, and buys nothing itself.
struct ConfirmPurchaseLoadData {
    CurrencyPrice cost;
    std::shared_ptr<StoreItemDefn> storeItemDefn;
    // Resolved when the player wants to buy, rejected with a NonFatalException when he goes away. Whoever lets him try
    // again puts a new one here: so it is read at the press and when the modal hides.
    Promise<> promise{"purchase confirmed"};
    std::optional<StoreItemDefn::ItemInfo> rewardItem;  // only shows this one part of an offer, and sells nothing
};

}
