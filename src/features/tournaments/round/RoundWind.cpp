/*
 * Makes the wind of a practice: vary hashes match, attempt and wind into a seed, then changes
 * speed and angle by what pick draws.
 */
#include "features/tournaments/round/RoundWind.h"

#include "engine/math/ContentHash.h"
#include "engine/random/Random.h"

namespace Game {

std::int32_t seedOf(std::string_view text) {
    const std::uint64_t hash = ContentHash().add(text).value();
    return std::int32_t(std::uint32_t(hash ^ hash >> 32));
}

// A range of a single step always gives its lower end.
static int pick(Random& random, int least, int most) {
    // Without a draw the generator does not move on, so a changed range can also change the draws
    // after it.
    return most - least > 1 ? random.between(least, most + 1) : least;
}

MatchWindInfo PracticeWind::vary(MatchWindInfo wind, const TournamentConfigItem::DivisionStageConfig& stage) const {
    Random random(std::uint32_t(seedOf(matchId + std::to_string(holeAttempt) + std::to_string(windIndex))));
    if (stage.practiceWindVaryMin && stage.practiceWindVaryMax)
        wind.speed += wind.speed * float(pick(random, *stage.practiceWindVaryMin, *stage.practiceWindVaryMax)) / 100;
    if (stage.practiceWindVaryAngleMin && stage.practiceWindVaryAngleMax) {
        const int turn = pick(random, *stage.practiceWindVaryAngleMin, *stage.practiceWindVaryAngleMax);
        wind.angle += random.unit() >= 0.5f ? turn : -turn;
        // The remainder keeps its sign, hence the added 360: -10 becomes 350.
        wind.angle = (wind.angle % 360 + 360) % 360;
    }
    return wind;
}

}
