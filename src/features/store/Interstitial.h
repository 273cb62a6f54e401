#pragma once
#include "engine/async/Promise.h"
#include "models/Messages.h"

namespace Game {

// Shows one offer that the server has sent, over everything. Resolves with true when the player went to the store, and
// with false when there is nothing more to wait for: he closed it, has bought and seen what he got, or it could not be
// shown. `channel`: where he met it.
Promise<bool> processInterstitialItem(const std::shared_ptr<InterstitialItem>& interstitialItem,
                                      const std::string& channel = "Interstitial");

}
