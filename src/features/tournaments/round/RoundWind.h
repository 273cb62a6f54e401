#pragma once
#include "features/matches/MatchInfo.h"
#include "models/TournamentConfig.h"

namespace Game {

// Turns a text into a number, the same one on every machine.
std::int32_t seedOf(std::string_view text);

// The wind of a practice differs a little from the real one, so that nobody can learn the real one. It is always the
// same for the same match, attempt and wind.
struct PracticeWind {
    std::string matchId;
    int holeAttempt = 0, windIndex = 0;
    MatchWindInfo vary(MatchWindInfo wind, const TournamentConfigItem::DivisionStageConfig& stage) const;
};

}
