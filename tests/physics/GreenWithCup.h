/*
 * Builds three collision meshes for physics tests, a square green with a round hole, the wall of
 * the cup and its floor, and adds them to a scene. The green is a grid of points that leaves out
 * the four cells around the cup; triangles between that gap and a rim of 24 corners close it
 * again. Corners are listed so that the faces of green and floor point up and those of the wall
 * point towards the cup's axis.
 */
#pragma once
#include "engine/math/Functions.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/world/Layer.h"
#include "physics/ground/Cup.h"

namespace Game {

using namespace engine;

// A green of 1 ft triangles, 60 ft each way from its open cup, rising towards z by `rise` feet a foot.
inline void addGreenWithCup(PhysicsScene& scene, const Vec3& cup, float rise = 0) {
    constexpr int half = 60;
    constexpr std::uint32_t sides = 24;
    const int ground = layerNamed("Playable Area");
    auto rim = [](std::uint32_t corner) {
        const float angle = 2 * pi * float(corner % sides) / sides;
        return Vec3(cosine(angle) * Cup::radius, 0, sine(angle) * Cup::radius);
    };

    std::vector<Vec3> points;
    std::vector<std::uint32_t> corners;
    // Index of a grid point, row by row with 121 points each: at(-60, -60) is 0 and at(0, 0), the
    // cup's centre, is 60 * 121 + 60 = 7320.
    auto at = [&](int x, int z) { return std::uint32_t((z + half) * (2 * half + 1) + x + half); };
    for (int z = -half; z <= half; ++z)
        for (int x = -half; x <= half; ++x) points.push_back(cup + Vec3(x, float(z) * rise, z));
    for (int z = -half; z < half; ++z)
        for (int x = -half; x < half; ++x)
            if (x < -1 || x > 0 || z < -1 || z > 0)
                corners.insert(corners.end(),
                               {at(x, z), at(x, z + 1), at(x + 1, z), at(x + 1, z), at(x, z + 1), at(x + 1, z + 1)});
    // Each eighth of the square around the cup meets three corners of the rim.
    const auto first = std::uint32_t(points.size());
    // Raised by the same slope as the grid, so the rim lies in the plane of the green. The radius
    // must stay below 1 foot to fit into the gap.
    for (std::uint32_t i = 0; i < sides; ++i) points.push_back(cup + rim(i) + Vec3(0, rim(i).z * rise, 0));
    const std::uint32_t square[] = {at(1, 0),  at(1, 1),   at(0, 1),  at(-1, 1),
                                    at(-1, 0), at(-1, -1), at(0, -1), at(1, -1)};
    for (std::uint32_t i = 0; i < 8; ++i) {
        for (std::uint32_t k = 0; k < 3; ++k)
            corners.insert(corners.end(), {square[i], first + (i * 3 + k) % sides, first + (i * 3 + k + 1) % sides});
        // Closes the wedge between one eighth and the next: for i = 0 it joins (1, 0), rim corner
        // 3 at 45 degrees and (1, 1). For i = 7 both remainders wrap to the start.
        corners.insert(corners.end(), {square[i], first + (i * 3 + 3) % sides, square[(i + 1) % 8]});
    }
    scene.add("green", std::make_shared<CollisionMesh>(std::move(points), std::move(corners)), "Green", ground);

    std::vector<Vec3> wall, floor{cup - up * Cup::depth};
    std::vector<std::uint32_t> wallCorners, floorCorners;
    for (std::uint32_t i = 0; i < sides; ++i) {
        const Vec3 top = cup + rim(i), foot = top - up * Cup::depth;
        wall.insert(wall.end(), {top, foot});
        floor.push_back(foot);
        // Each rim corner adds two points to the wall, its top at 2i and its foot at 2i + 1. On
        // the floor, point 0 is the centre, so foot i stands at i + 1.
        const std::uint32_t here = i * 2, next = (i + 1) % sides * 2;
        wallCorners.insert(wallCorners.end(), {here, here + 1, next, next, here + 1, next + 1});
        floorCorners.insert(floorCorners.end(), {0, (i + 1) % sides + 1, i + 1});
    }
    scene.add("wall", std::make_shared<CollisionMesh>(std::move(wall), std::move(wallCorners)), "CupSide", ground);
    scene.add("floor", std::make_shared<CollisionMesh>(std::move(floor), std::move(floorCorners)), "CupBottom",
              layerNamed("Cup"));
}

}
