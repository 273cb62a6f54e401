#pragma once
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/info/TournamentDetailItem.h"

namespace Game {

// One thing to know of a round, with its usual icon.
TournamentDetailItem::ItemData factOf(TournamentDetailItem::DetailType type, const TournamentConfigItem& config,
                                      const TournamentConfigItem::DivisionConfig& division,
                                      const TournamentConfigItem::DivisionStageConfig& stage);

// What a player wants to know of a round before he enters it, line by line, for one division and stage.
std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage);

}
