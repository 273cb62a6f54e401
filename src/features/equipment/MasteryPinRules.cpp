/*
 * Works out what an entry costs by multiplying a charge from the game data, with 1 as the
 * fallback, by its units.
 */
#include "features/equipment/MasteryPinRules.h"

namespace Game::MasteryPinCost {

static int charges(const GlobalGameData& gameData, const char* setting) {
    constexpr int usual = 1;
    return numberSetting(gameData, setting, usual);
}

int ofMatch(const GlobalGameData& gameData) { return charges(gameData, "courseMasteryPinChargesPerH2H"); }

int ofBattle(const GlobalGameData& gameData, int stages) {
    return charges(gameData, "courseMasteryPinChargesPerBattleStage") * std::max(1, stages);
}

int ofTournament(const GlobalGameData& gameData, const TournamentConfigItem::DivisionConfig& division) {
    constexpr int holesOfUnit = 9;
    int holes = 0;
    for (auto& stage : division.stages) holes += stage.numHoles();
    // Rounds up to started units of nine: 9 holes count 1, 10 count (10 + 8) / 9 = 2, and no holes
    // cost nothing.
    return charges(gameData, "courseMasteryPinChargesPer9Holes") * ((holes + holesOfUnit - 1) / holesOfUnit);
}

}
