#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

// The world is left-handed: x to the right, y up, z ahead; feet. Angles in these calls are degrees.
namespace engine {

using Vec2 = glm::vec2;  // all start as zero
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat4 = glm::mat4;  // identity
using Quat = glm::quat;  // no rotation

inline constexpr Vec3 up{0, 1, 0}, right{1, 0, 0}, forward{0, 0, 1};

// Length 1, or the zero vector when it is shorter than 1e-5.
inline Vec3 normalized(const Vec3& v) {
    float length = std::sqrt(glm::dot(v, v));
    return length > 1e-5f ? v / length : Vec3(0);
}
inline Vec2 normalized(const Vec2& v) {
    float length = std::sqrt(glm::dot(v, v));
    return length > 1e-5f ? v / length : Vec2(0);
}

// The part of v along `onto`; zero when `onto` is (nearly) zero.
Vec3 project(const Vec3& v, const Vec3& onto);
Vec3 projectOnPlane(const Vec3& v, const Vec3& normal);

float angleBetween(const Vec3& a, const Vec3& b);                       // 0..180; 0 for a zero vector
float signedAngle(const Vec3& from, const Vec3& to, const Vec3& axis);  // -180..180
inline Vec3 lerp(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * glm::clamp(t, 0.0f, 1.0f); }
inline float lerp(float a, float b, float t) { return a + (b - a) * glm::clamp(t, 0.0f, 1.0f); }

// Clockwise as seen along the axis towards its start, as everything in a left-handed world. A zero axis gives no
// rotation.
Quat rotation(float angle, const Vec3& axis);
// About z first, then x, then y.
Quat eulerRotation(const Vec3& angles);
Vec3 eulerAngles(const Quat& rotation);  // each 0..360
// Turns `forward` into the direction, with the given up as near as possible. A zero direction gives no rotation.
Quat lookRotation(const Vec3& direction, const Vec3& up = engine::up);
Quat rotationBetween(const Vec3& from, const Vec3& to);

}
