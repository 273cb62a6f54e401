#pragma once
#include "engine/async/Promise.h"
#include "models/Messages.h"

namespace Game {

class UIView;

// Where an offer comes from by itself, and who wants to know that the player sees it.
struct OfferOccasion {
    std::string channel = "Interstitial";  // for analytics
    // It waits until nothing else lies over this screen; the promise is rejected when the player leaves that. Without
    // one it opens at once.
    Ref<UIView> screen{};
    std::function<void()> whenShown{};
};

// Shows one offer that the server has sent, over everything. Resolves with true when the player went to the store, and
// with false when there is nothing more to wait for: he closed it, has bought and seen what he got, or it could not be
// shown.
Promise<bool> processInterstitialItem(const std::shared_ptr<InterstitialItem>& interstitialItem,
                                      const OfferOccasion& occasion = {});

}
