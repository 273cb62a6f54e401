#pragma once
#include "play/input/Golfer.h"

namespace Game {

// For testers of what a player sees of others: five golfers who do not exist shoot from where he stands, each shot a little
// harder than he would. They appear as the ghosts of RemoteShotManager, once their flights have been computed.
void simulateRemoteShots(Object* owner, const Golfer& player);

}
