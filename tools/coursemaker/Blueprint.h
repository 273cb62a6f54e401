#pragma once
#include <string>
#include <vector>

#include "Wildlife.h"
#include "physics/course/HolePlaces.h"

namespace Game::coursemaker {

// The scene of a hole as a blueprint. `name` is the path of its meshes, `terrains` are the kinds of ground that it has.
std::string holeBlueprint(const std::string& name, const HolePlaces& places, const Wildlife& life,
                          const std::vector<std::string>& terrains);

}
