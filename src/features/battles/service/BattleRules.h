#pragma once
#include "features/matches/MatchInfo.h"
#include "models/BattleConfig.h"

// What both client and server work out of a battle's configuration.
namespace Game {

// When the parts of a stage begin and end. The server's clock waits for nobody.
struct BattleClock {
    static constexpr Duration resultsAreShown = 8s, untilNextStage = 2s;  // one after the other

    Instant inputTold, windowOpens, windowCloses, results, latestResults;
    BattleClock(const BattleConfig& battle, int stage, Instant start);
};
// When the last stage's results are there, at the latest, if the battle begins then.
Instant latestEnd(const BattleConfig& battle, Instant start);

// A stage of a battle as the hole of a match. Its flag is that of the first shot.
MatchHoleInfo holeOf(const BattleConfig::StageConfig& stage);

// What a shot in a battle is worth by itself: the nearer to the cup, the more. Beside the green it is worth nothing.
struct BattleScore {
    int points = 0;
    int inchesToLip = 1;  // to the cup's lip; also from beside the green

    // `feetToInnerLip` counts from where the ball rests. A `multiplier` of 0 changes nothing.
    static BattleScore of(const BattleConfig::TiebreakerPoints& points, float multiplier, bool isOnGreen, bool isHoled,
                          float feetToInnerLip);
};

}
