#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "models/GlobalGameData.h"
#include "models/Inventory.h"

namespace Game {

// In some tournaments everybody plays with the same bag. If it has no ball, players use their own balls and pins.
const ClubBagItem* lentBagOf(const TournamentInfo& tournament);  // or none
void fillWith(Inventory& inventory, const ClubBagItem& lent);    // its clubs and its ball, as far as it has them

}
