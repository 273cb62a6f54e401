#pragma once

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

// The system's own source of random bytes, for identifiers and secrets that nobody may guess. Some 0.3 µs a call.
// std::random_device asks the processor instead, which takes a hundred times as long on some.
void fillWithSystemRandom(std::span<std::uint32_t> words);

// The same one by one, as a source for the standard distributions.
struct SystemRandom {
    using result_type = std::uint32_t;
    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return std::numeric_limits<result_type>::max(); }
    result_type operator()() const {
        result_type word;
        fillWithSystemRandom({&word, 1});
        return word;
    }
};

}
