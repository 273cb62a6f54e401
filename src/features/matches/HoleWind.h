#pragma once
#include "features/matches/MatchInfo.h"

namespace Game {

// The wind of a hole's next shot: its winds take turns, stroke by stroke. None without any.
inline std::optional<MatchWindInfo> roundWind(const MatchHoleInfo& hole, int strokes) {
    if (hole.wind.empty()) return std::nullopt;
    return hole.wind[std::size_t(std::max(0, strokes)) % hole.wind.size()];
}

}
