#pragma once
#include "features/store/StoreServiceApi.h"
#include "models/User.h"

namespace Game {

// Special offers that matter take turns in being seen first: each start of the game shows the next one, and after a while
// it begins anew. Where it stands is kept with the player's settings.
class OfferRotation {
public:
    // When the store opens. `pause` is none as long as there is no game data; then all stays as it is.
    void begin(GlobalSettings& settings, Instant now, std::optional<Duration> pause);
    // Notes it in the settings, too. Empty when no offer has a priority.
    enum class Opening { FirstOfThisStart, Later };
    const std::string& choose(GlobalSettings& settings, const StoreItems& offers, Opening opening);
    // Whether the settings have to be saved; once for each change.
    bool takeChange(const GlobalSettings& settings);

private:
    std::string current, savedId;
    std::optional<Instant> savedPause;
};

}
