#pragma once
#include <string>

namespace engine {
class World;
}

// The game's texts without its managers, and those that only samples use. What a language lacks stays English.
void useTexts(engine::World& world, const std::string& language);
