#pragma once
#include "features/matches/HoleWind.h"
#include "features/tournaments/TournamentInfo.h"
#include "models/GlobalGameData.h"
#include "models/Inventory.h"
#include "models/TournamentConfig.h"

namespace Game {

// In some tournaments everybody plays with the same bag. If it has no ball, players use their own balls and pins.
const ClubBagItem* lentBagOf(const TournamentInfo& tournament);  // or none
void fillWith(Inventory& inventory, const ClubBagItem& lent);    // its clubs and its ball, as far as it has them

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
