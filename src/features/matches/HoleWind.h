#pragma once
#include "engine/random/Random.h"
#include "features/matches/MatchInfo.h"

namespace Game {

// The wind of a hole's next shot. The hole's winds take turns, stroke by stroke; none if it has none.
inline std::optional<MatchWindInfo> roundWind(const MatchHoleInfo& hole, int strokes) {
    if (hole.wind.empty()) return std::nullopt;
    return hole.wind[std::size_t(std::max(0, strokes)) % hole.wind.size()];
}

// Draws so many winds for a hole's description.
inline std::vector<MatchWindInfo> windsBetween(Random& random, int least, int most, int count) {
    std::vector<MatchWindInfo> winds;
    for (int i = 0; i < count; ++i) winds.push_back({float(random.between(least, most + 1)), random.between(0, 360)});
    return winds;
}

}
