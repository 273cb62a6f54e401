#pragma once
#include "features/matches/MatchActions.h"

namespace Game {

// For reports of crashes: what the player has told the server of his match. Never fails its caller.
void leaveMatchBreadcrumb(const UserMatchAction& action);

}
