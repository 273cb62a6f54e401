#pragma once
#include "Design.h"

namespace Game::coursemaker {

enum class Terrain { Green, Fringe, Bunker, Tee, Concrete, Fairway, RoughShallow, RoughDeep };
inline constexpr const char* terrainNames[] = {"Green",    "Fringe",  "Bunker",       "Tee",
                                               "Concrete", "Fairway", "RoughShallow", "RoughDeep"};

// What lies around a point: signed distances in feet, `reach` where nothing is near.
struct Site {
    static constexpr float reach = 160;
    static constexpr float waterReach = 400;  // lakes shape the land around them
    float fairway, green, bunker, water, tee, path;
    float along, side, off;  // on the way
    float depth;             // of the nearest bunker

    float rough() const;  // to the border of the deep rough: negative where the grass is short
    float play() const;   // to the nearest mown grass
    Terrain terrain() const;
};

// The one ground of a hole. Everything that is drawn, hit or counted comes from these two questions, which any number
// of threads may ask.
class Land {
public:
    explicit Land(const Design& design);

    Site site(Vec2 point) const;
    float height(Vec2 point, const Site& site) const;
    float height(Vec2 point) const { return height(point, site(point)); }
    Vec3 normal(Vec2 point, float apart = 0.5f) const;
    Vec3 ground(Vec2 point) const { return {point.x, height(point), point.y}; }

    const Design& design;

private:
    struct TeeEdge;

    float natural(Vec2 point, const Site& site) const;
    Vec2 fromTee(Vec2 point, std::size_t tee) const;
    float terraces(Vec2 point, float valley) const;
    float greenHeight(Vec2 point) const;

    float greenLift = 0;
    std::array<const TeeEdge*, 3> edges{};
};

}
