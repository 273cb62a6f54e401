#pragma once
#include "server/GameServer.h"

namespace Game {

void endAccount(GameServer& server, ServerPlayer& player);
bool endAccountIfDue(GameServer& server, ServerPlayer& player);  // as its player has asked; false while it stays

}
