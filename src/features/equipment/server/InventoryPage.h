#pragma once
#include "models/User.h"
#include "server/GameServer.h"

namespace Game {

// The player's own, to be changed. Everybody has one.
Inventory& inventoryOf(ServerCall& call);
InventoryBag* bagOf(Inventory& inventory);  // the selected one, or none

// Say in the call's sideband that this is new.
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryClub>& club);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryBall>& ball);
void tellChanged(ServerCall& call, const std::shared_ptr<InventoryPin>& pin);
void tellPinPlaces(ServerCall& call);  // of the selected bag

}
