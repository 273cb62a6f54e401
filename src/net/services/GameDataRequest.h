#pragma once
#include "models/GameDataService.h"
#include "net/services/UpdatedGameDataRequest.h"

namespace Game {

// How the GameDataService reaches the server.
GameDataService::Fetch fetchGameData(RequestServiceApi& requests);

}
