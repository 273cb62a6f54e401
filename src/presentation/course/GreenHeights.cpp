/*
 * Cuts the square around the green out of the ground picture and reads its heights at four times
 * as many points each way. A cubic spline is applied along x and then along z, and the results are
 * packed as half floats.
 */
#include "presentation/course/GreenHeights.h"

#include <glm/gtc/packing.hpp>

namespace Game {

namespace {

constexpr int finer = 4;

struct PartOfPicture {
    int column, row, size;
};

PartOfPicture aroundGreen(const GroundPicture& picture) {
    constexpr float border = 8;  // feet
    glm::ivec2 low(picture.size), high(0);
    for (int z = 0; z < picture.size; ++z)
        for (int x = 0; x < picture.size; ++x) {
            if (picture.at(GroundPicture::Green, x, z) > border) continue;
            low = glm::min(low, glm::ivec2(x, z));
            high = glm::max(high, glm::ivec2(x, z));
        }
    // The longer extent sets the side: columns 10 to 30 and rows 5 to 15 give 21. If no point is
    // near a green, this is one point beyond the picture, which heightAt clamps.
    return {low.x, low.y, std::max({high.x - low.x, high.y - low.y, 0}) + 1};
}

// How much each of the four points around a place counts there, by a cubic spline.
Vec4 splineShares(int step) {
    const float t = float(step % finer) / finer, s = 1 - t;
    // The shares add up to 1. On a picture point they are 1/6, 4/6, 1/6 and 0, so even there the
    // neighbours soften the height.
    return Vec4(s * s * s, 3 * t * t * t - 6 * t * t + 4, 3 * s * s * s - 6 * s * s + 4, t * t * t) / 6.0f;
}

}

GreenHeights::GreenHeights(const GroundPicture& picture) {
    const auto [column, row, size] = aroundGreen(picture);
    const auto heightAt = [&picture](int x, int z) {
        return picture.at(GroundPicture::Height, std::clamp(x, 0, picture.size - 1),
                          std::clamp(z, 0, picture.size - 1));
    };
    const float middle = heightAt(column + size / 2, row + size / 2);  // half floats are exact near 0
    const int fine = size * finer;
    // The spline reaches one row back and two rows on, hence size + 3.
    std::vector<float> rows(std::size_t(fine) * std::size_t(size + 3));  // fine along x only, from the row before it on
    for (int z = 0; z < size + 3; ++z)
        for (int x = 0; x < fine; ++x) {
            const Vec4 shares = splineShares(x);
            float& height = rows[std::size_t(z * fine + x)];
            for (int i = 0; i < 4; ++i)
                height += shares[i] * (heightAt(column + x / finer + i - 1, row + z - 1) - middle);
        }
    points.resize(std::size_t(fine) * std::size_t(fine) * 4);
    for (int z = 0; z < fine; ++z) {
        const Vec4 shares = splineShares(z);
        for (int x = 0; x < fine; ++x) {
            float height = 0;
            for (int i = 0; i < 4; ++i) height += shares[i] * rows[std::size_t((z / finer + i) * fine + x)];
            points[std::size_t(z * fine + x) * 4] = glm::packHalf1x16(height);
        }
    }
    const float cell = picture.cell / finer;
    // Half a fine cell back, the first point lies at the centre of its texel.
    square = Vec4(picture.cornerX + float(column) * picture.cell - 0.5f * cell,
                  picture.cornerZ + float(row) * picture.cell - 0.5f * cell, 1 / (cell * float(fine)), float(fine));
}

}
