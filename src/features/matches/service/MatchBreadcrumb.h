#pragma once
#include "features/matches/MatchActions.h"

namespace Game {

// Notes what the player has told the server of the match, for crash reports. Never throws.
void leaveMatchBreadcrumb(const UserMatchAction& action);

}
