#pragma once
#include "server/GameServer.h"

namespace Game {

// Whether the host wants terms accepted that this player has not accepted yet. They are asked at once.
bool askForTerms(ServerCall& call);

}
