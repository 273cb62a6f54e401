/*
 * Flies a node around CenterOfPath on a level circle, turned along its way. started draws speed
 * and sense once; after that each update turns the present position a little further, so the
 * node's first place sets the radius and the height.
 */
#include "presentation/repertoire/BirdAnimation.h"

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "engine/world/World.h"

namespace Game {

static const ComponentClass<BirdAnimation> birdAnimationClass("BirdAnimation");

void BirdAnimation::describe(Fields<BirdAnimation>& f) {
    f.optional("speedMin", &BirdAnimation::speedMin);
    f.optional("speedMax", &BirdAnimation::speedMax);
    f.optional("CenterOfPath", &BirdAnimation::CenterOfPath);
}

void BirdAnimation::started() {
    auto& random = world().part<Random>();
    speed = random.between(speedMin, speedMax);
    isClockwise = random.between(0, 100) <= 49;
}

Vec3 BirdAnimation::RotatePointAroundPivot(const Vec3& point, const Vec3& pivot, const Vec3& angles) {
    return eulerRotation(angles) * (point - pivot) + pivot;
}

// By frames, as it was drawn.
void BirdAnimation::update() {
    constexpr float stepOfAll = 23.561945f, ahead = 45, tangentLength = 1.4142135f;
    const float side = isClockwise ? 1 : -1;
    // One step is 23.56 / speed degrees: about 0.59 at speed 40 and 0.34 at 70. The lower bound of
    // 0.01 keeps a speed of zero from dividing.
    const Vec3 place =
        RotatePointAroundPivot(node().position(), CenterOfPath, {0, side * stepOfAll / std::max(speed, 0.01f), 0});
    node().setPosition(place);
    const Vec3 next = RotatePointAroundPivot(place, CenterOfPath, {0, side * ahead, 0}) - CenterOfPath;
    // With the centre at the origin and the bird at (10, 0, 0), this point lies 14.14 away at 45
    // degrees, which is 10 to the bird's side, so it looks along the tangent.
    const Vec3 look = CenterOfPath + normalized(next) * (glm::distance(place, CenterOfPath) * tangentLength);
    node().setRotation(lookRotation(look - place));
}

}
