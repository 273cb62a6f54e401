#pragma once
#include "engine/async/Promise.h"
#include "features/tournaments/Challenge.h"

namespace Game {

// For BlueprintPaths::TournamentInfoVIPScreen.
struct TournamentInfoVipLoadData {
    ChallengePointer challenge;
};

// Opens the screen of a challenge from anywhere in the menus: from a list, a banner or a link. Windows over the menus
// close. Rejected when the screen cannot be shown.
engine::Promise<> openChallenge(ChallengePointer challenge);

}
