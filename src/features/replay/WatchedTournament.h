#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "ui/views/Window.h"

namespace Game {

// The data for opening the mode that shows the round of a tournament's featured player while it is being played
// (replayTournamentGameMode).
struct WatchedTournament {
    TournamentInfoPointer tournamentInfo;
};
inline constexpr Window<WatchedTournament> replayTournamentGameMode{
    "Blueprints/Screens/Gameplay/ReplayTournamentGameMode", LayerType::Gameplay};

}
