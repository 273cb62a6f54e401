#pragma once
#include "core/services/ServiceLocator.h"
#include "features/store/PriceLabel.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "models/TournamentConfig.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// What comes before any round, of a tournament or a challenge.
// Downloads the holes of a stage. The bar shows the progress. The element around it, `whileDownloading`, is only
// visible during that. Rejected when the holes cannot be had; the player was told by then.
Promise<> bringHoles(const TournamentConfigItem::DivisionStageConfig& stage, DownloadBarController& bar,
                     Node& whileDownloading);

// Warns players who may have too little time left for a round. True if there is enough, or they play all the same.
Promise<bool> acceptsTimeLeft(Duration left);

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
