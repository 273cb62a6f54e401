#pragma once
#include "engine/math/Functions.h"
#include "engine/math/Vector.h"

namespace Game {

using namespace engine;

// Calculations with lines, segments and the ground plane (y left out).
namespace MathUtil {

extern const Vec3 VECTOR3_NAN;  // means "no point"

enum class SegmentSide { Inside = 0, BeforeFirst = 1, BeyondSecond = 2 };

Vec3 ProjectPointOnLine(const Vec3& linePoint, const Vec3& lineVec, const Vec3& point);  // lineVec must have length 1
SegmentSide PointOnWhichSideOfLineSegment(const Vec3& linePoint1, const Vec3& linePoint2, const Vec3& point);
Vec3 ProjectPointOnLineSegment(const Vec3& linePoint1, const Vec3& linePoint2, const Vec3& point);
// The point nearest to the centre must lie on the segment itself. A segment that ends inside the circle before it
// passes the centre does not count.
bool isLineSegmentIntersectingWithCircleOnXZPlane(const Vec3& circleCenter, float radius, const Vec3& linePointA,
                                                  const Vec3& linePointB);
Vec3 getNearestPointOnFiniteLine(const Vec3& start, const Vec3& end, const Vec3& point);  // VECTOR3_NAN beyond its ends
std::optional<Vec3> getLineLineIntersection(const Vec3& linePoint1, const Vec3& lineVec1, const Vec3& linePoint2,
                                            const Vec3& lineVec2);
float getFlatPlaneDistance(const Vec3& v1, const Vec3& v2);
inline Vec3 stripY(const Vec3& v) { return {v.x, 0, v.z}; }
bool isVectorNaN(const std::optional<Vec3>& v);  // only true for VECTOR3_NAN itself
bool isVectorNaNOrNull(const std::optional<Vec3>& v);
std::string vectorToString(const Vec3& v);  // "(1.000,2.500,3.000)"
inline bool isInt(float value) { return value == std::trunc(value); }
inline Vec2 Rotate(const Vec2& v, float angle) {  // degrees, counter-clockwise
    float s = sine(angle * degrees), c = cosine(angle * degrees);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

}

// All functions go from minValue at t = 0 to maxValue at t = 1. Only `linear` keeps t within this range.
namespace EasingUtil {
float linear(float minValue, float maxValue, float t);
float easeInQuad(float minValue, float maxValue, float t);
float easeOutQuad(float minValue, float maxValue, float t);
float easeInCubic(float minValue, float maxValue, float t);
float easeInQuint(float minValue, float maxValue, float t);
float easeInSine(float minValue, float maxValue, float t);
float easeOutSine(float minValue, float maxValue, float t);
float easeInOutSine(float minValue, float maxValue, float t);
float easeInExpo(float minValue, float maxValue, float t);  // not quite minValue at 0
float easeInCirc(float minValue, float maxValue, float t);
}

namespace RomanNumeralUtil {
std::string intToRoman(int value);                      // empty below 1
std::optional<int> romanToInt(std::string_view value);  // accepts the signs in any order
}

}
