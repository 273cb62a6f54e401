#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// Whether this player may use a feature. Whatever no step opens is open to everybody who is at the school.
bool hasSchoolOpened(GameServer& server, const User& user, QSchoolUnlock feature);

// From now on everything that the school opens is open to this player, and no reward waits there.
void finishQSchool(GameServer& server, ServerPlayer& player);

}
