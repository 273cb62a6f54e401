#include "presentation/ball/BallContactShadowHandler.h"

#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<BallContactShadowHandler> ballContactShadowHandler("BallContactShadowHandler");

void BallContactShadowHandler::disabled() {
    if (traces) traces->balls.clear();
    intensity = 0;
    if (drawnBall) drawnBall->node().setLocalPosition(Vec3(0));
}

// The physics use a larger ball than the one that is drawn, and smoother ground. Seen from near by, the drawn ball
// would float above its shade, or lie buried.
Vec3 BallContactShadowHandler::placeOfDrawnBall(const Ball& ball) const {
    constexpr float moved = 0.003f, range = 1;        // feet
    constexpr float touches = 0.15f, isInAir = 0.3f;  // feet from its middle to the ground
    const auto& below = ballGroundRaytracer->getRaytraceWithinDistance(moved, range);
    const float far = below.hasGroundInfo ? below.distFromCenter : isInAir;
    const float share = glm::clamp((isInAir - far) / (isInAir - touches), 0.0f, 1.0f);
    const float gap = std::max(far - GroundMarks::Ball().radius, 0.0f);  // none for one that drops into the cup
    const float higher = below.hasGroundInfo ? drawnAbove(ball.position() - up * far) : 0;
    return ball.position() + up * ((higher - gap) * share);
}

Vec3 BallContactShadowHandler::seenPlace(const Ball& ball) {
    const auto* shade = ball.node().findBelow<BallContactShadowHandler>(Inactive::Include);
    const bool isLaid = shade && shade->isActive();  // on a peg it is not
    return isLaid ? shade->placeOfDrawnBall(ball) : ball.position();
}

// Runs after everything has moved, as the shade lies below the ball as that is drawn.
void BallContactShadowHandler::lateUpdate() {
    constexpr float oldest = 0.5f, range = 1, touching = 0.025f;  // seconds, feet, feet
    traces->balls.clear();
    const Ball* ball = node().findAbove<Ball>();
    if (!ball) return;
    drawnBall->node().setPosition(placeOfDrawnBall(*ball));
    const auto distance = ballGroundRaytracer->getGroundDistanceWithinTime(oldest, range);
    if (!distance || *distance >= touching)
        intensity = 0;
    else
        intensity = intensity > 0.95f ? 1 : intensity + (1 - intensity) * std::min(world().time.delta, 1.0f);
    traces->balls.push_back({.place = drawnBall->node().position(), .contact = intensity});
}

}
