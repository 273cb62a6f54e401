/*
 * Sets one flag in the player's settings and saves them only if it was not set before.
 */
#include "account/Visits.h"

#include "account/UserServiceApi.h"

namespace Game {

bool noteVisit(bool GlobalSettings::*hasViewed) {
    const auto& settings = player().clientSettings;
    if (std::exchange(*settings.*hasViewed, true)) return false;
    getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
    return true;
}

}
