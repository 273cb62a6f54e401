/*
 * Works out camera directions from angles: one tilts down far enough to keep a near ball in view,
 * the other turns to the middle of what must be seen.
 */
#include "presentation/course/CourseCamera.h"

#include "engine/math/Functions.h"

namespace Game {

Quat lookOver(const Vec3& ball, const Vec3& eye, const Vec3& target, float field) {
    constexpr float lowest = 0.86f, furthest = 100;  // share of the way from the middle to the edge; feet
    const Vec3 ahead = target - eye, toBall = ball - eye, level = normalized(Vec3(ahead.x, 0, ahead.z));
    float down = arcTangent2(-ahead.y, glm::dot(ahead, level));
    // At a field of 60 degrees the ball may be 26.4 degrees below the middle, so a ball 40 degrees
    // down tilts the camera at least 13.6.
    if (const float far = glm::dot(toBall, level); far > 0 && far < furthest)
        down = std::max(down, arcTangent2(-toBall.y, far) - arcTangent2(lowest * tangent(field / 2 * degrees), 1));
    return lookRotation(level * cosine(down) - Vec3(0, sine(down), 0));
}

Vec2 teeDirection(const HolePicture& hole, const Vec3& tee, const Vec3& cup, const Vec3& target) {
    const Vec2 way = normalized(Vec2(target.x - tee.x, target.z - tee.z));
    float left = 0, right = 0;  // radians from the way
    auto widen = [&](const Vec3& place) {
        const Vec2 to(place.x - tee.x, place.z - tee.z);
        const float turn = arcTangent2(to.x * way.y - to.y * way.x, glm::dot(to, way));
        left = std::min(left, turn);
        right = std::max(right, turn);
    };
    widen(cup);
    if (hole.goldenTree) widen(*hole.goldenTree);
    // The target counts as 0. Turns of -10 and 30 degrees give a way turned by 10.
    const float sine = engine::sine((left + right) / 2), cosine = engine::cosine((left + right) / 2);
    return {way.x * cosine + way.y * sine, way.y * cosine - way.x * sine};
}

}
