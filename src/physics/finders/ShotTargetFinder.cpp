/*
 * Picks aiming points from the locators along a hole, either by stroke count or by how far a carry
 * reaches. For the latter, FindFarthestPointUsingLocators() finds the leg of the route on which
 * the carry ends, cuts it with a circle of that radius around the ball and, if asked, passes the
 * point through getSafePoint(). The choice of the leg leaves height out.
 */
#include "physics/finders/ShotTargetFinder.h"

#include "physics/finders/GolferBase.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

// Stands for "no locator"; callers can tell it only by its value.
static constexpr Vec3 noLocator{1, 1, 1};

static Vec3 locatorAt(int index, const std::vector<Vec3>& locators) {
    if (locators.empty()) return noLocator;
    // An index past the end gives the last locator: 4 among three becomes 2.
    return locators[std::size_t(std::clamp(index, 0, int(locators.size()) - 1))];
}

Vec3 ShotTargetFinder::FindPar4Locator(int, int index, const std::vector<Vec3>& locators) {
    return locatorAt(index, locators);
}
Vec3 ShotTargetFinder::FindPar5Locator(int, int index, const std::vector<Vec3>& locators) {
    return locatorAt(index, locators);
}

Vec3 ShotTargetFinder::FindNextAimingLocatorPosition(const GolferBase& golfer, int par, int strokeCount,
                                                     const std::vector<Vec3>& locators, bool) {
    const int index = golfer.teeShot() ? 0 : std::max(strokeCount, 0);
    if (par == 5) return FindPar5Locator(par, index, locators);
    if (par == 4) return FindPar4Locator(par, index, locators);
    return par == 3 ? locatorAt(0, locators) : noLocator;
}

Vec3 ShotTargetFinder::FindFarthestPointUsingLocators(const Vec3& ballPosition, const Vec3& pinPosition,
                                                      const std::vector<Vec3>& locators,
                                                      const std::vector<int>& locatorCurveIndex,
                                                      float maxDistanceInFeet, bool noHazardPoints) {
    const std::size_t count = locators.size();
    std::size_t reachable = 0;
    // With locators 500, 300 and 200 feet from the ball and a carry of 250, this stops at index 2.
    // The leg then runs from that locator to the one at index 1, and the circle crosses it.
    while (reachable < count && glm::length(Vec2(locators[reachable].x - ballPosition.x,
                                                 locators[reachable].z - ballPosition.z)) > maxDistanceInFeet)
        ++reachable;
    if (reachable < count)
        for (std::size_t k = 1; k < locatorCurveIndex.size(); ++k)
            if (locatorCurveIndex[k] == int(reachable))
                return locators[reachable];  // the start of a curve is aimed at directly

    Vec3 from = ballPosition, to = pinPosition;
    // Nothing is in reach, so the leg starts at the ball and leads to the locator furthest from
    // the pin.
    if (reachable == count && count > 0)
        to = locators.back();
    else if (count > 0)
        from = locators[reachable], to = reachable == 0 ? pinPosition : locators[reachable - 1];
    auto crossings = GolfPhysicsUtils::FindSegmentCircleIntersetions2D(from, to, ballPosition, maxDistanceInFeet);
    if (!crossings || crossings->empty()) return count > 0 ? locators[0] : pinPosition;
    const Vec3 point = crossings->front();
    if (!noHazardPoints) return point;
    // The modulo turns reachable == count into index 0, as there is no locator at count.
    return getSafePoint(point, count > 0 ? locators[reachable % count] : ballPosition);
}

Vec3 ShotTargetFinder::getSafePoint(const Vec3& pt, const Vec3& locatorPosition) {
    const auto& boundaries = World::current().part<CurrentHole>().boundaryManager;
    Boundary* hazard = nullptr;
    if (!boundaries || !boundaries->isPointInHazard(pt, &hazard)) return pt;
    auto crossing = hazard->findCrossing({locatorPosition.x, locatorPosition.z}, {pt.x, pt.z});
    if (!crossing) return locatorPosition;
    const Vec3 edge(crossing->x, 0, crossing->y);
    return edge + OFFSET * normalized(edge - pt);
}

}
