/*
 * Holds the store's items, answers questions about them and sends purchases. New items come from a
 * push, from a purchase's answer or from a sideband, and refresh takes them in and rebuilds the
 * index by type. After that itemsUpdated tells the listeners, and its callback reads the list at
 * that time, so refresh has to come first. The list of hidden items to show is separate and is not
 * touched by a refresh.
 */
#include "account/UserServiceApi.h"
#include "assets/AssetManager.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/service/StoreCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

namespace {

class StoreService final : public Object, public StoreServiceApi {
public:
    StoreService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
        connection.serverProxy()->topic<StoreTopic>().subscribe<StoreItemsUpdatedMessage>(
            this, [this](const StoreItemsUpdatedMessage& push) {
                refresh(push.storeItems);
                itemsUpdated.publishState();
            });
        EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
            if (event.sidebandData) handleSidebandData(*event.sidebandData);
        });
    }

    // An item for which comesAt holds is treated like an unknown one, so callers must expect null
    // in both cases.
    StoreItem getItemDefn(const std::string& storeItemId) const override {
        auto found = std::ranges::find(storeItems, storeItemId, &StoreItemDefn::storeItemId);
        return found == storeItems.end() || comesAt(**found) ? nullptr : *found;
    }

    // Returns a copy of the list, empty for an unknown type, so callers may change it without
    // harming the index.
    StoreItems getItemsByStoreType(const std::string& storeItemType) const override {
        const StoreItems* items = itemsByStoreType.get(storeItemType);
        return items ? *items : StoreItems();
    }

    // This is the live list and not a copy. The next refresh replaces its contents, so do not keep
    // iterators into it.
    const StoreItems& getStoreItems() const override { return storeItems; }

    bool isBallCurrentlyPurchasable(const std::string& ballId) const override {
        return isBallInASpecialOffer(ballId) || !getBallOptionItems(ballId).empty();
    }

    bool isBallInASpecialOffer(const std::string& ballId) const override {
        const Instant now = TimeUtil::now();
        return std::ranges::any_of(getItemsByStoreType(StoreItemType::SPECIAL_OFFER), [&](const StoreItem& offer) {
            // An offer without an expiration never ends, and one that has it still counts at that
            // exact moment.
            const bool isOver = offer->expirationDT && now > *offer->expirationDT;
            // Reading the metadata without a check relies on refresh, which gives each item at
            // least empty metadata.
            return !offer->metadata->hidden && !isOver && !comesAt(*offer) &&
                   std::ranges::count(offer->metadata->items, ballId, &StoreItemDefn::ItemInfo::ballId);
        });
    }

    Promise<PurchaseItemCommand::Result> purchaseItem(const std::string& itemId, CurrencyType currency,
                                                      float price) override {
        return connection.runCommand<PurchaseItemCommand>({itemId, inLowerCase(enumText(currency)), price})
            .then(this, [this](const PurchaseItemCommand::Result& result) {
                // Comes before the error check, because a refused purchase can bring new items
                // too, and they should be kept although the promise fails.
                if (!result.storeItems.empty()) {
                    refresh(result.storeItems);
                    itemsUpdated.publishState();
                }
                if (result.errorCode.empty()) return result;
                using ErrorCode = StoreException::ErrorCode;
                // An error code that the enumeration does not know becomes
                // PURCHASES_NOT_AVAILABLE. Its text is kept in the inner exception.
                throw StoreException(
                    enumValue<ErrorCode>(result.errorCode).value_or(ErrorCode::PURCHASES_NOT_AVAILABLE),
                    std::runtime_error(result.errorCode));
            });
    }

    Promise<PurchaseItemCommand::Result> purchaseItem(const StoreItemDefn& storeItemDefn, CurrencyType currency,
                                                      float price) override {
        return purchaseItem(storeItemDefn.id, currency, price);
    }

    StoreItems getBallOptionItems(const std::string& ballId) const override {
        StoreItems packs = getItemsByStoreType(StoreItemType::BALL_PACK);
        // Erases from the copy made above, so the index keeps all its packs.
        std::erase_if(packs, [&](const StoreItem& pack) { return pack->metadata->ballId != ballId; });
        return packs;
    }

    void addForceShowHiddenListItem(const std::string& storeItemId) override {
        // Each id is kept once, so a single delete is enough however often it was added.
        if (!std::ranges::count(forceShowHiddenListItems, storeItemId)) forceShowHiddenListItems.push_back(storeItemId);
    }

    const std::vector<std::string>& getForceShowHiddenListItems() const override { return forceShowHiddenListItems; }
    void deleteForceShowHiddenItem(const std::string& storeItemId) override {
        std::erase(forceShowHiddenListItems, storeItemId);
    }

private:
    void refresh(StoreItems items) {
        storeItems = std::move(items);
        // Without this the items of the former list would stay in the index beside the new ones.
        itemsByStoreType.clear();
        for (auto& item : storeItems) {
            itemsByStoreType[item->storeItemType].push_back(item);
            // The list and the index share the item objects, so metadata that is filled in here
            // shows up in both.
            if (!item->metadata) item->metadata = StoreItemDefn::MetaData{};
            if (AssetManager* assets = AssetManager::instance()) assets->prefetchTextureIfNeeded(item->metadata->image);
        }
    }

    // If the sideband has a new `store`, the user service has already put it into the player's document. Single
    // items are then ignored.
    void handleSidebandData(const SidebandData& sideband) {
        if (!sideband.store && !sideband.updatedStoreItems) return;
        // Without a user there is no document that could have taken the new store, so no one is
        // told.
        if (sideband.store && !users.getUser()) return;
        if (!sideband.store) {
            // Works on a copy and passes it to refresh, so that changed items also get into the
            // index and get their metadata and textures.
            StoreItems items = storeItems;
            for (auto& updated : *sideband.updatedStoreItems) {
                auto known = std::ranges::find(items, updated->storeItemId, &StoreItemDefn::storeItemId);
                // The item is replaced where it stands, which keeps the server's order. Updates
                // for unknown ids are ignored and not appended.
                if (known != items.end()) *known = updated;
            }
            refresh(std::move(items));
        }
        itemsUpdated.publishState();
    }

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    StoreItems storeItems;  // in the server's order
    Map<std::string, StoreItems> itemsByStoreType;
    std::vector<std::string> forceShowHiddenListItems;
    Published<StoreUserItemsUpdatedEvent> itemsUpdated{[this](auto& tell) { tell({.storeItems = storeItems}); }};
};

}

// False if the pins have no metadata or an empty lockedMastery, since they are then bound to no
// tier.
bool isForOtherTier(const StoreItemDefn& pins, CourseMasteryTier own) {
    return pins.metadata && !pins.metadata->lockedMastery.empty() &&
           !isSameWord(pins.metadata->lockedMastery, enumText(own));
}

std::shared_ptr<StoreServiceApi> makeStoreService() { return std::make_shared<StoreService>(); }

}
