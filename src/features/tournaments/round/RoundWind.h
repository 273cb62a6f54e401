#pragma once
#include "features/matches/HoleWind.h"
#include "models/TournamentConfig.h"

namespace Game {

// A number that goes with a text, the same on every machine.
std::int32_t seedOf(std::string_view text);

// In practice it blows a little otherwise, so that nobody learns the real one: the same way for the same match, attempt
// and wind.
struct PracticeWind {
    std::string matchId;
    int holeAttempt = 0, windIndex = 0;
    MatchWindInfo vary(MatchWindInfo wind, const TournamentConfigItem::DivisionStageConfig& stage) const;
};

}
