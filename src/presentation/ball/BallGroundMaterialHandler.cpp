/*
 * Tints the drawn ball with the light that the ground below it throws back. Each update works out
 * the wanted light from the hole, the terrain and the ball's height, and moves the shown one
 * towards it.
 */
#include "presentation/ball/BallGroundMaterialHandler.h"

#include "physics/course/CourseManager.h"
#include "presentation/ball/BallGroundRaytracer.h"
#include "presentation/ball/LightProbe.h"

namespace Game {

static const ComponentClass<BallGroundMaterialHandler> ballGroundMaterialHandler("BallGroundMaterialHandler");

Vec3 thrownBack(const Color& ground) {
    constexpr float much = 0.9f;
    const Vec3 light(inLight(ground));
    const float grey = glm::dot(light, Vec3(0.3f, 0.59f, 0.11f));
    // Grey ground of 0.4 gives (0.4 - 0.3) * 0.9 = 0.09.
    return (light - grey * 0.75f) * much;  // mostly its colour, and a little light
}

void BallGroundMaterialHandler::update() {
    constexpr float oldest = 0.333f, moved = 0.025f, range = 5;  // seconds, feet, feet
    constexpr float near = 0.5f, away = 2.75f;                   // feet above the ground: from all to nothing
    constexpr float perSecond = 10;
    const Ball* ball = node().findAbove<Ball>();
    auto* courses = CourseManager::instance();
    const Hole* hole = courses ? courses->CurrentHole.get() : nullptr;
    auto* ground = ball ? BallGroundRaytracer::of(*ball) : nullptr;
    if (!hole || !ground || !drawnBall) return;
    const auto& below = ground->getRaytraceWithinTimeAndDist(oldest, moved, range);
    // The edges run downwards: 1 up to half a foot, 0.5 at 1.625 feet, 0 from 2.75 feet.
    const float share = below.hasGroundInfo ? glm::smoothstep(away, near, below.distFromBottom) : 0;
    const Vec3 wanted = thrownBack(groundLight(*hole, below.terrain)) * share;
    if (shown == wanted) return;
    // A frame of 0.02 s closes a fifth of the gap; from 0.1 s on, max stops it from overshooting.
    const Vec3 left = (wanted - shown) * std::max(1 - perSecond * world().time.delta, 0.0f);
    // Landing exactly on the wanted light lets the comparison above end the work.
    shown = glm::length(left) < 0.002f ? wanted : wanted - left;
    drawnBall->values.set("groundLight", shown);
}

}
