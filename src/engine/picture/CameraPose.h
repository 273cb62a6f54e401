#pragma once
#include <optional>

#include "engine/math/Vector.h"

namespace engine {

struct CameraPose {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    float field = 60;         // upright, degrees
    std::optional<Vec3> aim;  // the point that it looks at
};

// Places in a picture count from its middle: 1 is the right or the upper edge. `aspect` is its width by its height.

// Where the picture shows a point; none behind the eye.
std::optional<Vec2> placeInPicture(const CameraPose& pose, const Vec3& point, float aspect);

// The level view that shows what lies towards there at this place of the picture. None straight up and down.
std::optional<Quat> lookWithPlace(const Vec3& towards, const Vec2& place, float field, float aspect);

// The view on the way from one to another, `t` being the share of that way. It leads on a bow around the point, which
// goes straight from its one place in the picture to the other. Side angle, height angle and the logarithm of the
// distance change evenly, so that near and far both come in good time.
CameraPose between(const CameraPose& from, const CameraPose& to, const Vec3& around, float aspect, float t);

}
