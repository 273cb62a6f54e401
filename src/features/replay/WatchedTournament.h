#pragma once
#include "features/tournaments/TournamentInfo.h"

namespace Game {

// The data for opening the mode that shows the round of a tournament's featured player while it is being played
// (BlueprintPaths::ReplayTournamentGameMode).
struct WatchedTournament {
    TournamentInfoPointer tournamentInfo;
};

}
