#pragma once
#include <string>

#include "engine/object/OrderedMap.h"

namespace engine {
class World;
}

namespace Game {

// The texts that came with the game, by their keys; none in a language that it does not have. A mistake in the file costs
// one text, and the server tells it.
engine::OrderedMap<std::string, std::string> builtInTexts(engine::World& world, const std::string& language);

}
