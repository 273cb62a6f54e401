#pragma once
#include "net/services/DivoServiceApi.h"
#include "server/GameServer.h"

namespace Game {

// The settings in content/events/remote.json, which the server can change in clients while they run. Clients get them
// when they connect, and the server follows them too.
DivoConfigs remoteConfiguration(GameServer& server);

}
