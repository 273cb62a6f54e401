#pragma once
#include <string>

#include "features/tournaments/TournamentInfo.h"
#include "ui/views/Window.h"

// The modes that show somebody's round while it is being played.
namespace Game {

// A featured player's battle.
struct WatchedBattle {
    std::string battleId, userId;
};
inline constexpr Window<WatchedBattle> replayBattleGameMode{"Blueprints/Screens/Gameplay/ReplayBattleGameMode",
                                                            LayerType::Gameplay};

// The round of a tournament's featured player.
struct WatchedTournament {
    TournamentInfoPointer tournamentInfo;
};
inline constexpr Window<WatchedTournament> replayTournamentGameMode{
    "Blueprints/Screens/Gameplay/ReplayTournamentGameMode", LayerType::Gameplay};

}
