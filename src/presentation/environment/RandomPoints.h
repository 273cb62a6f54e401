/*
 * Uniform random points in a circle and a ball, each worked out from a few random numbers without
 * a retry.
 */
#pragma once
#include "engine/math/Functions.h"
#include "engine/math/Vector.h"
#include "engine/random/Random.h"

namespace Game {

// Anywhere within a circle or ball of radius 1, everywhere as likely.
inline engine::Vec2 pointInCircle(engine::Random& random) {
    // The root spreads them by area: a quarter of the points comes within half the radius.
    const float turn = random.unit() * 2 * engine::pi, out = std::sqrt(random.unit());
    return {engine::cosine(turn) * out, engine::sine(turn) * out};
}

inline engine::Vec3 pointInSphere(engine::Random& random) {
    const float up = random.between(-1.0f, 1.0f), turn = random.unit() * 2 * engine::pi;
    // By volume: an eighth lies within half the radius.
    const float side = std::sqrt(1 - up * up), out = std::cbrt(random.unit());
    return engine::Vec3(side * engine::cosine(turn), up, side * engine::sine(turn)) * out;
}

}
