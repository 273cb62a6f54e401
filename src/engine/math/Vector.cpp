/*
 * Geometry on top of glm with degrees outside and radians inside. The rotations come from
 * rotation(), except that lookRotation fills a matrix with three axes when it can. Input too short
 * to have a direction gives zero or no rotation instead of NaN.
 */
#include "engine/math/Vector.h"

#include "engine/math/Functions.h"

namespace engine {

static float positiveDegrees(float radians) {
    // Adds one turn at most, enough for anything from -360 up: -90 gives 270.
    float angle = radians * toDegrees;
    return angle < 0 ? angle + 360 : angle;
}

Vec3 project(const Vec3& v, const Vec3& onto) {
    float square = glm::dot(onto, onto);
    return square < std::numeric_limits<float>::min() ? Vec3(0) : onto * (glm::dot(v, onto) / square);
}

Vec3 projectOnPlane(const Vec3& v, const Vec3& normal) { return v - project(v, normal); }

float angleBetween(const Vec3& a, const Vec3& b) {
    float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    if (lengths < 1e-15f) return 0;
    // Rounding can push the quotient just past 1, where the arc cosine has no value.
    return arcCosine(glm::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)) * toDegrees;
}

float signedAngle(const Vec3& from, const Vec3& to, const Vec3& axis) {
    // From `forward` to `right` about `up`, the cross product is (0, 1, 0), so the angle is +90.
    return glm::dot(axis, glm::cross(from, to)) < 0 ? -angleBetween(from, to) : angleBetween(from, to);
}

Quat rotation(float angle, const Vec3& axis) {
    Vec3 direction = normalized(axis);
    if (direction == Vec3(0)) return Quat(1, 0, 0, 0);
    float half = angle * degrees * 0.5f, s = sine(half);
    return Quat(cosine(half), direction.x * s, direction.y * s, direction.z * s);
}

Quat eulerRotation(const Vec3& angles) {
    // The rightmost factor acts first.
    return rotation(angles.y, up) * rotation(angles.x, right) * rotation(angles.z, forward);
}

Vec3 eulerAngles(const Quat& q) {
    float sineX = glm::clamp(2 * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
    if (std::abs(sineX) > 0.99999f)  // looking straight up or down: all turning counts as turning about y
        return {positiveDegrees(arcSine(sineX)), positiveDegrees(2 * arcTangent2(q.y, q.w)), 0};
    return {positiveDegrees(arcSine(sineX)),
            positiveDegrees(arcTangent2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y))),
            positiveDegrees(arcTangent2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

Quat lookRotation(const Vec3& direction, const Vec3& upwards) {
    Vec3 ahead = normalized(direction);
    if (ahead == Vec3(0)) return Quat(1, 0, 0, 0);
    Vec3 side = normalized(glm::cross(upwards, ahead));
    // The direction runs along `upwards`, so no side follows from them.
    if (side == Vec3(0)) return rotationBetween(forward, ahead);
    return glm::quat_cast(glm::mat3(side, glm::cross(ahead, side), ahead));
}

Quat rotationBetween(const Vec3& from, const Vec3& to) {
    Vec3 a = normalized(from), b = normalized(to), axis = glm::cross(a, b);
    if (normalized(axis) != Vec3(0)) return rotation(angleBetween(a, b), axis);
    if (glm::dot(a, b) >= 0) return Quat(1, 0, 0, 0);
    // Opposite vectors: any axis square to a will do. Near the x axis `right` would give a cross
    // product close to zero, so `up` steps in.
    Vec3 any = glm::cross(a, std::abs(a.x) < 0.9f ? right : up);
    return rotation(180, any);
}

}
