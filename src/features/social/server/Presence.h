#pragma once
#include "features/social/FriendData.h"
#include "server/GameServer.h"

namespace Game {

// Whether somebody is online, as friends see it: players may hide, and a short cut of the connection is not noticed.
PresenceInfo presenceOf(GameServer& server, const std::string& userId);

}
