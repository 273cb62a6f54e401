#pragma once
#include "core/services/ServiceLocator.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

// Shows what a round costs on a PriceLabel. Real money buys a token in the store, which knows the price.
inline std::shared_ptr<StoreItemDefn> entryToken(const CurrencyPrice& price) {
    return getService<TournamentServiceApi>().getStoreItem(price.price);
}
inline bool canBePaid(const CurrencyPrice& price) {
    return price.currency != CurrencyType::RealMoney || entryToken(price) != nullptr;
}
inline void showEntryPrice(PriceLabel& label, const CurrencyPrice& price) {
    label.setEntry(price, price.currency == CurrencyType::RealMoney ? entryToken(price).get() : nullptr);
}

}
