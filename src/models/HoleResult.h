#pragma once
#include <string>

namespace Game {

// The result of a hole compared with its par. A header that only passes it on can declare it with `enum class
// HoleResult;`.
enum class HoleResult {
    Invalid,
    HoleInOne,
    DoubleEagle,
    Eagle,
    Birdie,
    Par,
    Bogey,
    DoubleBogey,
    Over_3,
    Over_4,
    Over_5,
    Over_6,
    Over_7,
    Over_8,
    Over_9,
    Over_10,
    Over,
};

HoleResult getHoleResultByParRelative(int parRelative);  // strokes over par; Over if the list has no name for it
int getParRelativeByHoleResult(HoleResult holeResult);
std::string holeResultKey(HoleResult holeResult);      // of the result's word; empty for those that only have a number
std::string getHoleResultText(HoleResult holeResult);  // in the player's language; empty for Over

}
