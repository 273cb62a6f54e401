#pragma once
#include "engine/math/Vector.h"
#include "engine/world/Node.h"

namespace engine {
class ClipPlayer;
}

namespace Game {

using namespace engine;

// The film of a hole that has none of its own: from the green back along the way on which it is played, rising, with
// the flag in the middle. `wayBack` leads from the pin to the tee. On a node inside `hole`, whose ground it stays
// above.
ClipPlayer* makeHoleFilm(Node& hole, const std::vector<Vec3>& wayBack);

}
