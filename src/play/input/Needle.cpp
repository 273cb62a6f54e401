#include "play/input/Needle.h"

#include "core/math/MathUtil.h"

namespace Game {

static constexpr float start = 0.275f;    // share of the first way that is behind it
static constexpr float largestStep = 20;  // degrees in a frame; more is a jump

void Needle::reset() {
    state.position = start;
    state.currentMinAngle = -widest;
    state.currentMaxAngle = widest;
    state.isActive = true;
}

bool Needle::advance(float roundTrip) {
    state.position += World::current().time.delta / (roundTrip * 0.5f);
    if (state.position < 1) return false;
    state.position = std::min(state.position - 1, 1.0f);
    std::swap(state.currentMinAngle, state.currentMaxAngle);
    return true;
}

float Needle::angle() const {
    return EasingUtil::easeInOutSine(state.currentMinAngle, state.currentMaxAngle, state.position);
}

bool Needle::isAboutToPassMiddle(float from, float to) {
    const float next = to + (to - from);
    return std::abs(to - from) <= largestStep && (to == 0 || (to > 0 && next <= 0) || (to < 0 && next >= 0));
}

}
