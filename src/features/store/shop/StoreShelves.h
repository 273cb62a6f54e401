#pragma once
#include "features/store/StoreServiceApi.h"
#include "models/StoreSection.h"
#include "models/User.h"

namespace Game {

// One section of the store and what it offers now. Sections without items do not exist.
struct StoreShelf {
    StoreSection section{};
    std::string title;
    StoreItems items;
    std::optional<Instant> renewedAt;  // then all of its items are replaced
};

// The sections from top to bottom, as far as the school has opened them. `forceShown`: hidden offers that are
// shown all the same.
std::vector<StoreShelf> shelvesOf(const StoreItems& items, const std::vector<std::string>& forceShown, const User& user,
                                  Instant now);

// Offers for this player alone have their own start and end. This hides and shows their items, and sets when they end.
// It changes the items themselves, so that everybody who asks the store's service sees it.
void applyOfferStates(const StoreItems& items, const User& user, Instant now);

}
