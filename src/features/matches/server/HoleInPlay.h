#pragma once
#include <memory>

#include "physics/course/HolePlaces.h"

namespace Game {

// What a referee knows of a hole's ground: where its tee and its cup are, and where a ball lies.
class HoleInPlay {
public:
    // `made`: what tools make of the content. Throws std::runtime_error without the hole.
    HoleInPlay(const std::string& made, const std::string& course, int hole, int tee, int pin);

    Vec3 tee, cup;
    Vec3 north;  // from the first tee to the first pin: winds are told from there

    bool isOutOfPlay(const Vec3& place) const;  // out of bounds, or in a hazard
    // Whether a place is on the green, by squares of a foot. Near the green's edge that is not certain: the answer is
    // AtEdge. It is always AtEdge where the green's mesh is missing.
    enum class Green { Beside, AtEdge, On };
    Green greenAt(const Vec3& place) const;

private:
    struct Ground;
    static std::shared_ptr<const Ground> groundOf(const std::string& made, const std::string& name);

    std::shared_ptr<const Ground> ground;
};

}
