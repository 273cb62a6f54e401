#include "models/HoleResult.h"

#include <algorithm>

#include "core/text/Translation.h"

namespace Game {

HoleResult getHoleResultByParRelative(int parRelative) {
    return HoleResult(std::clamp(parRelative + int(HoleResult::Par), int(HoleResult::Invalid), int(HoleResult::Over)));
}
int getParRelativeByHoleResult(HoleResult holeResult) { return int(holeResult) - int(HoleResult::Par); }

std::string getHoleResultText(HoleResult holeResult) {
    static constexpr std::string_view keys[] = {"hole-in-one", "dbl-eagle", "eagle", "birdie", "par", "bogey"};
    if (holeResult == HoleResult::Over) return {};
    if (holeResult >= HoleResult::HoleInOne && holeResult <= HoleResult::Bogey)
        return translate("game", "hole.result." + std::string(keys[int(holeResult) - 1]));
    return translate("game", "hole.result.over", {{"value", std::to_string(getParRelativeByHoleResult(holeResult))}});
}

}
