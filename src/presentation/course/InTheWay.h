#pragma once
#include "engine/picture/View.h"

namespace Game {

using engine::Vec3;

// What is left of a thing that stands on `foot` in the way from the eye to a ball; 1 when the way is free.
float leftBefore(const Vec3& ball, const Vec3& eye, const Vec3& foot, float height, float radius);

}
