/*
 * Collects numbers as raw bytes and describes them in JSON, then joins both into one binary glTF
 * file. Values go in first: each call appends its bytes and returns an accessor's index. A mesh is
 * then put together from such indices and gets a node of its own, and file() lists all nodes in
 * the one scene. Since accessors refer to each other's data only by position, nothing may be
 * removed or reordered once added.
 */
#include "Glb.h"

#include <algorithm>

#include "engine/text/PlainText.h"

namespace Game::coursemaker {

using engine::Vec2;
using engine::Vec3;

namespace {
// Codes that glTF takes from OpenGL. Both component types are four bytes wide, which keeps every
// offset, and the data as a whole, a multiple of four.
constexpr int floatComponent = 5126, indexComponent = 5125;
constexpr int pointTarget = 34962, indexTarget = 34963;

std::string text(std::size_t number) { return std::to_string(number); }
// Nine significant digits bring back exactly the same float, so the bounds match the stored
// points.
std::string text(const Vec3& v) { return engine::formatted("[%.9g,%.9g,%.9g]", double(v.x), double(v.y), double(v.z)); }
std::string list(const std::vector<std::string>& items) {
    std::string all = "[";
    for (const std::string& item : items) all += (all.size() > 1 ? "," : "") + item;
    return all + "]";
}
}

int Glb::accessor(std::span<const std::byte> bytes, std::size_t count, const char* type, int component, int target,
                  const std::string& bounds) {
    // The offset is the data's size before the new bytes are appended, so this line must stay
    // ahead of the append.
    views.push_back("{\"buffer\":0,\"byteOffset\":" + text(data.size()) + ",\"byteLength\":" + text(bytes.size()) +
                    ",\"target\":" + std::to_string(target) + "}");
    data.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    accessors.push_back("{\"bufferView\":" + text(views.size() - 1) +
                        ",\"componentType\":" + std::to_string(component) + ",\"count\":" + text(count) +
                        ",\"type\":\"" + type + "\"" + bounds + "}");
    return int(accessors.size()) - 1;
}

int Glb::vectors(std::span<const Vec3> values, bool withBounds) {
    std::vector<Vec3> turned(values.begin(), values.end());
    // Bounds start inside out, so the first point replaces both. They are taken after x is turned,
    // as they must describe what is stored; glTF demands them for positions.
    Vec3 low{1e30f}, high{-1e30f};
    for (Vec3& v : turned) {
        v.x = -v.x;
        low = glm::min(low, v);
        high = glm::max(high, v);
    }
    std::string bounds = withBounds ? ",\"min\":" + text(low) + ",\"max\":" + text(high) : "";
    return accessor(std::as_bytes(std::span(turned)), turned.size(), "VEC3", floatComponent, pointTarget, bounds);
}

int Glb::pairs(std::span<const Vec2> values) {
    return accessor(std::as_bytes(values), values.size(), "VEC2", floatComponent, pointTarget);
}

int Glb::numbers(std::span<const float> values) {
    return accessor(std::as_bytes(values), values.size(), "SCALAR", floatComponent, pointTarget);
}

// Corners keep their order although x is turned: the axis changes along with the handedness, so a
// triangle looks the same from its front.
int Glb::triangles(std::span<const std::uint32_t> corners) {
    return accessor(std::as_bytes(corners), corners.size(), "SCALAR", indexComponent, indexTarget);
}

// Names are put into the JSON as they are, so they must not contain quotes or backslashes.
void Glb::mesh(const std::string& name, const std::vector<Attribute>& attributes, const std::vector<int>& indices) {
    std::vector<std::string> primitives;
    std::string points;
    for (const Attribute& attribute : attributes)
        points += (points.empty() ? "\"" : ",\"") + attribute.name + "\":" + std::to_string(attribute.accessor);
    for (int index : indices)
        primitives.push_back("{\"attributes\":{" + points + "},\"indices\":" + std::to_string(index) + "}");
    constexpr const char* singlePoints = "0";
    // A primitive without a mode counts as triangles in glTF, so single points have to say so.
    if (indices.empty()) primitives.push_back("{\"attributes\":{" + points + "},\"mode\":" + singlePoints + "}");
    meshes.push_back("{\"name\":\"" + name + "\",\"primitives\":" + list(primitives) + "}");
    nodes.push_back("{\"name\":\"" + name + "\",\"mesh\":" + text(meshes.size() - 1) + "}");
}

std::string Glb::file() const {
    std::vector<std::string> all;
    for (std::size_t i = 0; i < nodes.size(); ++i) all.push_back(text(i));
    std::string json =
        "{\"asset\":{\"version\":\"2.0\",\"generator\":\"coursemaker\"},\"scene\":0,\"scenes\":[{\"nodes\":" +
        list(all) + "}],\"nodes\":" + list(nodes) + ",\"meshes\":" + list(meshes) +
        ",\"accessors\":" + list(accessors) + ",\"bufferViews\":" + list(views) +
        ",\"buffers\":[{\"byteLength\":" + text(data.size()) + "}]}";
    // Padded with spaces, which JSON ignores: 101 bytes become 104. The length written below
    // includes them.
    json.resize((json.size() + 3) / 4 * 4, ' ');  // chunks are multiples of four bytes, and so is our data

    auto number = [](std::size_t value) {
        std::string bytes(4, '\0');
        // Lowest byte first, as glTF wants it: 300 becomes 44, 1, 0, 0. Only 32 bits are kept, so
        // the file must stay below 4 GB.
        for (std::size_t i = 0; i < 4; ++i) bytes[i] = char(value >> 8 * i);
        return bytes;
    };
    // The file's header and one for each of the two chunks. JSON of 104 bytes and data of 36 give
    // a total of 168.
    constexpr std::size_t headers = 12 + 8 + 8;
    // The chunk's name ends in a zero byte, so its length has to be given, or the string would
    // stop after three letters.
    return "glTF" + number(2) + number(headers + json.size() + data.size()) + number(json.size()) + "JSON" + json +
           number(data.size()) + std::string("BIN\0", 4) + data;
}

}
