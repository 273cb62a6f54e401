/*
 * Lays the dark of each grove on a square picture of the land, once, in the constructor. A first
 * pass over the plants finds the square that holds the feet of the groves, a second lays three
 * soft ovals for each grove, and the end turns the sun that is left into bytes of shade. Other
 * kinds of plants are passed over. Without a grove both the square and the points stay empty.
 */
#include "presentation/course/GroveShade.h"

#include "engine/math/Functions.h"
#include "presentation/course/TreeMeshes.h"

namespace Game {

static constexpr float border = 240;  // feet that a shade may reach beyond the foot of its grove
static constexpr float darkest = 0.8f;

GroveShade::GroveShade(const HoleScene& scene) {
    Vec2 low(1e9f), high(-1e9f);
    for (const auto& plant : scene.plants) {
        if (plant.kind != HoleScene::Plant::Kind::Grove) continue;
        low = glm::min(low, Vec2(plant.foot.x, plant.foot.z));
        high = glm::max(high, Vec2(plant.foot.x, plant.foot.z));
    }
    // Still the starting values, low above high: no grove was found.
    if (low.x > high.x) return;
    low -= border, high += border;
    const float side = std::max(high.x - low.x, high.y - low.y), cell = side / size;
    square = Vec4(low, 1 / side, 0);
    std::vector<float> left(std::size_t(size) * size, 1.0f);  // of the sun

    // It falls from the crowns' tops to the foot, wider and darker towards that.
    auto lay = [&](Vec2 middle, Vec2 along, Vec2 half, float share) {
        // The longer half serves both ways, so the box holds the oval however it is turned; 1.3 is
        // where its shade ends.
        const Vec2 from = (middle - half.x * 1.3f - low) / cell, to = (middle + half.x * 1.3f - low) / cell;
        for (int z = std::max(int(from.y), 0); z <= std::min(int(to.y), size - 1); ++z)
            for (int x = std::max(int(from.x), 0); x <= std::min(int(to.x), size - 1); ++x) {
                const Vec2 away = low + (Vec2(float(x), float(z)) + 0.5f) * cell - middle;
                const Vec2 shares = Vec2(glm::dot(away, along), along.x * away.y - along.y * away.x) / half;
                // Shares multiply, so overlapping shades deepen without going below zero: three of
                // 0.5 leave 0.125 of the sun.
                left[std::size_t(z * size + x)] *= 1 - share * glm::smoothstep(1.3f, 0.5f, glm::length(shares));
            }
    };
    // The floor of 0.2 keeps a low sun from throwing shade endlessly far.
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
    // Sun below 0.2 counts as 0.2, so bytes end at about 204.
    for (const float sun : left) points.push_back(std::uint8_t((1 - std::max(sun, 1 - darkest)) * 255));
}

}
