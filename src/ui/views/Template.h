#pragma once
#include "engine/blueprint/Blueprint.h"

namespace Game {

using namespace engine;

// A new object from a blueprint, or none, with its mistakes in the log.
Node* makeFromTemplate(World& world, const std::string& path, Node* parent);
// Where a blueprint lies that a theme may replace.
std::string constructTemplatePath(const std::string& path);

}
