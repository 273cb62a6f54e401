#pragma once
#include "features/tournaments/info/TournamentDetailItem.h"
#include "features/tournaments/entry/RoundOffer.h"

namespace Game {

// What a player wants to know of a round before he enters it, line by line, for one division and stage.
std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage);

}
