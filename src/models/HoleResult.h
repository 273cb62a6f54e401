#pragma once
#include <string>

namespace Game {

// What a hole is worth against its par. Where a header only hands it on, `enum class HoleResult;` is enough.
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

HoleResult getHoleResultByParRelative(int parRelative);  // strokes over par; what is beyond the list is Over
int getParRelativeByHoleResult(HoleResult holeResult);
std::string getHoleResultText(HoleResult holeResult);  // in the player's language; empty for Over

}
