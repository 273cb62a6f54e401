#include "features/store/service/StoreService.h"

#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"
#include "features/store/service/StoreCommands.h"

namespace Game {

StoreService::StoreService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    connection.serverProxy()->topic<StoreTopic>().subscribe<StoreItemsUpdatedMessage>(
        this, [this](const StoreItemsUpdatedMessage& push) {
            refresh(push.storeItems);
            itemsUpdated.publishState();
        });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (event.sidebandData) handleSidebandData(*event.sidebandData);
    });
}

void StoreService::refresh(StoreItems items) {
    storeItems = std::move(items);
    itemsByStoreType.clear();
    for (auto& item : storeItems) {
        itemsByStoreType[item->storeItemType].push_back(item);
        if (!item->metadata) item->metadata.emplace();
        if (AssetManager* assets = AssetManager::instance()) assets->prefetchTextureIfNeeded(item->metadata->image);
    }
}

// If the sideband has a new `store`, the user service has already put it into the player's document. Single
// items are then ignored.
void StoreService::handleSidebandData(const SidebandData& sideband) {
    if (!sideband.store && !sideband.updatedStoreItems) return;
    if (sideband.store && !users.getUser()) return;
    if (!sideband.store) {
        StoreItems items = storeItems;
        for (auto& updated : *sideband.updatedStoreItems) {
            auto known = std::ranges::find(items, updated->storeItemId, &StoreItemDefn::storeItemId);
            if (known != items.end()) *known = updated;
        }
        refresh(std::move(items));
    }
    itemsUpdated.publishState();
}

StoreItem StoreService::getItemDefn(const std::string& storeItemId) const {
    auto found = std::ranges::find(storeItems, storeItemId, &StoreItemDefn::storeItemId);
    return found == storeItems.end() || comesAt(**found) ? nullptr : *found;
}

StoreItems StoreService::getItemsByStoreType(const std::string& storeItemType) const {
    const StoreItems* items = itemsByStoreType.get(storeItemType);
    return items ? *items : StoreItems();
}

bool StoreService::isBallInASpecialOffer(const std::string& ballId) const {
    const Instant now = TimeUtil::now();
    return std::ranges::any_of(getItemsByStoreType(StoreItemType::SPECIAL_OFFER), [&](const StoreItem& offer) {
        const bool isOver = offer->expirationDT && now > *offer->expirationDT;
        return !offer->metadata->hidden && !isOver && !comesAt(*offer) &&
               std::ranges::count(offer->metadata->items, ballId, &StoreItemDefn::ItemInfo::ballId);
    });
}

bool StoreService::isBallCurrentlyPurchasable(const std::string& ballId) const {
    return isBallInASpecialOffer(ballId) || !getBallOptionItems(ballId).empty();
}

StoreItems StoreService::getBallOptionItems(const std::string& ballId) const {
    StoreItems packs = getItemsByStoreType(StoreItemType::BALL_PACK);
    std::erase_if(packs, [&](const StoreItem& pack) { return pack->metadata->ballId != ballId; });
    return packs;
}

Promise<PurchaseItemCommand::Result> StoreService::purchaseItem(const std::string& itemId, CurrencyType currency,
                                                                float price) {
    return connection.runCommand<PurchaseItemCommand>({itemId, inLowerCase(enumText(currency)), price})
        .then(this, [this](const PurchaseItemCommand::Result& result) {
            if (!result.storeItems.empty()) {
                refresh(result.storeItems);
                itemsUpdated.publishState();
            }
            if (result.errorCode.empty()) return result;
            using ErrorCode = StoreException::ErrorCode;
            throw StoreException(enumValue<ErrorCode>(result.errorCode).value_or(ErrorCode::PURCHASES_NOT_AVAILABLE),
                                 std::runtime_error(result.errorCode));
        });
}

Promise<PurchaseItemCommand::Result> StoreService::purchaseItem(const StoreItemDefn& storeItemDefn,
                                                                CurrencyType currency, float price) {
    return purchaseItem(storeItemDefn.id, currency, price);
}

void StoreService::addForceShowHiddenListItem(const std::string& storeItemId) {
    if (!std::ranges::count(forceShowHiddenListItems, storeItemId)) forceShowHiddenListItems.push_back(storeItemId);
}
void StoreService::deleteForceShowHiddenItem(const std::string& storeItemId) {
    std::erase(forceShowHiddenListItems, storeItemId);
}

}
