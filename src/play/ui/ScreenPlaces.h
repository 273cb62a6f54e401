#pragma once
#include "engine/interface/Canvas.h"
#include "engine/interface/Element.h"
#include "engine/interface/Picture.h"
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

// Puts what stands at or below the view's root, as the view sees it and with nothing around it, on a picture that is
// `side` units wide and high. Without a graphics device the picture stays as it is.
void drawAlone(Picture& picture, float side, View view);

}
