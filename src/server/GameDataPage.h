#pragma once
#include "models/GlobalGameData.h"
#include "server/GameServer.h"

namespace Game {

// The static game data, as the other pages may read them too. Put together at first use.
const GlobalGameData& gameDataOf(GameServer& server);

}
