#pragma once
#include "features/tournaments/TournamentWindows.h"

namespace Game {

// Tells analytics how a round has ended: the player's new row, and the best one before it, if there was one.
void tellEndOfRound(const std::string& tournamentId, const TournamentConfigItem& config,
                    const std::optional<TournamentEntry>& activeEntry, const TournamentLeaderboard::Entry& row,
                    const TournamentLeaderboard::Entry* previous);

}
