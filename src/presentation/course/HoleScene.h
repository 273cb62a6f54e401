#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/picture/Mesh.h"
#include "physics/course/ArtData.h"
#include "physics/course/GroundPicture.h"
#include "physics/course/HolePlaces.h"

namespace engine {
class Content;
}

namespace Game {

using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

// What there is to see of a hole, as plain data: HolePicture draws it. Feet; the water stands at one height.
struct HoleScene {
    struct Plant {
        enum class Kind { Lime, Plume, Pine, Bush, Grove };
        Kind kind = Kind::Lime;
        Vec3 foot{0};
        float turn = 0;  // degrees
        float scale = 1;
        float tint = 0;  // -1 blue-green .. 1 yellow
        bool isGolden = false;
        float light = 1;  // its brightness
    };

    // Tiles are the mesh's parts. The second coordinates are feet along the line of play, counted from the cup, and
    // beside it: what is mown follows them.
    engine::Mesh ground;
    GroundPicture picture;  // outlines and slopes in a square around the hole
    std::vector<Plant> plants;
    Vec3 sun{0.6f, 0.4226f, 0.68f};  // from the ground towards it, of length 1
    float waterHeight = 0;
    Morning morning;
    HoleDay day;
    std::vector<Landmark> landmarks;
    std::vector<Vec3> tees, pins;  // front, middle, back
    std::vector<Vec3> route;       // places to aim at on the way to the green, which is the last
    // Mini golf: the greens are felt between rails, this wide and high, and lie this high over the lawn.
    std::optional<Vec3> rails;

    // What the course maker wrote for a hole, such as "courses/whisper/hole-03". `points` is the width of the ground
    // picture, 1024 or 512. Throws std::runtime_error when a file is missing or damaged. From any thread.
    static HoleScene load(const engine::Content& content, const std::string& path, int points = 1024);
};

// How high the drawn ground lies, from its triangles: what stands on it or lies there finds its place.
class GroundHeights {
public:
    explicit GroundHeights(const HoleScene& scene);
    float at(Vec2 place) const;

private:
    static constexpr int cells = 1024;
    Vec2 corner;
    float cell;
    std::vector<float> heights;
};

}
