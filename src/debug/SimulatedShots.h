#pragma once
#include "play/input/Golfer.h"

namespace Game {

// Lets testers see other players' shots. Five golfers who do not exist shoot from the player's place, each a little
// harder than the one before. They appear as the ghosts of RemoteShotManager, once their flights have been computed.
void simulateRemoteShots(Object* owner, const Golfer& player);

}
