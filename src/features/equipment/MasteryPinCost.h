#pragma once
#include "models/GlobalGameData.h"
#include "models/TournamentConfig.h"

// How many mastery pins a player spends who plays with them. The client shows these figures, and the server takes them.
namespace Game::MasteryPinCost {

int ofMatch(const GlobalGameData& gameData);
int ofBattle(const GlobalGameData& gameData, int stages);
int ofTournament(const GlobalGameData& gameData, const TournamentConfigItem::DivisionConfig& division);

}
