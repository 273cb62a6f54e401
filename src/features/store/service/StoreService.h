/*
 * Keeps the store's items in memory, answers questions about them by id, type or ball, and runs
 * purchases as promises. storeItems holds the full list and itemsByStoreType holds lists under a
 * type, so both have to be renewed when the items change. Login waits until getStoreItems is no
 * longer empty, as StoreStart.cpp sets it up.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/store/StoreServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class StoreService final : public Object, public StoreServiceApi {
public:
    StoreService();
    StoreItem getItemDefn(const std::string& storeItemId) const override;
    StoreItems getItemsByStoreType(const std::string& storeItemType) const override;
    const StoreItems& getStoreItems() const override { return storeItems; }
    bool isBallCurrentlyPurchasable(const std::string& ballId) const override;
    bool isBallInASpecialOffer(const std::string& ballId) const override;
    Promise<PurchaseItemCommand::Result> purchaseItem(const std::string& itemId, CurrencyType currency,
                                                      float price) override;
    Promise<PurchaseItemCommand::Result> purchaseItem(const StoreItemDefn& storeItemDefn, CurrencyType currency,
                                                      float price) override;
    StoreItems getBallOptionItems(const std::string& ballId) const override;
    void addForceShowHiddenListItem(const std::string& storeItemId) override;
    const std::vector<std::string>& getForceShowHiddenListItems() const override { return forceShowHiddenListItems; }
    void deleteForceShowHiddenItem(const std::string& storeItemId) override;

private:
    void refresh(StoreItems items);
    void handleSidebandData(const SidebandData& sideband);

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    StoreItems storeItems;  // in the server's order
    Map<std::string, StoreItems> itemsByStoreType;
    std::vector<std::string> forceShowHiddenListItems;
    // The list is read when the lambda runs, not when it is made, so an event carries storeItems
    // as they stand at that moment.
    Published<StoreUserItemsUpdatedEvent> itemsUpdated{[this](auto& tell) { tell({.storeItems = storeItems}); }};
};

}
