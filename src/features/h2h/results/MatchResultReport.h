#pragma once
#include "engine/object/Object.h"
#include "features/h2h/results/MatchGains.h"
#include "models/RewardGrants.h"

namespace Game {

// Reports the result to analytics, once for each match whose end somebody has seen. It fetches the opponent's division.
void tellMatchResult(const H2HMatchSession& session, const MatchGains& gains);

// How a hole or a match has ended for the player: a moment of suspense, then the result. Ends with the screen.
void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result);

}
