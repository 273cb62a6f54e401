#pragma once
#include "engine/math/Vector.h"

namespace engine {

// Triangles in memory: what a .glb file holds, or what code made. Lists that a mesh has no use for are empty.
struct Mesh {
    struct Part {
        std::uint32_t first = 0, count = 0;
    };  // of the corners; one for each material
    struct Joint {
        std::string name;
        int parent = -1;  // always before its children
        Vec3 position{0}, scale{1};
        Quat rotation{1, 0, 0, 0};
        Mat4 toJoint{1};  // from the mesh at rest
    };

    std::string name;
    std::vector<Vec3> points, normals;
    std::vector<Vec2> coordinates, secondCoordinates;  // on pictures; (0, 0) is the top left
    std::vector<Vec4> colors;                          // linear
    std::vector<std::array<std::uint8_t, 4>> joints;   // that move a point, by number
    std::vector<Vec4> weights;
    std::map<std::string, std::vector<float>> numbers;  // further ones for each point, such as "_KIND"
    std::vector<std::uint32_t> corners;                 // three a triangle, clockwise as seen from the front
    bool isLines = false;                               // two corners a line instead
    std::vector<Part> parts;
    std::vector<Joint> skeleton;
    Vec3 low{0}, high{0};

    void measure();      // sets low and high
    void makeNormals();  // smooth, from the triangles
    Vec3 centre() const { return (low + high) * 0.5f; }
};

// All meshes of a binary glTF file, each placed as its node says, in feet and left-handed as our world is. Throws
// std::runtime_error when the file is damaged. With a name, only the meshes of this name are read, which is quicker.
// From any thread.
std::vector<Mesh> readMeshes(std::string_view glb, std::string_view name = {});

}
