#pragma once
#include "features/matches/MatchInfo.h"

namespace Game {

// The wind of a hole's next shot. The hole's winds take turns, stroke by stroke; none if it has none.
inline std::optional<MatchWindInfo> roundWind(const MatchHoleInfo& hole, int strokes) {
    if (hole.wind.empty()) return std::nullopt;
    return hole.wind[std::size_t(std::max(0, strokes)) % hole.wind.size()];
}

}
