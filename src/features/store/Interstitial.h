#pragma once
#include "engine/async/Promise.h"
#include "models/Messages.h"

namespace Game {

class UIView;

// How an offer that opens by itself came about, and who wants to know that the player sees it.
struct OfferOccasion {
    std::string channel = "Interstitial";  // for analytics
    // The offer waits until nothing else covers this screen; if the player leaves the screen, the promise is rejected.
    // Without a screen it opens at once.
    Ref<UIView> screen{};
    std::function<void()> whenShown{};
};

// Shows one offer that the server has sent, over everything. Resolves with true when the player has gone to the store.
// Resolves with false when there is nothing more to wait for: the player has closed the offer, or has bought it and
// seen the contents, or it could not be shown.
Promise<bool> processInterstitialItem(const std::shared_ptr<InterstitialItem>& interstitialItem,
                                      const OfferOccasion& occasion = {});

}
