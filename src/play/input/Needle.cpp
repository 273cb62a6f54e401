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
    firstStep.reset();
    lastStep = 0;
}

void Needle::setOff(double secondsAgo) {
    reset();
    firstStep = float(secondsAgo) + FrameTime::fixedStep;
}

// In real time, as the finger does: game time stands still for a part of each long frame.
bool Needle::advance(float roundTrip) {
    const FrameTime& time = World::current().time;
    const float step = firstStep ? *std::exchange(firstStep, {}) : time.realDelta;
    lastStep = step * time.scale / (roundTrip * 0.5f);
    return move(lastStep);
}

void Needle::goBack(double seconds) {
    const float frame = World::current().time.realDelta;
    if (frame <= 0 || seconds <= 0) return;
    move(-std::exchange(lastStep, 0.0f) * std::min(float(seconds) / frame, 1.0f));
}

bool Needle::move(float share) {
    state.position += share;
    const float turns = std::floor(state.position);
    state.position -= turns;
    if (std::fmod(turns, 2.0f) != 0) std::swap(state.currentMinAngle, state.currentMaxAngle);
    return turns != 0;
}

float Needle::angle() const {
    return EasingUtil::easeInOutSine(state.currentMinAngle, state.currentMaxAngle, state.position);
}

bool Needle::isAboutToPassMiddle(float from, float to) {
    const float next = to + (to - from);
    return std::abs(to - from) <= largestStep && (to == 0 || (to > 0 && next <= 0) || (to < 0 && next >= 0));
}

}
