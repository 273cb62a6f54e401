#pragma once
#include <string>
#include <vector>

#include "Design.h"
#include "Wildlife.h"
#include "physics/course/HolePlaces.h"

namespace Game::coursemaker {

// The scene of a hole as a blueprint. `name` is the path of its meshes, `terrains` are the kinds of ground that it has.
std::string holeBlueprint(const std::string& name, const HolePlaces& places, const Wildlife& life,
                          const std::vector<std::string>& terrains, const Design::ThrownBack& thrownBack);

// The boards beside it, apart: they change nothing of the hole itself, and only some modes have them.
struct PlacedBoard {
    Vec3 foot;
    float turn, scale;  // degrees in the world
};
std::string boardsBlueprint(const std::string& name, const std::vector<PlacedBoard>& boards);

}
