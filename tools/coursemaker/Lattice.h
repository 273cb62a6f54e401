#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <vector>

namespace Game::coursemaker {

// Halved right triangles over a square lattice: as fine as wanted at each place, without gaps between fine and coarse.
// Points are (x, y) from 0 to `size`, a power of two. Asking for a point brings all that it needs to be a corner.
class Lattice {
public:
    struct Point {
        int x, y;
    };
    using Triangle = std::array<Point, 3>;  // its longest edge runs from the first to the second

    explicit Lattice(int size);
    int size() const { return side; }

    void want(Point point);
    bool has(Point point) const { return bits[index(point) / 64] >> index(point) % 64 & 1; }
    // The ends of the edge that this point halves.
    std::array<Point, 2> halved(Point point) const;
    // Every triangle once, in a fixed order, all with the same turn.
    void each(const std::function<void(const Triangle&)>& visit) const;

private:
    std::array<Point, 2> needs(Point point) const;
    std::size_t index(Point p) const { return std::size_t(p.y) * std::size_t(side + 1) + std::size_t(p.x); }
    void split(const Triangle& triangle, const std::function<void(const Triangle&)>& visit) const;

    int side;
    std::vector<std::uint64_t> bits;
};

}
