#pragma once
#include "features/tournaments/TournamentInfo.h"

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

}
