#pragma once
#include <cstdint>

#include "Survey.h"

namespace Game::coursemaker {

// The ground that the ball meets: fine where it rolls, with one mesh for each kind of terrain, cut exactly along the
// outlines. Cutting never bends a surface, so a ball does not feel the border itself. At each pin a hole is left for
// the cup.
struct SolidGround {
    struct Mesh {
        Terrain terrain;
        std::vector<std::uint32_t> corners;
    };
    std::vector<Vec3> points, normals;  // shared by all meshes
    std::vector<Mesh> meshes;

    explicit SolidGround(const Survey& survey);

    static constexpr float cupRadius = 0.354f / 2;

private:
    void openCup(Vec2 pin, const Land& land);
};

}
