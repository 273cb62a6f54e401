#pragma once
#include <string>

#include "engine/async/Failure.h"

namespace Game {

// Invites a friend to a match: the player chooses the tour, then both wait in the lobby. False when the friend has
// invited him already; then he reads that. Needs nobody who asked for it any more.
bool challengeFriend(const std::string& friendId, const std::string& name, bool isOnline);
bool isChoosingTourForFriend();  // on the screen that this has opened

}
