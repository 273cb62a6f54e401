#pragma once
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/info/TournamentDetailItem.h"

namespace Game {

// One fact about a round, with its usual icon.
TournamentDetailItem::ItemData factOf(TournamentDetailItem::DetailType type, const TournamentConfigItem& config,
                                      const TournamentConfigItem::DivisionConfig& division,
                                      const TournamentConfigItem::DivisionStageConfig& stage);

// The facts that players want to know before they enter a round, line by line, for one division and stage.
std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage);

}
