#pragma once
#include <vector>

#include "engine/math/Vector.h"

// Outlines on the ground, as signed distances in feet: negative inside. Points are (x, z).
namespace Game::coursemaker {

using engine::Vec2;
using engine::Vec3;

// 0 at `from`, 1 at `to`, soft at both ends; `from` may be the larger one.
float step(float from, float to, float value);

// The smaller of two distances, rounded where they meet within `blend` feet: the shapes run together like poured sand.
float pour(float a, float b, float blend);

// 0..1 on average 0.5, one wave about every foot: scale the point to get longer waves.
float noise(Vec2 point, unsigned seed);

struct Circle {
    Vec2 centre;
    float radius;
};

class Outline {
public:
    Outline() = default;
    Outline(std::vector<Circle> circles, float blend);
    bool isEmpty() const { return circles.empty(); }
    // Exact up to `reach` feet outside; further away `reach`, which costs next to nothing.
    float distance(Vec2 point, float reach) const;
    Vec2 centre() const { return (low + high) * 0.5f; }

private:
    std::vector<Circle> circles;
    float blend = 1;
    Vec2 low{0, 0}, high{0, 0};
};

// A strip of constant width along a bent way.
class Strip {
public:
    Strip() = default;
    Strip(std::vector<Vec2> points, float width);
    bool isEmpty() const { return points.size() < 2; }
    float distance(Vec2 point, float reach) const;

private:
    std::vector<Vec2> points;
    float width = 0;
    Vec2 low{0, 0}, high{0, 0};
};

// Cuts the corners of a way three times, which bends it; its ends stay.
std::vector<Vec3> smoothWay(std::vector<Vec3> points);

}
