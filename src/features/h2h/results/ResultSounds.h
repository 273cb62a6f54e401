#pragma once
#include "engine/object/Object.h"
#include "models/RewardGrants.h"

namespace Game {

// How a hole or a match has ended for the player: a moment of suspense, then the result. Ends with the screen.
void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result);

}
