/*
 * Answers geometry questions about lines and segments, eases numbers and converts Roman numerals,
 * without any changing state. A projection runs along a direction of length 1: the dot product
 * gives the distance travelled, and the point follows from it. `ProjectPointOnLineSegment` pulls a
 * point beyond the ends back to the nearer end, whereas `getNearestPointOnFiniteLine` gives
 * `VECTOR3_NAN` there. Both numeral conversions read the same table of signs.
 */
#include "core/math/MathUtil.h"

#include "engine/text/PlainText.h"

namespace Game {

namespace MathUtil {

// NaN is unequal to everything, itself included, so `==` cannot find this value. Use
// `isVectorNaN`.
const Vec3 VECTOR3_NAN(std::numeric_limits<float>::quiet_NaN());

Vec3 ProjectPointOnLine(const Vec3& linePoint, const Vec3& lineVec, const Vec3& point) {
    return linePoint + lineVec * glm::dot(point - linePoint, lineVec);
}

// Expects a point on the line, since it compares distances from the first end. The first end
// itself counts as `BeforeFirst`, the second as `Inside`.
SegmentSide PointOnWhichSideOfLineSegment(const Vec3& linePoint1, const Vec3& linePoint2, const Vec3& point) {
    Vec3 line = linePoint2 - linePoint1, way = point - linePoint1;
    if (glm::dot(line, way) <= 0) return SegmentSide::BeforeFirst;
    return glm::length(way) <= glm::length(line) ? SegmentSide::Inside : SegmentSide::BeyondSecond;
}

Vec3 ProjectPointOnLineSegment(const Vec3& linePoint1, const Vec3& linePoint2, const Vec3& point) {
    Vec3 projected = ProjectPointOnLine(linePoint1, normalized(linePoint2 - linePoint1), point);
    switch (PointOnWhichSideOfLineSegment(linePoint1, linePoint2, projected)) {
        case SegmentSide::Inside: return projected;
        case SegmentSide::BeforeFirst: return linePoint1;
        default: return linePoint2;
    }
}

bool isLineSegmentIntersectingWithCircleOnXZPlane(const Vec3& circleCenter, float radius, const Vec3& linePointA,
                                                  const Vec3& linePointB) {
    Vec2 a(linePointA.x, linePointA.z), center(circleCenter.x, circleCenter.z);
    Vec2 line = Vec2(linePointB.x, linePointB.z) - a;
    float length = std::sqrt(glm::dot(line, line)), along = 0;
    Vec2 foot = a;
    // Ends that coincide on the plane have no direction. `along` then stays 0, and the test is
    // whether that one point lies in the circle.
    if (length >= std::numeric_limits<float>::denorm_min()) {
        Vec2 direction = line / length;
        along = glm::dot(center - a, direction);
        foot = a + direction * along;
    }
    // With A at (0, 0), B at (4, 0) and radius 2, a centre at (3, 1) gives `along` 3 and distance
    // 1, so yes. A centre at (5, 0) gives `along` 5, beyond the length, so no.
    return glm::distance(foot, center) <= radius && along >= 0 && along <= length;
}

Vec3 getNearestPointOnFiniteLine(const Vec3& start, const Vec3& end, const Vec3& point) {
    Vec3 direction = normalized(end - start);
    float t = glm::dot(point - start, direction);
    return t < 0 || t > glm::distance(start, end) ? VECTOR3_NAN : start + direction * t;
}

std::optional<Vec3> getLineLineIntersection(const Vec3& linePoint1, const Vec3& lineVec1, const Vec3& linePoint2,
                                            const Vec3& lineVec2) {
    constexpr float nearlyNothing = 0.0001f;
    Vec3 between = linePoint2 - linePoint1, cross12 = glm::cross(lineVec1, lineVec2),
         cross32 = glm::cross(between, lineVec2);
    float square = glm::dot(cross12, cross12);
    // A first value away from 0 means that the lines pass each other in space, and a `square` near
    // 0 that they are parallel. Neither pair has a single meeting point.
    if (std::abs(glm::dot(between, cross12)) >= nearlyNothing || square <= nearlyNothing) return std::nullopt;
    // From (0, 0, 0) along (1, 0, 0) and from (2, -1, 0) along (0, 1, 0), `cross32` is (0, 0, 2)
    // and `square` is 1, so they meet at (2, 0, 0).
    return linePoint1 + lineVec1 * (glm::dot(cross32, cross12) / square);
}

float getFlatPlaneDistance(const Vec3& v1, const Vec3& v2) { return glm::distance(stripY(v1), stripY(v2)); }
bool isVectorNaN(const std::optional<Vec3>& v) { return v && std::isnan(v->x) && std::isnan(v->y) && std::isnan(v->z); }
bool isVectorNaNOrNull(const std::optional<Vec3>& v) { return !v || isVectorNaN(v); }

std::string vectorToString(const Vec3& v) {
    return formatted("(%.3f,%.3f,%.3f)", double(v.x), double(v.y), double(v.z));
}

}

namespace EasingUtil {

float linear(float from, float to, float t) { return from + (to - from) * std::min(std::max(t, 0.0f), 1.0f); }
float easeInQuad(float from, float to, float t) { return from + (to - from) * t * t; }
// From 0 to 10 at t = 0.5 this gives -10 * 0.5 * -1.5 = 7.5, already past the middle.
float easeOutQuad(float from, float to, float t) { return from - (to - from) * t * (t - 2); }
float easeInCubic(float from, float to, float t) { return from + (to - from) * t * t * t; }
float easeInQuint(float from, float to, float t) { return from + (to - from) * t * t * t * t * t; }
float easeInSine(float from, float to, float t) { return from + (to - from) - (to - from) * cosine(t * pi / 2); }
float easeOutSine(float from, float to, float t) { return from + (to - from) * sine(t * pi / 2); }
float easeInOutSine(float from, float to, float t) { return from - (to - from) / 2 * (cosine(pi * t) - 1); }
// At t = 0 the power is 2^-10, so it starts 1/1024 of the way in.
float easeInExpo(float from, float to, float t) { return from + (to - from) * power(2, 10 * (t - 1)); }
// The absolute value keeps the root real when t overshoots 1.
float easeInCirc(float from, float to, float t) { return from - (to - from) * (std::sqrt(std::abs(1 - t * t)) - 1); }

}

namespace RomanNumeralUtil {

namespace {
struct Literal {
    std::string_view text;
    int value;
};
// Must stay in falling order, because `intToRoman` uses up the largest value that still fits: 1994
// becomes M, CM, XC, IV.
constexpr Literal literals[] = {{"M", 1000}, {"CM", 900}, {"D", 500}, {"CD", 400}, {"C", 100}, {"XC", 90}, {"L", 50},
                                {"XL", 40},  {"X", 10},   {"IX", 9},  {"V", 5},    {"IV", 4},  {"I", 1}};
}

std::string intToRoman(int value) {
    std::string text;
    for (auto [sign, worth] : literals)
        for (; value >= worth; value -= worth) text += sign;
    return text;
}

// Empty text gives 0, and a single unknown sign voids the whole result.
std::optional<int> romanToInt(std::string_view value) {
    std::string upper(value);
    std::ranges::transform(upper, upper.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    int sum = 0;
    for (std::string_view rest = upper; !rest.empty();) {
        const Literal* found = nullptr;
        // Pairs are tried before single signs, or IX would read as 1 + 10 = 11 instead of 9.
        for (std::size_t size : {2, 1})
            for (auto& literal : literals)
                if (!found && literal.text.size() == size && rest.starts_with(literal.text)) found = &literal;
        if (!found) return std::nullopt;
        sum += found->value;
        rest.remove_prefix(found->text.size());
    }
    return sum;
}

}

}
