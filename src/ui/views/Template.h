#pragma once
#include "engine/blueprint/Blueprint.h"

namespace Game {

using namespace engine;

// Builds a new object from a blueprint. If that fails it returns none and logs the mistakes.
Node* makeFromTemplate(World& world, const std::string& path, Node* parent);
// The path of a blueprint that a theme may replace.
std::string constructTemplatePath(const std::string& path);

}
