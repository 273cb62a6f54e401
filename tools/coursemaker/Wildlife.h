#pragma once
#include <optional>

#include "Survey.h"
#include "Woods.h"

namespace Game::coursemaker {

// Where birds are seen on a hole, and where birds and water are heard.
struct Wildlife {
    // Flies in this direction, in degrees.
    struct Flock {
        Vec3 place;
        float direction;
    };
    Flock flock;  // crosses the view from the tee
    // The middles of the circles in which birds fly.
    std::vector<Vec3> circling;
    std::optional<Vec3> treeFlock;  // in a crown that players pass
    std::vector<Vec3> songbirds, shores;
};
Wildlife findWildlife(const Survey& survey, const std::vector<Plant>& plants);

}
