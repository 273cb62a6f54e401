#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Vector.h"

namespace Game::coursemaker {

// Writes meshes into a binary glTF file. That format is right-handed: x is turned around on the way. Triangles
// are given counter-clockwise, as seen from their front.
class Glb {
public:
    int positions(std::span<const engine::Vec3> points) { return vectors(points, true); }
    int directions(std::span<const engine::Vec3> directions) { return vectors(directions, false); }
    int pairs(std::span<const engine::Vec2> values);
    int numbers(std::span<const float> values);
    int triangles(std::span<const std::uint32_t> corners);

    struct Attribute {
        std::string name;
        int accessor;
    };
    // Primitives that share their points; `indices` is one accessor for each, none for a mesh of single points.
    void mesh(const std::string& name, const std::vector<Attribute>& attributes, const std::vector<int>& indices);

    std::string file() const;

private:
    int vectors(std::span<const engine::Vec3> values, bool withBounds);
    int accessor(std::span<const std::byte> bytes, std::size_t count, const char* type, int component, int target,
                 const std::string& bounds = {});

    std::string data;
    std::vector<std::string> accessors, views, meshes, nodes;  // JSON objects
};

}
