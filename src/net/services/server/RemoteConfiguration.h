#pragma once
#include "net/services/DivoServiceApi.h"
#include "server/GameServer.h"

namespace Game {

// What the server has clients switch while they run, and keeps to itself: content/events/remote.json. Clients hear of
// it when they come.
DivoConfigs remoteConfiguration(const GameServer& server);

}
