#pragma once
#include "features/tournaments/TournamentInfo.h"

namespace Game {

// With which the mode is opened that shows the round of a tournament's featured player while he plays
// (BlueprintPaths::ReplayTournamentGameMode).
struct WatchedTournament {
    TournamentInfoPointer tournamentInfo;
};

}
