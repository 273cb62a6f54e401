#pragma once
#include "features/minigames/MiniGamesServiceApi.h"

namespace Game {

// Free shots are used first. If none of either kind are left, the next one is a paid shot.
inline MiniGameShotType nextShotOf(const MiniGameShots& shots) {
    return shots.freeShotsRemaining > 0 ? MiniGameShotType::free : MiniGameShotType::paid;
}

inline bool isOfHole(const LuckyShotRewardItem&, const LuckyShotConfig&) { return true; }  // they are for all holes
inline bool isOfHole(const MiniGamesRewardItem& row, const MiniGameConfig& config) {
    return row.holeIndex + 1 == config.miniGameHole;
}

// What a ring pays in this event, by the rows of the game data; null if it pays nothing. The first row counts.
template <class Row, class Config>
const Row* rewardOfRing(const std::vector<Row>& rows, const Config& config, MiniGameShotType shotType, int ring) {
    const auto found = std::ranges::find_if(rows, [&](const Row& row) {
        return row.difficultyLevel == config.difficultyLevel && row.shotType == shotType && row.ringIndex == ring &&
               isOfHole(row, config);
    });
    return found == rows.end() ? nullptr : &*found;
}

}
