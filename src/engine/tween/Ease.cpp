/*
 * Bends the even progress of a change into one that speeds up, slows down, bounces or swings. Only
 * the "in" form of each family has a formula; eased() limits the time to 0 to 1, finds the family
 * and mirrors that formula for the other two forms.
 */
#include "engine/tween/Ease.h"

#include "engine/math/Functions.h"

namespace engine {

namespace {

float bounce(float t) {  // the way out: four hops, each lower
    constexpr float height = 7.5625f, length = 2.75f;
    if (t < 1 / length) return height * t * t;
    if (t < 2 / length) return t -= 1.5f / length, height * t * t + 0.75f;
    if (t < 2.5f / length) return t -= 2.25f / length, height * t * t + 0.9375f;
    return t -= 2.625f / length, height * t * t + 0.984375f;
}

// The slow beginning of each family; the other two forms are its mirror.
float easedIn(Ease family, float t) {
    switch (family) {
        case Ease::inSine: return 1 - cosine(t * pi / 2);
        case Ease::inQuad: return t * t;
        case Ease::inCubic: return t * t * t;
        case Ease::inQuart: return t * t * t * t;
        case Ease::inQuint: return t * t * t * t * t;
        case Ease::inExpo: return t <= 0 ? 0 : power(2, 10 * (t - 1));
        case Ease::inCirc: return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
        case Ease::inElastic:
            return t <= 0 || t >= 1 ? t : -power(2, 10 * (t - 1)) * sine((t - 1.075f) * 2 * pi / 0.3f);
        case Ease::inBack: return t * t * (2.70158f * t - 1.70158f);
        case Ease::inBounce: return 1 - bounce(1 - t);
        case Ease::inFlash: return t >= 1 ? 1 : t * (1 - std::abs(2 * t - 1));
        default: return t;
    }
}

}

float eased(Ease ease, float t) {
    t = std::min(std::max(t, 0.0f), 1.0f);
    if (ease == Ease::linear || ease == Ease::custom) return t;
    // Relies on the enum listing each family as in, out, inOut, without gaps from inSine on. For
    // outCubic the place is 7: 7 / 3 * 3 = 6 leads to inCubic, and 7 % 3 = 1 picks the "out" form.
    int place = int(ease) - int(Ease::inSine);
    Ease family = Ease(int(Ease::inSine) + place / 3 * 3);
    switch (place % 3) {
        case 0: return easedIn(family, t);
        case 1: return 1 - easedIn(family, 1 - t);
        default: return t < 0.5f ? easedIn(family, 2 * t) / 2 : 1 - easedIn(family, 2 - 2 * t) / 2;
    }
}

}
