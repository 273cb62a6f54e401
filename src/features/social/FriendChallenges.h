#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Invitations to friendly matches that the player has put off come back, as soon as the moment suits. For screens on
// which he has time for one: the menu does it whenever he comes home.
void bringBackChallenges();

}
