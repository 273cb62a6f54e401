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

    bool isOutOfPlay(const Vec3& place) const;  // out of bounds, or in a hazard
    // By squares of a foot, so at its edge a ball lies neither surely on the green nor surely beside it. Always so where
    // the ground is not there.
    enum class Green { Beside, AtEdge, On };
    Green greenAt(const Vec3& place) const;

private:
    struct Ground;
    static std::shared_ptr<const Ground> groundOf(const std::string& made, const std::string& name);

    std::shared_ptr<const Ground> ground;
};

}
