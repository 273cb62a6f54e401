#pragma once
#include "models/User.h"

namespace Game {

// Whether the player has bought the pass of the season that runs.
bool hasSeasonPass(const User& user);
}
