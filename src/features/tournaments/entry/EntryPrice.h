#pragma once
#include "core/services/ServiceLocator.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

// What a round costs, on its PriceTag. Real money buys a token of the store, whose price the store knows.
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
