#pragma once
#include "features/store/StoreServiceApi.h"
#include "models/User.h"

namespace Game {

// Decides which of the important special offers is seen first. Each start of the game shows the next one, and after a
// while the rotation begins again. The present offer is kept in the player's settings.
class OfferRotation {
public:
    // Call it when the store opens. `pause` is none as long as there is no game data; then nothing changes.
    void begin(GlobalSettings& settings, Instant now, std::optional<Duration> pause);
    // Returns the offer to show first, and notes it in the settings. Empty if no offer has a priority.
    enum class Opening { FirstOfThisStart, Later };
    const std::string& choose(GlobalSettings& settings, const StoreItems& offers, Opening opening);
    // Whether the settings have to be saved. True once for each change.
    bool takeChange(const GlobalSettings& settings);

private:
    std::string current, savedId;
    std::optional<Instant> savedPause;
};

}
