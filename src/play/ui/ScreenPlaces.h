#pragma once
#include "engine/interface/Canvas.h"
#include "engine/interface/Element.h"
#include "engine/picture/Camera.h"

// Converts places between the course and the interface that lies over it. Cameras count pixels from the bottom left, a
// canvas counts its units from the middle.
namespace Game {

using namespace engine;

Vec2 canvasPoint(const Canvas& canvas, const Vec2& screenPoint);
Vec2 screenPoint(const Canvas& canvas, const Vec2& canvasPoint);
float unitsPerFoot(const Canvas& canvas, const Camera& camera, const Vec3& place);

// Puts the middle of an element of the interface over a place in the world, as the player sees it now. Without a
// camera, or if the place is behind it, nothing moves and the result is false.
bool standOver(Element& element, const Vec3& place);

}
