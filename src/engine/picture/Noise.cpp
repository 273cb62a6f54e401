/*
 * Computes a repeating tile of noise once and hands out the same bytes from then on. Each channel
 * of each point sums four octaves of `slopeNoise`, every octave with waves half as long and half
 * as strong as the one before. The lattice wraps around at its period, which is what makes
 * opposite edges fit.
 */
#include "engine/picture/Noise.h"

#include "engine/math/Functions.h"
#include "engine/math/Vector.h"
#include "engine/random/Random.h"

namespace engine {

namespace {

constexpr int tileSize = 256;

// Enough of them that nobody sees a grain.
std::array<Vec2, 64> directions() {
    std::array<Vec2, 64> all;
    for (std::size_t i = 0; i < all.size(); ++i) {
        float turn = float(i) / float(all.size()) * 2 * pi;
        all[i] = {cosine(turn), sine(turn)};
    }
    return all;
}

// Slopes at the corners of a lattice, blended: the value at the corners themselves is 0.
float slopeNoise(float x, float y, int period, std::uint32_t seed) {
    // Cutting off the fraction finds the lower corner only for coordinates that are not negative,
    // as those of the tile are.
    int left = int(x), low = int(y);
    float dx = x - float(left), dy = y - float(low);
    auto corner = [&](int i, int j) {
        static const auto slopes = directions();
        // The corner number wraps but the distance below does not: with period 4, the corner right
        // of 3 takes the slope of corner 0.
        float number = randomAt((left + i) % period, (low + j) % period, seed);
        return glm::dot(slopes[std::size_t(number * float(slopes.size()))], Vec2(dx - float(i), dy - float(j)));
    };
    // Flat at 0 and 1, so that no crease shows where two lattice cells meet.
    auto soft = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    float u = soft(dx), v = soft(dy);
    float below = corner(0, 0) * (1 - u) + corner(1, 0) * u, above = corner(0, 1) * (1 - u) + corner(1, 1) * u;
    return below * (1 - v) + above * v;
}

}

static std::vector<std::uint8_t> makeNoiseTile() {
    std::vector<std::uint8_t> tile(std::size_t(tileSize) * tileSize * 4);
    for (int y = 0; y < tileSize; ++y)
        for (int x = 0; x < tileSize; ++x)
            for (std::uint32_t channel = 0; channel < 4; ++channel) {
                float sum = 0, share = 0.56f;
                for (int octave = 0, period = 4; octave < 4; ++octave, period *= 2, share *= 0.5f) {
                    // With period 4 a cell is 64 points wide, with period 32 in the last octave 8
                    // points.
                    float scale = float(period) / tileSize;
                    // Eight seeds apart for each channel, of which four are used, so no two
                    // channels share a seed.
                    sum += share *
                           slopeNoise(float(x) * scale, float(y) * scale, period, channel * 8 + std::uint32_t(octave));
                }
                // Moves the sum from around 0 to around the middle; the rare peaks beyond the
                // range are cut off.
                float value = glm::clamp(0.5f + sum * 1.6f, 0.0f, 1.0f);
                tile[(std::size_t(y) * tileSize + std::size_t(x)) * 4 + channel] = std::uint8_t(value * 255 + 0.5f);
            }
    return tile;
}

const std::vector<std::uint8_t>& noiseTile() {
    static const std::vector<std::uint8_t> tile = makeNoiseTile();
    return tile;
}

}
