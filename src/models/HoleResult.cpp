/*
 * Converts between a score relative to par and a HoleResult, and finds the text for it. The key is
 * available separately from its translation.
 */
#include "models/HoleResult.h"

#include <algorithm>

#include "core/text/Translation.h"

namespace Game {

HoleResult getHoleResultByParRelative(int parRelative) {
    // Par is 5, so -4 gives HoleInOne and +11 or more gives Over.
    return HoleResult(std::clamp(parRelative + int(HoleResult::Par), int(HoleResult::Invalid), int(HoleResult::Over)));
}
int getParRelativeByHoleResult(HoleResult holeResult) { return int(holeResult) - int(HoleResult::Par); }

std::string holeResultKey(HoleResult holeResult) {
    static constexpr std::string_view words[] = {"hole-in-one", "dbl-eagle", "eagle", "birdie", "par", "bogey"};
    // An empty key means that the result has no word of its own; getHoleResultText then shows the
    // number.
    if (holeResult < HoleResult::HoleInOne || holeResult > HoleResult::Bogey) return {};
    return "hole.result." + std::string(words[int(holeResult) - 1]);
}

std::string getHoleResultText(HoleResult holeResult) {
    if (holeResult == HoleResult::Over) return {};
    if (const std::string key = holeResultKey(holeResult); !key.empty()) return translate("game", key);
    return translate("game", "hole.result.over", {{"value", std::to_string(getParRelativeByHoleResult(holeResult))}});
}

}
