/*
 * Steps a 64-bit state once for each number drawn, so one draw more or less changes all that
 * follow. The number of a place needs no state, being hashed from coordinates and seed.
 */
#include "engine/random/Random.h"

#include <sys/random.h>

#include "engine/world/World.h"

namespace engine {

static constexpr std::uint64_t multiplier = 6364136223846793005u, increment = 1442695040888963407u;

Random::Random(std::uint64_t seed) : position(seed + increment) { next(); }
Random::Random(World& world) : Random(world.settings().seed) {}

// A linear congruential generator of 64 bits whose best 32 are mixed by a shift and a rotation that it chooses itself.
std::uint32_t Random::next() {
    std::uint64_t old = position;
    position = old * multiplier + increment;
    std::uint32_t shifted = std::uint32_t((old >> 18 ^ old) >> 27), turn = std::uint32_t(old >> 59);
    // The mask makes the left shift 0 when `turn` is 0; a shift by 32 would be undefined.
    return shifted >> turn | shifted << (-turn & 31);
}

float Random::unit() { return float(next() >> 8) * 0x1p-24f; }
float Random::between(float low, float high) { return low + (high - low) * unit(); }

int Random::between(int low, int high) {
    // Draws nothing, so the row stays where it was.
    if (high <= low) return low;
    std::uint64_t span = std::uint64_t(std::int64_t(high) - low);
    // From 10 to 16, a draw of 0x80000000 is half the range: 10 + 3 = 13.
    return int(low + std::int64_t(next() * span >> 32));
}

float randomAt(int x, int y, std::uint32_t seed) {
    // Without the 1, place 0, 0 with seed 0 would stay 0 throughout.
    std::uint32_t h = std::uint32_t(x) * 0x8da6b343u ^ std::uint32_t(y) * 0xd8163841u ^ (seed + 1) * 0xcb1ab31fu;
    h = (h ^ h >> 15) * 0x2c1b3c6du;
    h = (h ^ h >> 12) * 0x297a2d39u;
    return float((h ^ h >> 15) >> 8) / float(1 << 24);
}

void fillWithSystemRandom(std::span<std::uint32_t> words) {
    constexpr std::size_t mostAtOnce = 64;  // words: the system gives 256 bytes a call
    // 100 words take two calls, 64 and 36.
    for (; !words.empty(); words = words.subspan(std::min(words.size(), mostAtOnce)))
        if (getentropy(words.data(), std::min(words.size(), mostAtOnce) * sizeof(std::uint32_t)) != 0)
            throw std::runtime_error("The system gives no random bytes.");
}

}
