#pragma once
#include "engine/picture/DrawList.h"

namespace Game {

using engine::Vec3;

// What is left of a thing that stands on `foot` in the way from the eye to a ball; 1 when the way is free.
float leftBefore(const Vec3& ball, const Vec3& eye, const Vec3& foot, float height, float radius);

// Draws a thing whose shader says by alpha how much is left of it. All that is behind it shines through, balls and
// their trails too, but nothing of the thing itself.
void drawFaint(engine::DrawItem item, engine::DrawList& list);

}
