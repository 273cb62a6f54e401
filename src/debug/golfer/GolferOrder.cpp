/*
 * Turns a test into an order for the golfer, and judges the shots that come back. `of` measures
 * from the ball, so the ball must already lie where the shot starts. `judge` looks at the last
 * shot and the number of shots, and sets isHoled, needed and result in the row.
 */
#include "debug/golfer/GolferOrder.h"

#include "engine/text/PlainText.h"

namespace Game {

GolferOrder GolferOrder::of(const GameTest& test, const Vec3& ball, const Vec3& cup) {
    if (const auto* whole = dynamic_cast<const IMultipleShotTest*>(&test))
        return {.strokes = std::max(1, whole->getDesiredStrokes())};
    if (const auto* tie = dynamic_cast<const TieBreakerTest*>(&test))
        return {.target = cup, .least = tie->getMinDistance(), .most = tie->getMaxDistance()};
    constexpr float nearEnough = 10, shareOfWay = 0.05f;
    const auto* fixed = dynamic_cast<const FixedSingleShotLocationTest*>(&test);
    if (fixed && fixed->getEndLocation() != Vec3(0)) {
        const Vec3 end = fixed->getEndLocation();
        return {.target = end, .most = std::max(nearEnough, shareOfWay * glm::distance(ball, end))};
    }
    // With the cup 300 ft away, a shot passes if it ends 0 to 300 ft from it.
    return {.target = cup, .most = glm::distance(ball, cup)};  // any place nearer to the cup than now
}

std::string GolferOrder::text() const {
    return strokes ? std::to_string(strokes) : formatted("%.0f-%.0f ft", least, most);
}

void GolferOrder::judge(const CPUGolferSimToScore::Shots& shots, const Vec3& cup, GameTestReport::Row& row) const {
    const ShotResultsDataModel& last = *shots.back().shotResultsData;
    const int played = int(shots.size());
    row.isHoled = last.isBallInCup;
    bool isAsAsked = false;
    if (strokes) {
        row.needed = (row.isHoled ? "" : "more than ") + std::to_string(played);
        isAsAsked = row.isHoled && played == strokes;
    } else {
        // A ball in the cup is measured from the cup and not from stopPosition. If the cup is also
        // the target, the gap is 0, which misses an order whose `least` is above 0.
        const float gap = glm::distance(row.isHoled ? cup : last.stopPosition, target);
        row.needed = last.isNonPlayable() ? "lost" : formatted("%.1f ft", gap);
        isAsAsked = !last.isNonPlayable() && gap >= least && gap <= most;
    }
    row.result = isAsAsked ? GameTestReport::Result::Passed : GameTestReport::Result::Missed;
}

}
