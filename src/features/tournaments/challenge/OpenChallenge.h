#pragma once
#include "engine/async/Promise.h"
#include "features/tournaments/Challenge.h"

namespace Game {

// At BlueprintPaths::TournamentInfoVIPScreen.
struct TournamentInfoVipLoadData {
    ChallengePointer challenge;
};

// To the screen of a challenge, from wherever the player is in the menus: from a list, a banner or a link. Whatever
// lies over them closes. Rejected when it cannot be shown.
engine::Promise<> openChallenge(ChallengePointer challenge);

}
