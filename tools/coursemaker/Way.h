#pragma once
#include <vector>

#include "engine/math/Vector.h"

namespace Game::coursemaker {

// The line of play: a bent way over the ground from the back tee to the middle of the green.
class Way {
public:
    struct Place {
        float along, side;  // feet from the start, and to the right of the way
        float off = 0;      // from the nearest point of the way, its ends included
    };

    Way() = default;
    explicit Way(const std::vector<engine::Vec3>& corners);  // heights between the corners change softly

    float length() const { return lengths.back(); }
    // Beyond its ends the way goes on straight.
    engine::Vec2 at(Place place) const;
    engine::Vec2 direction(float along) const;
    Place nearest(engine::Vec2 point) const;
    float height(float along) const;
    // The height of the near part of the way, softened over some 100 feet. Defined everywhere.
    float landHeight(engine::Vec2 point) const;

private:
    std::vector<engine::Vec2> points;
    std::vector<float> lengths;
    std::vector<engine::Vec3> samples;  // every 25 feet, height in y
};

}
