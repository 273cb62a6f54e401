#pragma once
#include <optional>

#include "engine/picture/VirtualCamera.h"

namespace Game {

using namespace engine;

// What cameras ask about the ground of the course. Trees, flag and balls do not count as ground.
struct CameraGround {
    static std::optional<Vec3> below(const Vec3& place, float from = 500);  // the ray starts so many feet above it
    static std::optional<float> heightAbove(const Vec3& place);
    static bool hides(const Vec3& eye, const Vec3& ball);
    static std::optional<Vec3> ahead(const Vec3& eye, const Vec3& direction);

    // Lifts an eye that is too low, and lets what it looks at stay where it is in the picture.
    static void keepAbove(CameraPose& pose, float aspect, float feet = 0.5f);
};

// A level or slanting direction, turned upwards by so many degrees.
Vec3 raised(const Vec3& direction, float angle);

}
