#pragma once
#include <functional>

#include "Land.h"

namespace Game::coursemaker {

// Calls once for each number below `count`, on all cores; the order is open, so results may only depend on the number.
void onAllCores(int count, const std::function<void(int)>& call);

// The land measured once in a square around the hole, at 1025 x 1025 points: everything else is made from this.
class Survey {
public:
    static constexpr int cells = 1024;

    explicit Survey(const Land& land);

    float side() const { return cells * cell; }
    Vec2 place(int x, int y) const { return corner + Vec2(float(x), float(y)) * cell; }
    const Site& site(int x, int y) const { return sites[std::size_t(y) * (cells + 1) + std::size_t(x)]; }
    float height(int x, int y) const { return heights[std::size_t(y) * (cells + 1) + std::size_t(x)]; }

    const Land& land;
    Vec2 corner;
    float cell;  // feet between two points

private:
    std::vector<Site> sites;
    std::vector<float> heights;
};

}
