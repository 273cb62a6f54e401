#pragma once
#include "models/User.h"

namespace Game {

// Remembers, for all devices of the player, that they have been somewhere: noteVisit(&GlobalSettings::hasViewedReplays).
// Returns whether it was the first time.
bool noteVisit(bool GlobalSettings::*hasViewed);

}
