#pragma once
#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

// Puts the middle of an element of the interface over a place in the world, as the player sees it now. Without a
// camera, or if the place is behind it, nothing moves and the result is false.
bool standOver(Element& element, const Vec3& place);

}
