#include "play/input/Needle.h"

#include "core/math/MathUtil.h"

namespace Game {

static constexpr float start = 0.275f;            // share of the first way that is behind it
static constexpr float largestStep = 20;          // degrees in a frame; more is a jump
static constexpr double stillPicture = 1.0 / 12;  // seconds; one that stays longer is seen by itself

void Needle::reset() {
    state.position = start;
    state.currentMinAngle = -widest;
    state.currentMaxAngle = widest;
    state.isActive = true;
    firstStep.reset();
    steps.Clear();
}

void Needle::setOff(double secondsAgo) {
    reset();
    firstStep = float(secondsAgo) + FrameTime::fixedStep;
}

// In real time, as the finger does: game time stands still for a part of each long frame.
bool Needle::advance(float roundTrip) {
    const FrameTime& time = World::current().time;
    const float step = firstStep ? *std::exchange(firstStep, {}) : time.realDelta;
    const float share = step * time.scale / (roundTrip * 0.5f);
    steps.PushFront({share, time.realDelta});
    return move(share);
}

// A needle that moves is seen between two pictures, too. Where each picture stands for a while, the player has seen that
// one: then the needle goes back to it, and never counts as it will stand in the picture that is still to come. While
// a long frame was drawn, the picture before it was seen, however many short ones would have fitted into that time.
void Needle::goBack(double seconds) {
    bool isStill = false;
    for (int i = 0; i < steps.Size() && (seconds > 0 || i == 0); ++i) {
        const auto [share, frame] = steps[i];
        const bool isBeforeStill = std::exchange(isStill, frame > stillPicture);
        move(-share * (isStill || isBeforeStill || seconds >= frame ? 1 : float(seconds / frame)));
        if (isBeforeStill) break;
        seconds -= frame;
    }
    steps.Clear();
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
