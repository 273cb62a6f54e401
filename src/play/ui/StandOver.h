#pragma once
#include "engine/interface/Element.h"

namespace Game {

using namespace engine;

// Puts the middle of an element of the interface over a place in the world, as the player sees it now. False, and
// nothing moves, without a camera or when the place is behind it.
bool standOver(Element& element, const Vec3& place);

}
