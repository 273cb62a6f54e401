#include "presentation/ball/BallContactShadowHandler.h"

#include "physics/course/GolfTee.h"
#include "presentation/ball/BallGroundRaytracer.h"

namespace Game {

static const ComponentClass<BallContactShadowHandler> ballContactShadowHandler("BallContactShadowHandler");

void BallContactShadowHandler::created() { traces.emplace(world()); }

void BallContactShadowHandler::disabled() {
    if (traces) traces->balls.clear();
    intensity = 0;
}

Ball* BallContactShadowHandler::ball() const {
    if (Ball* above = node().findAbove<Ball>()) return above;
    const GolfTee* tee = node().findAbove<GolfTee>();
    return tee ? tee->ball.get() : nullptr;
}

// After everything has moved: it lies below the ball as that is drawn.
void BallContactShadowHandler::lateUpdate() {
    constexpr float oldest = 0.5f, range = 1, touching = 0.025f;  // seconds, feet, feet
    traces->balls.clear();
    Ball* shown = ball();
    if (!shown) return;
    auto* ground = BallGroundRaytracer::of(*shown);
    const auto distance = ground ? ground->getGroundDistanceWithinTime(oldest, range) : std::nullopt;
    if (!distance || *distance >= touching)
        intensity = 0;
    else
        intensity = intensity > 0.95f ? 1 : intensity + (1 - intensity) * std::min(world().time.delta, 1.0f);
    traces->balls.push_back({.place = shown->position(), .contact = intensity});
}

}
