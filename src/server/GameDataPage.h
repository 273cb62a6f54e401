#pragma once
#include "models/GlobalGameData.h"
#include "server/GameServer.h"

namespace Game {

// The static game data, which other pages may read too. It is put together at first use.
const GlobalGameData& gameDataOf(GameServer& server);

}
