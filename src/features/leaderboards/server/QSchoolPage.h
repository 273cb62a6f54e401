#pragma once
#include "server/GameServer.h"

namespace Game {

// Everything that the school opens is open to this player from now on, and nothing waits for him there.
void finishQSchool(GameServer& server, ServerPlayer& player);

}
