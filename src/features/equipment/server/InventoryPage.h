#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// The player's own inventory, to be changed. Everybody has one.
Inventory& inventoryOf(ServerCall& call);
InventoryBag* bagOf(Inventory& inventory);  // the selected one, or none

// These say in the call's sideband what has changed.
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryClub>& club);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryBall>& ball);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryPin>& pin);
void tellPinPlaces(ServerCall& call);  // of the selected bag

}
