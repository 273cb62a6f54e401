#pragma once
#include <cstdint>

namespace engine {

class World;

// Random numbers of a fixed algorithm: the same seed gives the same row on every machine, for ever.
// Each world has one (`world.part<Random>()`), seeded by its settings; a simulation that must be repeatable has its
// own.
class Random {
public:
    explicit Random(std::uint64_t seed = 1);
    explicit Random(World& world);

    std::uint32_t next();
    float unit();                          // 0 to 1, without 1
    float between(float low, float high);  // without high
    int between(int low, int high);        // without high; low when there is nothing between
    std::uint64_t state() const { return position; }

private:
    std::uint64_t position;
};

// The number of a place, 0 to 1, without 1: the same whenever it is asked for.
float randomAt(int x, int y, std::uint32_t seed);

}
