#pragma once
#include "engine/math/Vector.h"

namespace engine {

class World;

// Where a finger taps something by its name or by the text that it shows, in pixels; none when that is out of sight or
// covered. For tools and tests.
std::optional<Vec2> placeToTap(World& world, const std::string& nameOrText);
// The names of all that can be tapped now.
std::string allToTap(World& world);

}
