/*
 * Draws a burst of small boxes that fly apart, fall and fade. `time` is the whole state: play sets
 * it to 0, update carries it on and asks for a new drawing, and below 0 nothing is drawn. No piece
 * is stored; build works out all of them from the seed and the time.
 */
#include "engine/interface/ParticleBurst.h"

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"

namespace engine {

static const ComponentClass<ParticleBurst> particleBurst("ParticleBurst");

void ParticleBurst::describe(Fields<ParticleBurst>& f) {
    f.property("color", &Graphic::color, &Graphic::setColor);
    f.optional("count", &ParticleBurst::count);
    f.optional("reach", &ParticleBurst::reach);
    f.optional("size", &ParticleBurst::size);
    f.optional("duration", &ParticleBurst::duration);
    f.event("onEnd", &ParticleBurst::onEnd);
    f.method("play", &ParticleBurst::play);
    f.method("stop", &ParticleBurst::stop);
}

void ParticleBurst::play() {
    time = 0;
    seed = world().part<Random>().next();
    changed();
}

void ParticleBurst::stop() {
    time = -1;
    changed();
}

void ParticleBurst::update() {
    if (time < 0) return;
    time += world().time.realDelta;
    changed();
    if (time < duration) return;
    // Stopped before the listeners are told, so that one of them may call play again without
    // having it undone.
    stop();
    onEnd();
}

// Each piece keeps its way by the same row of random numbers in every frame.
void ParticleBurst::build(QuadList& out) {
    if (time < 0) return;
    constexpr float fall = 0.55f;  // of the reach, in the end
    // The draws below must keep their number and order for every piece, or the pieces would jump
    // between frames.
    Random random(seed);
    // Quick at first, then slow: at half the time the pieces have gone 1 - 0.125 = 0.875 of their
    // way.
    const float share = time / duration, gone = 1 - (1 - share) * (1 - share) * (1 - share);
    const Vec2 middle = element().rect().center();
    for (int i = 0; i < count; ++i) {
        const float turn = random.unit() * 2 * pi, far = reach * random.between(0.35f, 1.0f) * gone;
        const float flutter = std::abs(cosine(random.unit() * 6 + time * random.between(5.0f, 11.0f)));
        const Vec2 at = middle + Vec2(cosine(turn), sine(turn)) * far - Vec2(0, reach * fall * share * share);
        const Vec2 half = Vec2(1, 0.25f + 0.75f * flutter) * (size * random.between(0.3f, 0.5f));
        const float bright = random.between(0.85f, 1.12f);
        const Color& color = this->color();
        auto part = [&](float value) { return std::min(value * bright, 1.0f); };
        // The alpha stays full for two thirds of the time, then falls evenly: at a share of 0.9 it
        // is 0.3.
        out.addBox(Quad::Box, {at - half, at + half}, size * 0.12f,
                   {part(color.r), part(color.g), part(color.b), color.a * std::min((1 - share) * 3, 1.0f)});
    }
}

}
