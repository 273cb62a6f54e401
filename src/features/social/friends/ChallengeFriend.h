#pragma once
#include <string>

#include "engine/async/Failure.h"

namespace Game {

// Invites a friend to a match: the player chooses the tour, then both wait in the lobby. Returns false when the friend
// has already invited the player, who is then told so. The caller need not stay alive until it is done.
bool challengeFriend(const std::string& friendId, const std::string& name, bool isOnline);
bool isChoosingTourForFriend();                          // the screen that `challengeFriend` opens is showing
std::string winsAndLosses(const std::string& friendId);  // of the player against this friend: "2 – 0"

}
