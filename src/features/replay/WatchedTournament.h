#pragma once
#include "features/tournaments/TournamentInfo.h"
#include "ui/views/Window.h"

namespace Game {

// Shows the round of a tournament's featured player while it is being played.
struct WatchedTournament {
    TournamentInfoPointer tournamentInfo;
};
inline constexpr Window<WatchedTournament> replayTournamentGameMode{
    "Blueprints/Screens/Gameplay/ReplayTournamentGameMode", LayerType::Gameplay};

}
