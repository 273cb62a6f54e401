#pragma once
#include <vector>

#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

class GolferBase;

// Chooses points to aim at from those along the hole's route.
struct ShotTargetFinder {
    static constexpr float OFFSET = 1;  // feet beyond a hazard's edge

    static Vec3 FindNextAimingLocatorPosition(const GolferBase& golfer, int par, int strokeCount,
                                              const std::vector<Vec3>& locators, bool penalty);
    static Vec3 FindPar4Locator(int par, int index, const std::vector<Vec3>& locators);
    static Vec3 FindPar5Locator(int par, int index, const std::vector<Vec3>& locators);

    // The furthest point of the route that a carry reaches. The locators come by their distance to the pin, nearest
    // first, the indices where a curve starts in order. Without locators the route is the straight line to the pin.
    static Vec3 FindFarthestPointUsingLocators(const Vec3& ballPosition, const Vec3& pinPosition,
                                               const std::vector<Vec3>& locators,
                                               const std::vector<int>& locatorCurveIndex, float maxDistanceInFeet,
                                               bool noHazardPoints);
    // Moves a point out of a hazard, towards the locator. Returns the locator itself when no edge lies between them.
    static Vec3 getSafePoint(const Vec3& pt, const Vec3& locatorPosition);
};

}
