#pragma once
#include <string>

#include "engine/world/Node.h"

namespace Game {

// The scene of a hole from what the course maker wrote: ground, water, cups, trees, borders and locators. None when the
// hole does not exist.
engine::Node* buildHole(const std::string& course, int number);

}
