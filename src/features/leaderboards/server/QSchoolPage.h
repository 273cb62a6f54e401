#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// Whether this player may use it. What no step opens is open to all who are at the school.
bool hasSchoolOpened(GameServer& server, const User& user, QSchoolUnlock feature);

// Everything that the school opens is open to this player from now on, and nothing waits for him there.
void finishQSchool(GameServer& server, ServerPlayer& player);

}
