/*
 * Turns a battle's configuration and a starting time into the deadlines of its stages, and a
 * shot's resting place into points. latestEnd builds one BattleClock after another, so a change to
 * one of the durations moves the end of the whole battle.
 */
#include "features/battles/service/BattleRules.h"

#include <cmath>

namespace Game {

static constexpr Duration loadsFirst = 5s;  // time to load the mode with the first hole
static constexpr Duration untilInputIsTold = 6s, untilWindow = 11s, untilResults = 5s, longestWait = 7s;

BattleClock::BattleClock(const BattleConfig& battle, int stage, Instant start) {
    if (stage == 0) start += loadsFirst;
    inputTold = start + untilInputIsTold;
    windowOpens = start + untilWindow;
    // An index outside the stages makes at throw std::out_of_range instead of reading past the
    // end.
    windowCloses = windowOpens + std::chrono::seconds(battle.stages.at(std::size_t(stage)).secondsPerRound);
    results = windowCloses + untilResults;
    // Stage 0 with 60-second rounds, started at second 0: input told at 11, window from 16 to 76,
    // results at 81, at the latest 88.
    latestResults = results + longestWait;
}

Instant latestEnd(const BattleConfig& battle, Instant start) {
    Instant end = start;
    for (int stage = 0; stage < int(battle.stages.size()); ++stage) {
        // A second stage like it starts at 88 + 8 + 2 = 98.
        if (stage > 0) end += BattleClock::resultsAreShown + BattleClock::untilNextStage;
        end = BattleClock(battle, stage, end).latestResults;
    }
    return end;
}

MatchHoleInfo holeOf(const BattleConfig::StageConfig& stage) {
    MatchHoleInfo hole;
    hole.course = stage.holeInfo.course, hole.hole = stage.holeInfo.hole, hole.wind = stage.wind;
    if (!stage.shotDefns.empty()) hole.pin = stage.shotDefns.front().pinIndex;
    return hole;
}

static int rounded(float value) { return int(std::nearbyint(value)); }  // halves go to the even one

BattleScore BattleScore::of(const BattleConfig::TiebreakerPoints& points, float multiplier, bool isOnGreen,
                            bool isHoled, float feetToInnerLip) {
    constexpr float inches = 12;
    BattleScore score{.inchesToLip = std::max(1, rounded(feetToInnerLip * inches))};
    if (!isOnGreen && !isHoled) return score;
    score.points = isHoled ? points.holeOutGir + points.holeInOne
                           : std::max(points.minPoints, points.maxPoints - score.inchesToLip);
    if (multiplier != 0) score.points = rounded(float(score.points) * multiplier);
    return score;
}

}
