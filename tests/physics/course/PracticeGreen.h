#pragma once
#include "Links.h"
#include "engine/math/Functions.h"
#include "physics/simulation/CupMesh.h"

namespace Game {

// A green of 120 ft with an open cup in the middle, rising towards z by `tilt` degrees, and fairway around it.
struct PracticeGreen : Links {
    explicit PracticeGreen(float tilt = 0, std::uint64_t seed = 1) : Links(seed) {
        constexpr int half = 60;
        const float rise = tangent(tilt * degrees);
        auto at = [&](int x, int z) { return std::uint32_t((z + half) * (2 * half + 1) + x + half); };
        std::vector<Vec3> points;
        std::vector<std::uint32_t> corners;
        for (int z = -half; z <= half; ++z)
            for (int x = -half; x <= half; ++x) points.push_back({x, float(z) * rise, z});
        for (int z = -half; z < half; ++z)
            for (int x = -half; x < half; ++x)
                if (x < -1 || x > 0 || z < -1 || z > 0)
                    corners.insert(corners.end(), {at(x, z), at(x, z + 1), at(x + 1, z), at(x + 1, z), at(x, z + 1),
                                                   at(x + 1, z + 1)});
        const auto rim = std::uint32_t(points.size());
        for (int i = 0; i < CupMesh::sides; ++i)
            points.push_back(CupMesh::rim(i) + Vec3(0, CupMesh::rim(i).z * rise, 0));
        const std::uint32_t square[] = {at(1, 0),  at(1, 1),   at(0, 1),  at(-1, 1),
                                        at(-1, 0), at(-1, -1), at(0, -1), at(1, -1)};
        for (std::uint32_t i = 0; i < 8; ++i) {
            for (std::uint32_t k = 0; k < 3; ++k)
                corners.insert(corners.end(), {square[i], rim + (i * 3 + k) % 24, rim + (i * 3 + k + 1) % 24});
            corners.insert(corners.end(), {square[i], rim + (i * 3 + 3) % 24, square[(i + 1) % 8]});
        }
        auto& scene = world.part<PhysicsScene>();
        const int ground = layerNamed("Playable Area");
        scene.add("green", std::make_shared<CollisionMesh>(points, corners), "Green", ground);
        scene.add("wall", CupMesh::wall(Vec3(0)), "CupSide", ground);
        scene.add("floor", CupMesh::floor(Vec3(0)), "CupBottom", layerNamed("Cup"));
        scene.add("fairway", CollisionMesh::box({0, -10, 0}, {6000, 10, 6000}), "Fairway", ground);
        golfer->ball->holePosition = Vec3(0);
    }

    void putBall(float x, float z) {
        golfer->ball->placeBallAtPosition({x, 20, z});
        golfer->setUp(golfer->ball->holePosition);
    }
};

}
