#pragma once
#include "features/leaderboards/CrestalCupServiceApi.h"

// What the pages of the server tell the cup's page (GameServer::tell).
namespace Game {

// A stage that the player has finished, of a tournament that counts for the cup, is over. Without a cup that ran at its
// end, `stats` stays empty.
struct CupTournamentEnded {
    Instant end{};
    CrestalCupLeaderboard::Entry::TournamentEntry result;  // its points follow from the place in that stage
    std::optional<CrestalCupStats>& stats;
};

// A battle that counts for the cup is over for the player; `stats` as above.
struct CupBattleEnded {
    int rank = 0, stages = 0;  // his place, and how many stages he has played
    int scored = 0;            // in all of them
    std::optional<CrestalCupStats>& stats;
};

// A cup is about to be settled: what was over before it has to be settled first.
struct CupAboutToEnd {};

}
