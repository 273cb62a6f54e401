/*
 * Describes the offers of the store and tells which of them cost real money. A plain offer and a
 * daily club are both read through StoreItemDefn, and the daily club adds its own members to the
 * inherited ones. Keys match the member names except for one with a hyphen.
 */
#include "models/StoreItemDefn.h"

#include "engine/describe/Fields.h"

namespace Game {

// The first argument is the base and the rest are the types an offer can have. The base appears
// again because plain offers exist too. A new kind of offer belongs in this list.
static const SubtypesOf<StoreItemDefn, StoreItemDefn, DailyClubStoreItemDefn> offers;

// One price in real money is enough, even beside prices in other currencies. An offer without
// costs gives false.
bool StoreItemDefn::isRealMoneyItem() const {
    return std::ranges::any_of(costs, [](auto& cost) { return cost.currency == CurrencyType::RealMoney; });
}

void StoreItemDefn::ItemInfo::describe(Fields<ItemInfo>& f) {
    using I = ItemInfo;
    f("itemType", &I::itemType), f("ballId", &I::ballId), f("pinId", &I::pinId), f("quantity", &I::quantity),
        f("bagType", &I::bagType), f("tour", &I::tour), f("specialPinType", &I::specialPinType);
}
void StoreItemDefn::MetaData::describe(Fields<MetaData>& f) {
    using M = MetaData;
    // The key force-show cannot be a C++ name, hence forceShow. origHidden has no key, because
    // afterRead fills it from hidden.
    f("items", &M::items), f("category", &M::category), f("image", &M::image), f("tagType", &M::tagType),
        f("tagLocKey", &M::tagLocKey), f("tagValue", &M::tagValue), f("filter", &M::filter),
        f("force-show", &M::forceShow), f("title", &M::title), f("desc", &M::desc), f("ballId", &M::ballId),
        f("quantity", &M::quantity), f("bagType", &M::bagType), f("tour", &M::tour), f("hidden", &M::hidden),
        f("badgeValue", &M::badgeValue), f("bagImage", &M::bagImage), f("confirmImage", &M::confirmImage),
        f("priority", &M::priority), f("lockedMastery", &M::lockedMastery);
}
void StoreItemDefn::describe(Fields<StoreItemDefn>& f) {
    using S = StoreItemDefn;
    f("id", &S::id), f("storeItemId", &S::storeItemId), f("storeItemType", &S::storeItemType), f("costs", &S::costs),
        f("rewardId", &S::rewardId), f("metadata", &S::metadata), f("rewardInstance", &S::rewardInstance),
        f("expirationDT", &S::expirationDT), f("purchaseLimit", &S::purchaseLimit);
}
void DailyClubStoreItemDefn::describe(Fields<DailyClubStoreItemDefn>& f) {
    f.inherit<StoreItemDefn>();
    f("clubId", &DailyClubStoreItemDefn::clubId), f("cardType", &DailyClubStoreItemDefn::cardType);
}

}
