/*
 * Builds tiny binary glTF files in memory and hands them to readMeshes. With its default arguments
 * triangleFile writes a sound file, and the tests change one argument or cut the bytes to damage
 * it in one place. The sound file must arrive in the engine's own axes, and the damaged ones must
 * end in a runtime_error.
 */
#include "engine/picture/Mesh.h"

#include <gtest/gtest.h>

namespace engine {

namespace {

// The lowest byte comes first, as glTF wants it, whatever the machine's own order: 2 becomes 02 00
// 00 00.
std::string numberBytes(std::uint32_t value) {
    return {char(value), char(value >> 8), char(value >> 16), char(value >> 24)};
}

// One triangle, its corners in the given order, at a node that stands two feet higher.
std::string triangleFile(std::array<std::uint32_t, 3> corners, int count = 3, const std::string& moreNodes = "") {
    // Nine floats make 36 bytes and the three corners 12 more, which are the offsets and lengths
    // the JSON names. The data stays the same when count claims more.
    const float points[] = {0, 0, 0, 1, 0, 0, 0, 1, 0};
    std::string data(reinterpret_cast<const char*>(points), sizeof points);
    data.append(reinterpret_cast<const char*>(corners.data()), sizeof corners);
    // The text in moreNodes lands inside the still open first node, so it can add to that node or
    // close it and begin others.
    std::string json = R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],
        "nodes":[{"name":"leaf","mesh":0,"translation":[0,2,0])" +
                       moreNodes + R"(}],
        "meshes":[{"primitives":[{"attributes":{"POSITION":0},"indices":1}]}],
        "accessors":[{"bufferView":0,"componentType":5126,"count":)" +
                       std::to_string(count) + R"(,"type":"VEC3"},
                     {"bufferView":1,"componentType":5125,"count":3,"type":"SCALAR"}],
        "bufferViews":[{"buffer":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":12}],
        "buffers":[{"byteLength":48}]})";
    // A chunk's length must be a multiple of four, and JSON is filled up with spaces: 401 bytes
    // would become 404.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    // The 28 bytes are the file header of 12 and two chunk headers of 8.
    return "glTF" + numberBytes(2) + numberBytes(std::uint32_t(28 + json.size() + data.size())) +
           numberBytes(std::uint32_t(json.size())) + "JSON" + json + numberBytes(std::uint32_t(data.size())) +
           std::string("BIN\0", 4) + data;
}

}

TEST(Mesh, ComesOutOfItsFileInOurWorld) {
    auto meshes = readMeshes(triangleFile({0, 1, 2}));
    ASSERT_EQ(meshes.size(), 1u);
    const Mesh& mesh = meshes[0];
    EXPECT_EQ(mesh.name, "leaf");
    // The file says (1, 0, 0): x changes its sign and the node adds 2 to the height.
    EXPECT_EQ(mesh.points[1], Vec3(-1, 2, 0));
    // What faces the viewer in the file faces the viewer here: clockwise, seen from the front.
    const Vec3 &a = mesh.points[mesh.corners[0]], &b = mesh.points[mesh.corners[1]], &c = mesh.points[mesh.corners[2]];
    // Turning x round also turns the triangle over. With the corners still in the order 0, 1, 2
    // this would be -1, so the reader has to reverse them.
    EXPECT_GT(glm::cross(b - a, c - a).z, 0);
}

TEST(Mesh, ADamagedFileIsAnError) {
    const std::string good = triangleFile({0, 1, 2});
    // The cuts leave nothing, part of the header, part of the JSON and part of the points.
    for (std::size_t length : {std::size_t(0), std::size_t(10), std::size_t(200), good.size() - 20})
        EXPECT_THROW(readMeshes(std::string_view(good).substr(0, length)), std::runtime_error) << length;
    EXPECT_THROW(readMeshes(triangleFile({0, 1, 7})), std::runtime_error) << "a corner that does not exist";
    EXPECT_THROW(readMeshes(triangleFile({0, 1, 2}, 3000)), std::runtime_error) << "more points than the buffer has";
    std::string doubling;  // each node holds the next one twice: 2^60 in all
    for (int i = 1; i <= 60; ++i) {
        const std::string next = std::to_string(i);
        // Each round ends the open node with its children and opens the next, which triangleFile
        // closes after the last round. Walking all the copies would not end in useful time, so the
        // reader must refuse them beforehand.
        doubling += ",\"children\":[" + next + "," + next + "]},{\"name\":\"" + next + "\"";
    }
    EXPECT_THROW(readMeshes(triangleFile({0, 1, 2}, 3, doubling)), std::runtime_error) << "nodes in several places";
}

}
