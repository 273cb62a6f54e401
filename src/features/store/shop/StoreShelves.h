#pragma once
#include "features/store/StoreServiceApi.h"
#include "models/StoreSection.h"
#include "models/User.h"

namespace Game {

// One section of the store, with what it offers now; there is none without an item.
struct StoreShelf {
    StoreSection section{};
    std::string title;
    StoreItems items;
    std::optional<Instant> renewedAt;  // all of it will be other things then
};

// The sections from top to bottom, as far as the school has opened them. `forceShown`: offers that are shown although they are hidden.
std::vector<StoreShelf> shelvesOf(const StoreItems& items, const std::vector<std::string>& forceShown, const User& user,
                                  Instant now);

// Offers for this player alone come and go with his own clock: that hides and shows items, and says when one ends.
// Written into the items themselves, so that all who ask the store's service know it.
void applyOfferStates(const StoreItems& items, const User& user, Instant now);

}
