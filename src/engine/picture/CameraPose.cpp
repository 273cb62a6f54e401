/*
 * Blends two camera poses around a point of interest, so that the point glides through the picture
 * instead of swinging out of it. The position follows a bow around the point; then the rotation is
 * solved from where the point should appear.
 */
#include "engine/picture/CameraPose.h"

#include "engine/math/Functions.h"
#include "engine/tween/Tween.h"

namespace engine {

namespace {

constexpr float least = 0.01f;  // feet: nearer than that, a direction says nothing

Vec2 halfPicture(float field, float aspect) {
    const float upright = tangent(field / 2 * degrees);
    return {upright * aspect, upright};
}

Vec3 levelled(const Vec3& way) { return normalized(Vec3(way.x, 0, way.z)); }

Vec3 onBow(const Vec3& a, const Vec3& b, float t) {
    const float from = glm::length(a), to = glm::length(b);
    // Too near the centre there is no direction to turn, so the way is straight.
    if (from < least || to < least) return mix(a, b, t);
    const Vec3 start = levelled(a) == Vec3(0) ? levelled(b) : levelled(a),
               end = levelled(b) == Vec3(0) ? start : levelled(b);
    const float height =
        mix(arcSine(glm::clamp(a.y / from, -1.0f, 1.0f)), arcSine(glm::clamp(b.y / to, -1.0f, 1.0f)), t);
    const Vec3 side = rotation(signedAngle(start, end, up) * t, up) * start;
    // The distance changes by equal factors, not equal steps: halfway from 4 to 16 feet is 8.
    return (side * cosine(height) + up * sine(height)) * (from * power(to / from, t));
}

}

std::optional<Vec2> placeInPicture(const CameraPose& pose, const Vec3& point, float aspect) {
    const Vec3 seen = glm::inverse(pose.rotation) * (point - pose.position);
    // Behind the camera, or almost beside it, the division would give a false place. Otherwise -1
    // and 1 are the picture's edges.
    if (seen.z < least) return {};
    return Vec2(seen.x, seen.y) / seen.z / halfPicture(pose.field, aspect);
}

std::optional<Quat> lookWithPlace(const Vec3& towards, const Vec2& place, float field, float aspect) {
    const Vec3 direction = normalized(towards), ahead = levelled(towards);
    if (ahead == Vec3(0)) return {};
    const Vec2 off = place * halfPicture(field, aspect);
    const float length = std::sqrt(1 + glm::dot(off, off)), rise = direction.y * length / std::sqrt(1 + off.y * off.y);
    // Solves sin(height) + off.y * cos(height) = direction.y * length, which puts the point at the
    // wanted height in the picture. For a level direction and off.y 1 this gives -45 degrees: the
    // camera looks down, and the point stands above the middle.
    const float height = arcSine(glm::clamp(rise, -1.0f, 1.0f)) - arcTangent(off.y);
    const float turn = arcTangent2(off.x, cosine(height) - off.y * sine(height)) * toDegrees;
    return lookRotation(rotation(-turn, up) * ahead * cosine(height) + up * sine(height));
}

CameraPose between(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect, float t) {
    CameraPose pose;
    pose.position = around + onBow(from.position - around, to.position - around, t);
    pose.field = mix(from.field, to.field, t);
    pose.rotation = glm::slerp(from.rotation, to.rotation, t);
    pose.aim = around;
    // The rotation blended above stays when either end does not see the point, or when the point
    // is straight above or below.
    const auto start = placeInPicture(from, around, aspect), end = placeInPicture(to, around, aspect);
    if (start && end)
        if (auto look = lookWithPlace(around - pose.position, mix(*start, *end, t), pose.field, aspect))
            pose.rotation = *look;
    return pose;
}

}
