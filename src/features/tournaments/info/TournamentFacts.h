#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/info/TournamentDetailItem.h"

namespace Game {

struct MatchInfo;

// How the player stands in a stage, in a few words. Empty when there is nothing to say.
struct RoundStatus {
    enum class Kind { NONE, MISSED_CUT, ADVANCED, IN_PROGRESS, COMPLETED, STARTS };
    Kind kind = Kind::NONE;
    std::string text;
    static RoundStatus of(const TournamentInfo& tournament, int viewedStage, const MatchInfo* roundUnderWay);
};

// What comes next in a tournament, and when.
struct StageCountdown {
    std::string text;  // "Ends in"
    Duration left{};
    static StageCountdown of(const TournamentConfigItem& config);
};

// One fact about a round, with its usual icon.
TournamentDetailItem::ItemData factOf(TournamentDetailItem::DetailType type, const TournamentConfigItem& config,
                                      const TournamentConfigItem::DivisionConfig& division,
                                      const TournamentConfigItem::DivisionStageConfig& stage);

// The facts that players want to know before they enter a round, line by line, for one division and stage.
std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage);

}
