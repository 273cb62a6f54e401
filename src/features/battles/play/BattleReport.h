#pragma once
#include "features/battles/BattleServiceApi.h"

namespace Game {

class Ball;

// What analytics is told about a battle.
struct BattleReport {
    BattleMatchSessionPointer battle{};
    std::string mode{};  // the mode's name, as in all reports

    void startOfStage(const Wind& wind) const;
    Json::Object endOfShot(const Ball& ball, int strokes, int stage, int score, int inchesToCup);
    void stageResults(int stage, std::string_view result) const;
    void end(int stage, bool isEliminated) const;

    std::string lieStart = "on-tee";  // of the next shot
};

}
