#pragma once
#include <cmath>

#include "engine/math/Vector.h"

namespace Game {

// Shot values that differ by less count as equal; smaller ones count as zero.
inline constexpr float EPSILON = 1e-5f;

inline bool isNear(float a, float b) { return std::abs(a - b) < EPSILON; }
inline bool isZero(float value) { return std::abs(value) < EPSILON; }
inline bool isNear(const engine::Vec3& a, const engine::Vec3& b) { return glm::dot(a - b, a - b) < EPSILON * EPSILON; }

// All of the named float members are near.
template <class T, class... Members>
bool areNear(const T& a, const T& b, Members... members) {
    return (isNear(a.*members, b.*members) && ...);
}

}
