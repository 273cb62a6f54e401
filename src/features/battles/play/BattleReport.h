#pragma once
#include "features/battles/BattleServiceApi.h"

namespace Game {

class Ball;

// What analytics hears of a battle.
struct BattleReport {
    BattleMatchSessionPointer battle{};
    std::string mode{};  // as all modes call themselves

    void startOfStage(const Wind& wind) const;
    Json::Object endOfShot(const Ball& ball, int strokes, int stage, int score, int inchesToCup);
    void stageResults(int stage, std::string_view result) const;
    void end(int stage, bool isEliminated) const;

    std::string lieStart = "on-tee";  // of the next shot
};

}
