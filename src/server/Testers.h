#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// Whether the player of this call may use the commands for testers. To others they answer as well, and change nothing: a
// refusal would start their game anew.
inline bool isTester(const ServerCall& call) {
    return call.player.get<User>().hasPermission(UserPermission::SUPERUSER);
}

}
