#pragma once
#include <cstdint>
#include <string>

#include "Survey.h"

namespace Game::coursemaker {

// The ground that the ball meets: fine where it rolls, with one mesh for each kind of terrain, cut exactly along the
// outlines. Cutting never bends a surface, so a ball does not feel the border itself. At each pin a hole is left for
// the cup.
struct SolidGround {
    struct Mesh {
        std::string name;  // of the terrain, or what it is and its pin's number from 1
        std::vector<std::uint32_t> corners;
    };
    std::vector<Vec3> points, normals;  // shared by all meshes
    std::vector<Mesh> meshes;           // the terrains first, in their order

    explicit SolidGround(const Survey& survey);

private:
    void addWater();
    void openCup(int number, Vec2 pin, const Land& land);
    void buildCup(int number, const std::vector<std::uint32_t>& rim, Vec3 middle);
};

}
