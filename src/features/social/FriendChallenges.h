#pragma once
#include "engine/async/Promise.h"

namespace Game {

// Shows the invitations to friendly matches that the player has put off, as soon as the moment suits. For screens on
// which the player has time for a match: the main menu calls it whenever the player comes home.
void bringBackChallenges();

}
