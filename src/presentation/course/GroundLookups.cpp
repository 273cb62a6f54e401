#include "presentation/course/GroundLookups.h"

#include <glm/gtc/packing.hpp>

#include "engine/math/Functions.h"
#include "presentation/course/TreeMeshes.h"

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
    return {low.x, low.y, std::max({high.x - low.x, high.y - low.y, 0}) + 1};
}

// How much each of the four points around a place counts there, by a cubic spline.
Vec4 splineShares(int step) {
    const float t = float(step % finer) / finer, s = 1 - t;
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
    square = Vec4(picture.cornerX + float(column) * picture.cell - 0.5f * cell,
                  picture.cornerZ + float(row) * picture.cell - 0.5f * cell, 1 / (cell * float(fine)), float(fine));
}

GroveShade::GroveShade(const HoleScene& scene) {
    constexpr float border = 240;  // feet that a shade may reach beyond the foot of its grove
    constexpr float darkest = 0.8f;
    Vec2 low(1e9f), high(-1e9f);
    for (const auto& plant : scene.plants) {
        if (plant.kind != HoleScene::Plant::Kind::Grove) continue;
        low = glm::min(low, Vec2(plant.foot.x, plant.foot.z));
        high = glm::max(high, Vec2(plant.foot.x, plant.foot.z));
    }
    if (low.x > high.x) return;
    low -= border, high += border;
    const float side = std::max(high.x - low.x, high.y - low.y), cell = side / size;
    square = Vec4(low, 1 / side, 0);
    std::vector<float> left(std::size_t(size) * size, 1.0f);  // of the sun

    // It falls from the crowns' tops to the foot, wider and darker towards that.
    auto lay = [&](Vec2 middle, Vec2 along, Vec2 half, float share) {
        const Vec2 from = (middle - half.x * 1.3f - low) / cell, to = (middle + half.x * 1.3f - low) / cell;
        for (int z = std::max(int(from.y), 0); z <= std::min(int(to.y), size - 1); ++z)
            for (int x = std::max(int(from.x), 0); x <= std::min(int(to.x), size - 1); ++x) {
                const Vec2 away = low + (Vec2(float(x), float(z)) + 0.5f) * cell - middle;
                const Vec2 shares = Vec2(glm::dot(away, along), along.x * away.y - along.y * away.x) / half;
                left[std::size_t(z * size + x)] *= 1 - share * glm::smoothstep(1.3f, 0.5f, glm::length(shares));
            }
    };
    const Vec2 perFoot = -Vec2(scene.sun.x, scene.sun.z) / std::max(scene.sun.y, 0.2f);  // of height
    for (const auto& plant : scene.plants) {
        if (plant.kind != HoleScene::Plant::Kind::Grove) continue;
        constexpr float across = 0.45f;  // a grove's depth for its length
        constexpr int parts = 3;
        const float turn = plant.turn * engine::degrees, scale = plant.scale * groveGrowth;
        const float radius = treeRadius(plant.kind) * scale;
        const Vec2 foot(plant.foot.x, plant.foot.z), along(engine::cosine(turn), -engine::sine(turn));
        for (int part = 0; part < parts; ++part) {
            const float high = float(part) / parts * treeHeight(plant.kind) * scale;
            lay(foot + perFoot * high, along, Vec2(radius, radius * across) * (1 - 0.12f * float(part)), 0.5f);
        }
    }
    points.reserve(left.size());
    for (const float sun : left) points.push_back(std::uint8_t((1 - std::max(sun, 1 - darkest)) * 255));
}

}
