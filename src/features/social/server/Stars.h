#pragma once
#include "features/social/server/Residents.h"

namespace Game {

// Whether everybody knows this golfer, from a challenge or from battles with stars. Stars have a frame around their
// picture. They cannot be challenged to a match, but invite their friends, who then play for nothing.
bool isStar(GameServer& server, const Resident& resident);

}
