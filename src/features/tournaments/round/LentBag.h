#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "models/GlobalGameData.h"
#include "models/Inventory.h"

namespace Game {

// Some tournaments are played with the same bag by everybody. Without a ball in it, each plays his own, and his pins.
const ClubBagItem* lentBagOf(const TournamentInfo& tournament);  // or none
void fillWith(Inventory& inventory, const ClubBagItem& lent);    // its clubs and its ball, as far as it has them

}
