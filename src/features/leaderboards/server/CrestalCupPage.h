#pragma once
#include "features/leaderboards/CrestalCupServiceApi.h"

// What the server's other pages tell the cup's page (GameServer::tell).
namespace Game {

// A stage of a tournament that counts for the cup is over, and the player has finished it. `stats` stays empty when no
// cup ran at the end of the stage.
struct CupTournamentEnded {
    Instant end{};
    CrestalCupLeaderboard::Entry::TournamentEntry result;  // its points follow from the place in that stage
    std::optional<CrestalCupStats>& stats;
};

// A battle that counts for the cup is over for the player; `stats` as above.
struct CupBattleEnded {
    int rank = 0, stages = 0;  // the place, and how many stages were played
    int scored = 0;            // in all of them
    std::optional<CrestalCupStats>& stats;
};

// A cup is about to be settled: results from before its end have to be settled first.
struct CupAboutToEnd {};

}
