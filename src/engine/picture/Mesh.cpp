/*
 * Builds simple shapes in code and works out the bounds and smooth normals of meshes. shapeMesh
 * picks a shape by name; each is made of one or more nets, grids whose points a small function
 * places, and append joins several nets into one mesh. At the end shapeMesh makes one part of all
 * corners and measures the result.
 */
#include "engine/picture/Mesh.h"

#include "engine/math/Functions.h"
#include "engine/picture/Model.h"

namespace engine {

void Mesh::measure() {
    // Starts from a real point, since starting from 0 would stretch the bounds of a distant mesh
    // to the origin.
    low = high = points.empty() ? Vec3(0) : points[0];
    for (const Vec3& point : points) low = glm::min(low, point), high = glm::max(high, point);
}

// Adds up the normals of all triangles around a point, so that large ones count for more. Points
// that lie in the same place but are listed twice are not joined, which keeps an edge there sharp.
void Mesh::makeNormals() {
    normals.assign(points.size(), Vec3(0));
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vec3 &a = points[corners[i]], &b = points[corners[i + 1]], &c = points[corners[i + 2]];
        Vec3 turned = glm::cross(b - a, c - a);  // as long as the triangle is large
        for (std::size_t corner = 0; corner < 3; ++corner) normals[corners[i + corner]] += turned;
    }
    for (Vec3& normal : normals) normal = normalized(normal);
}

namespace {

// A net of points over 0..1 x 0..1, each placed by `at`. Its front is where u runs to the right and v up.
template <class F>
Mesh net(int columns, int rows, F&& at) {
    Mesh mesh;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            Vec2 uv(float(column) / float(columns), float(row) / float(rows));
            auto [point, normal] = at(uv);
            mesh.points.push_back(point);
            mesh.normals.push_back(normal);
            // v grows upwards in the net, but pictures count from the top, so the bottom row gets
            // 1.
            mesh.coordinates.push_back({uv.x, 1 - uv.y});
        }
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // `high` is the point right above `low`. With 2 columns, the second square of the
            // first row has low = 1 and high = 4, which gives the triangles 1, 4, 5 and 1, 5, 2,
            // both clockwise.
            auto low = std::uint32_t(row * (columns + 1) + column), high = low + std::uint32_t(columns) + 1;
            mesh.corners.insert(mesh.corners.end(), {low, high, high + 1, low, high + 1, low + 1});
        }
    return mesh;
}

void append(Mesh& mesh, const Mesh& other) {
    // Taken before the points are added, as the other mesh's corners count from its own first
    // point.
    auto first = std::uint32_t(mesh.points.size());
    mesh.points.insert(mesh.points.end(), other.points.begin(), other.points.end());
    mesh.normals.insert(mesh.normals.end(), other.normals.begin(), other.normals.end());
    mesh.coordinates.insert(mesh.coordinates.end(), other.coordinates.begin(), other.coordinates.end());
    for (std::uint32_t corner : other.corners) mesh.corners.push_back(first + corner);
}

Mesh ball(int columns) {
    return net(columns, columns / 2, [](Vec2 uv) {
        float turn = uv.x * 2 * pi, up = (uv.y - 0.5f) * pi;
        Vec3 out(cosine(turn) * cosine(up), sine(up), sine(turn) * cosine(up));
        return std::pair(out * 0.5f, out);
    });
}

Mesh box() {
    Mesh mesh;
    for (const auto& [right, up] : {std::pair{Vec3(1, 0, 0), Vec3(0, 1, 0)},
                                    {Vec3(-1, 0, 0), Vec3(0, 1, 0)},
                                    {Vec3(0, 0, 1), Vec3(0, 1, 0)},
                                    {Vec3(0, 0, -1), Vec3(0, 1, 0)},
                                    {Vec3(1, 0, 0), Vec3(0, 0, 1)},
                                    {Vec3(1, 0, 0), Vec3(0, 0, -1)}}) {
        // For right = x and up = y this is -z, towards a viewer who sees x run to the right in a
        // left-handed world.
        Vec3 out = glm::cross(up, right);
        append(mesh, net(1, 1, [&, right = right, up = up](Vec2 uv) {
                   return std::pair((right * (uv.x - 0.5f) + up * (uv.y - 0.5f) + out * 0.5f) + Vec3(0, 0.5f, 0), out);
               }));
    }
    return mesh;
}

Mesh rod() {
    Mesh mesh = net(10, 1, [](Vec2 uv) {
        float turn = uv.x * 2 * pi;
        Vec3 out(cosine(turn), 0, sine(turn));
        return std::pair(out * 0.5f + Vec3(0, uv.y, 0), out);
    });
    // The lid: its radius shrinks from 0.5 at the rim to 0 in the middle.
    append(mesh, net(10, 1, [](Vec2 uv) {
               float turn = uv.x * 2 * pi;
               return std::pair(Vec3(cosine(turn), 0, sine(turn)) * (0.5f - 0.5f * uv.y) + Vec3(0, 1, 0),
                                Vec3(0, 1, 0));
           }));
    return mesh;
}

}

// An unknown name gives an empty mesh that has this name, no parts and bounds of 0.
Mesh shapeMesh(std::string_view name) {
    Mesh mesh;
    if (name == "ball") mesh = ball(24);
    if (name == "large-ball") mesh = ball(96);
    if (name == "box") mesh = box();
    if (name == "rod") mesh = rod();
    if (name == "plane")
        mesh = net(1, 1, [](Vec2 uv) { return std::pair(Vec3(uv.x - 0.5f, 0, uv.y - 0.5f), Vec3(0, 1, 0)); });
    if (name == "cloth") mesh = net(12, 4, [](Vec2 uv) { return std::pair(Vec3(uv.x, uv.y - 1, 0), Vec3(0, 0, -1)); });
    mesh.name = name;
    if (!mesh.corners.empty()) mesh.parts.push_back({0, std::uint32_t(mesh.corners.size())});
    mesh.measure();
    return mesh;
}

}
