/*
 * Reads binary glTF files with tinygltf and turns them into our meshes and animation clips.
 * readMeshes checks the node tree, then walks it from the roots of one scene, multiplying the
 * places of the nodes on the way down, and makes a mesh of each node that has one and fits the
 * wanted name. readClips makes a track of each channel that moves, turns or scales a node. Both
 * take their numbers through readValues, which checks every accessor against its buffer before
 * reading. Each call parses a model of its own, and what is wrong in a file ends in a
 * std::runtime_error.
 */
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#include <tiny_gltf.h>
#pragma GCC diagnostic pop

#include "engine/animation/ClipPlayer.h"
#include "engine/picture/Mesh.h"

// glTF is right-handed: x is turned around on the way in, and with it every rotation. Its triangles are
// counter-clockwise, ours clockwise.
namespace engine {

namespace {

using tinygltf::Accessor;
using tinygltf::Model;

// The count is just a number in the file, and an accessor without a buffer view has no buffer to
// be checked against. This limit keeps a damaged one from asking for endless memory.
constexpr std::size_t mostValues = 1 << 24;  // of one accessor; a whole hole has some 100,000

template <class T>
const T& itemOf(const std::vector<T>& list, int index, const char* what) {
    // tinygltf uses -1 for a reference that the file leaves out, so that ends here too.
    if (index < 0 || std::size_t(index) >= list.size())
        throw std::runtime_error(std::string("glTF: a missing ") + what);
    return list[std::size_t(index)];
}

// Reads values of any kind as floats, `parts` for each; what the file has fewer of stays 0.
std::vector<float> readValues(const Model& model, int index, int parts) {
    const Accessor& accessor = itemOf(model.accessors, index, "accessor");
    const int has = tinygltf::GetNumComponentsInType(std::uint32_t(accessor.type));
    const int size = tinygltf::GetComponentSizeInBytes(std::uint32_t(accessor.componentType));
    if (has < 1 || size < 1 || accessor.count > mostValues)
        throw std::runtime_error("glTF: an accessor of unknown kind");
    std::vector<float> values(accessor.count * std::size_t(parts), 0);
    // glTF lets an accessor go without a buffer view; its values are then zeros.
    if (accessor.bufferView < 0) return values;
    const auto& view = itemOf(model.bufferViews, accessor.bufferView, "buffer view");
    const auto& buffer = itemOf(model.buffers, view.buffer, "buffer").data;
    const int step = accessor.ByteStride(view);
    const std::size_t begin = view.byteOffset + accessor.byteOffset;
    // The last item needs only its own bytes, not a whole step: three items of 12 bytes at a step
    // of 16 need 2 * 16 + 12 = 44.
    const std::size_t needed = accessor.count ? std::size_t(step) * (accessor.count - 1) + std::size_t(has * size) : 0;
    // The order matters: begin < view.byteOffset finds a sum that ran over, and begin >
    // buffer.size() has to be ruled out before the subtraction, which would otherwise wrap around.
    // A step of -1, tinygltf's sign for a bad stride, fails the first test.
    if (step < has * size || begin < view.byteOffset || begin > buffer.size() || needed > buffer.size() - begin)
        throw std::runtime_error("glTF: an accessor leaves its buffer");
    for (std::size_t i = 0; i < accessor.count; ++i)
        for (int part = 0; part < std::min(parts, has); ++part) {
            const unsigned char* at = &buffer[begin + i * std::size_t(step) + std::size_t(part * size)];
            auto as = [&]<class T>(T value, float whole) {
                // Copied byte by byte, because a value in the file need not be aligned for its
                // type.
                std::memcpy(&value, at, sizeof value);
                // Signed kinds reach one step further down than up: -128 / 127 is a little below
                // -1 and is cut off there.
                return accessor.normalized ? std::max(float(value) / whole, -1.0f) : float(value);
            };
            float& value = values[i * std::size_t(parts) + std::size_t(part)];
            switch (accessor.componentType) {
                case TINYGLTF_COMPONENT_TYPE_FLOAT: value = as(0.0f, 1); break;
                case TINYGLTF_COMPONENT_TYPE_BYTE: value = as(std::int8_t(), 127); break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: value = as(std::uint8_t(), 255); break;
                case TINYGLTF_COMPONENT_TYPE_SHORT: value = as(std::int16_t(), 32767); break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: value = as(std::uint16_t(), 65535); break;
                case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: value = as(std::uint32_t(), 4294967295.0f); break;
                // Kinds that have a size but are not listed, such as doubles, get past the first
                // check and end here.
                default: throw std::runtime_error("glTF: an accessor of unknown kind");
            }
        }
    return values;
}

// Indices beyond 2^24 do not survive as floats; no mesh of ours has that many points.
std::vector<std::uint32_t> readIndices(const Model& model, int index) {
    auto values = readValues(model, index, 1);
    return {values.begin(), values.end()};
}

// For points, normals and movements alike. Lists read from a file go through here, so matrices
// meant for them must go through turnedOver.
Vec3 turnedPoint(const float* v) { return {-v[0], v[1], v[2]}; }

Mat4 placeOf(const tinygltf::Node& node) {
    // A node has either a whole matrix or separate parts. Both glTF and glm store matrices column
    // by column, so nothing has to be swapped.
    if (node.matrix.size() == 16) return Mat4(glm::make_mat4(node.matrix.data()));
    Mat4 place(1);
    if (node.translation.size() == 3) place = glm::translate(place, Vec3(glm::make_vec3(node.translation.data())));
    if (node.rotation.size() == 4) {
        const auto& r = node.rotation;
        // glTF writes x, y, z, w, while this constructor takes w first. Movement, rotation and
        // scale are multiplied in this order so that a point is scaled first and moved last.
        place = place * glm::mat4_cast(Quat(float(r[3]), float(r[0]), float(r[1]), float(r[2])));
    }
    if (node.scale.size() == 3) place = glm::scale(place, Vec3(glm::make_vec3(node.scale.data())));
    return place;
}

// The same transform for points whose x is already turned around: the right-hand `turn` brings
// them back, the matrix acts, and the left-hand one turns them again. A move by (2, 0, 0) becomes
// (-2, 0, 0), and a rotation about y changes its direction.
Mat4 turnedOver(const Mat4& right) {
    Mat4 turn(1);
    turn[0][0] = -1;
    return turn * right * turn;
}

std::vector<Mesh::Joint> readSkeleton(const Model& model, const tinygltf::Skin& skin) {
    // Mesh::joints keeps joint numbers in single bytes.
    if (skin.joints.size() > 255) throw std::runtime_error("glTF: a skeleton has too many joints");
    auto rest = skin.inverseBindMatrices >= 0 ? readValues(model, skin.inverseBindMatrices, 16) : std::vector<float>();
    std::vector<Mesh::Joint> joints;
    for (std::size_t i = 0; i < skin.joints.size(); ++i) {
        const auto& node = itemOf(model.nodes, skin.joints[i], "joint");
        Mesh::Joint joint;
        joint.name = node.name;
        // glTF nodes name their children, not their parent, so each joint looks for itself among
        // the children of all the others. One whose parent is outside the skin keeps -1, like a
        // root.
        for (std::size_t above = 0; above < skin.joints.size(); ++above) {
            const auto& children = itemOf(model.nodes, skin.joints[above], "joint").children;
            if (std::find(children.begin(), children.end(), skin.joints[i]) != children.end())
                joint.parent = int(above);
        }
        // Keeps the promise of Mesh::Joint that a parent comes first, so one pass from front to
        // back can place a whole skeleton.
        if (joint.parent >= int(i)) throw std::runtime_error("glTF: a joint stands before its parent");
        Mat4 place = turnedOver(placeOf(node));
        joint.position = Vec3(place[3]);
        // The length of each column is the scale along that axis, and what is left after dividing
        // by it is the pure rotation. A column (0, 2, 0) gives scale 2 and direction (0, 1, 0).
        for (int axis = 0; axis < 3; ++axis) joint.scale[axis] = glm::length(Vec3(place[axis]));
        glm::mat3 turn(Vec3(place[0]) / joint.scale.x, Vec3(place[1]) / joint.scale.y, Vec3(place[2]) / joint.scale.z);
        joint.rotation = glm::quat_cast(turn);
        // Without a matrix for this joint in the file, toJoint stays the identity.
        if (rest.size() >= (i + 1) * 16) joint.toJoint = turnedOver(glm::make_mat4(&rest[i * 16]));
        joints.push_back(std::move(joint));
    }
    return joints;
}

void appendPoints(const Model& model, const tinygltf::Primitive& primitive, Mesh& mesh) {
    // Points of earlier primitives lie before `base`; the lists filled below have to line up with
    // it.
    const std::size_t base = mesh.points.size();
    auto values = [&](const char* name, int parts) {
        auto found = primitive.attributes.find(name);
        return found == primitive.attributes.end() ? std::vector<float>() : readValues(model, found->second, parts);
    };
    auto places = values("POSITION", 3);
    const std::size_t count = places.size() / 3;
    for (std::size_t i = 0; i < count; ++i) mesh.points.push_back(turnedPoint(&places[i * 3]));
    // A primitive without a list that others have gets zeros.
    auto append = [&](auto& list, const char* name, int parts, auto make) {
        auto read = values(name, parts);
        // A list that no primitive has had so far stays empty, as Mesh wants it.
        if (read.empty() && list.empty()) return;
        // Fills up for earlier primitives that lacked this list. If the first brought 100 points
        // without colours and this one brings 50 with them, the list grows to 100 zeros and then
        // to 150 entries.
        list.resize(base);
        for (std::size_t i = 0; i < count; ++i)
            list.push_back(read.size() >= (i + 1) * std::size_t(parts)
                               ? make(&read[i * std::size_t(parts)])
                               : typename std::decay_t<decltype(list)>::value_type{});
    };
    append(mesh.normals, "NORMAL", 3, [](const float* v) { return turnedPoint(v); });
    append(mesh.coordinates, "TEXCOORD_0", 2, [](const float* v) { return Vec2(v[0], v[1]); });
    append(mesh.secondCoordinates, "TEXCOORD_1", 2, [](const float* v) { return Vec2(v[0], v[1]); });
    append(mesh.colors, "COLOR_0", 4, [](const float* v) { return Vec4(v[0], v[1], v[2], v[3]); });
    append(mesh.weights, "WEIGHTS_0", 4, [](const float* v) { return Vec4(v[0], v[1], v[2], v[3]); });
    append(mesh.joints, "JOINTS_0", 4, [](const float* v) {
        return std::array{std::uint8_t(v[0]), std::uint8_t(v[1]), std::uint8_t(v[2]), std::uint8_t(v[3])};
    });
    // glTF leaves names with a leading underscore to applications for attributes of their own.
    for (const auto& [name, index] : primitive.attributes)
        if (name.starts_with("_")) append(mesh.numbers[name], name.c_str(), 1, [](const float* v) { return *v; });
}

// `base` and `count` are the points that the primitive's indices count.
void appendCorners(const Model& model, const tinygltf::Primitive& primitive, std::uint32_t base, std::uint32_t count,
                   Mesh& mesh) {
    // -1 is tinygltf's value for a mode that was not set, and triangles are glTF's default. Lines,
    // strips and the like add no part.
    if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) return;
    std::vector<std::uint32_t> corners;
    if (primitive.indices >= 0)
        corners = readIndices(model, primitive.indices);
    else
        for (std::uint32_t i = 0; i < count; ++i) corners.push_back(i);
    // Drops an unfinished triangle at the end, so 8 corners become 6. The loop below relies on
    // this when it reads i + 1 and i + 2.
    corners.resize(corners.size() / 3 * 3);
    mesh.parts.push_back({std::uint32_t(mesh.corners.size()), std::uint32_t(corners.size())});
    // Swapping the last two corners of each triangle makes it clockwise: 0, 1, 2 becomes 0, 2, 1.
    for (std::size_t i = 0; i < corners.size(); i += 3)
        for (std::size_t corner : {i, i + 2, i + 1}) {
            // Checked against the primitive's own points before `base` is added; afterwards a
            // wrong number could quietly hit a point of another primitive.
            if (corners[corner] >= count) throw std::runtime_error("glTF: a triangle names a missing point");
            mesh.corners.push_back(corners[corner] + base);
        }
}

// The node's own name comes first. readNode compares the wanted name with this same answer, so a
// search finds what mesh.name will say.
const std::string& nameOf(const Model& model, const tinygltf::Node& node) {
    return node.name.empty() ? itemOf(model.meshes, node.mesh, "mesh").name : node.name;
}

Mesh readMesh(const Model& model, const tinygltf::Node& node, const Mat4& place) {
    const auto& source = itemOf(model.meshes, node.mesh, "mesh");
    Mesh mesh;
    mesh.name = nameOf(model, node);
    // Primitives that share their points are common: those are read once.
    struct Known {
        // Points into the model, which outlives this list. Equal attributes mean the same
        // accessors, and so the same points.
        const std::map<std::string, int>* attributes;
        std::uint32_t base, count;
    };
    std::vector<Known> known;
    for (const auto& primitive : source.primitives) {
        auto found = std::find_if(known.begin(), known.end(),
                                  [&](const Known& other) { return *other.attributes == primitive.attributes; });
        if (found == known.end()) {
            const auto base = std::uint32_t(mesh.points.size());
            appendPoints(model, primitive, mesh);
            // Uses the iterator that insert returns, as growing the vector may have moved its
            // entries.
            found = known.insert(found, {&primitive.attributes, base, std::uint32_t(mesh.points.size()) - base});
        }
        appendCorners(model, primitive, found->base, found->count, mesh);
    }
    // In glTF the joints alone place a mesh with a skin, so the place of its node is left out on
    // purpose.
    if (node.skin >= 0) {
        mesh.skeleton = readSkeleton(model, itemOf(model.skins, node.skin, "skin"));
        for (const auto& joints : mesh.joints)
            for (std::uint8_t joint : joints)
                if (joint >= mesh.skeleton.size()) throw std::runtime_error("glTF: a point follows a missing joint");
    } else if (place != Mat4(1)) {
        Mat4 placed = turnedOver(place);
        // Normals need the inverse transpose to stay upright on a surface that is scaled unevenly:
        // where x is stretched by 2, a normal's x has to shrink to half.
        glm::mat3 forNormals = glm::transpose(glm::inverse(glm::mat3(placed)));
        for (Vec3& point : mesh.points) point = Vec3(placed * Vec4(point, 1));
        for (Vec3& normal : mesh.normals) normal = normalized(forNormals * normal);
    }
    mesh.measure();
    return mesh;
}

// Nodes that stand in several places could multiply without end.
void checkTree(const Model& model) {
    std::vector<bool> isInside(model.nodes.size());
    for (const auto& node : model.nodes)
        for (int child : node.children) {
            // Called only for its check, so that the mark below stays inside the list.
            itemOf(model.nodes, child, "node");
            // If each node of a chain named the next one twice, ten steps would already lead to
            // 1024 copies.
            if (isInside[std::size_t(child)]) throw std::runtime_error("glTF: a node stands in two places");
            isInside[std::size_t(child)] = true;
        }
}

void readNode(const Model& model, int index, std::string_view name, const Mat4& above, int depth,
              std::vector<Mesh>& meshes) {
    constexpr int deepest = 64;  // a node inside itself would never end
    // checkTree lets a ring of nodes pass, as each of them has just one parent; this is what ends
    // the walk through it.
    if (depth > deepest) throw std::runtime_error("glTF: nodes stand too deep in each other");
    const auto& node = itemOf(model.nodes, index, "node");
    const Mat4 place = above * placeOf(node);
    // A node that does not fit the name is still walked through, since a wanted mesh may stand
    // below it and needs its place.
    if (node.mesh >= 0 && (name.empty() || nameOf(model, node) == name)) meshes.push_back(readMesh(model, node, place));
    for (int child : node.children) readNode(model, child, name, place, depth + 1, meshes);
}

Model readFile(std::string_view glb) {
    tinygltf::TinyGLTF loader;
    // Pictures inside are none of our business.
    loader.SetImageLoader([](auto...) { return true; }, nullptr);
    Model model;
    std::string errors, warnings;
    // The loader takes the size as an unsigned, so a larger file has to be refused before the cast
    // cuts its size short.
    const bool isRead =
        glb.size() < std::numeric_limits<unsigned>::max() &&
        loader.LoadBinaryFromMemory(&model, &errors, &warnings, reinterpret_cast<const unsigned char*>(glb.data()),
                                    unsigned(glb.size()));
    if (!isRead) throw std::runtime_error("glTF: " + (errors.empty() ? "the file is damaged" : errors));
    return model;
}

Clip::Track readTrack(const Model& model, const tinygltf::AnimationSampler& sampler, Clip::Track::What what) {
    const std::size_t parts = what == Clip::Track::What::rotation ? 4 : 3;
    Clip::Track track{.what = what, .jumps = sampler.interpolation == "STEP"};
    track.times = readValues(model, sampler.input, 1);
    const auto values = readValues(model, sampler.output, int(parts));
    // Curves bring their slopes before and after each value; straight lines between the values are near enough.
    const bool isCurve = sampler.interpolation == "CUBICSPLINE";
    // A curve stores slope, value, slope for each time. For a rotation that is 12 floats, of which
    // the value starts at 4, so the value at the second time begins at 16.
    const std::size_t step = isCurve ? parts * 3 : parts, first = isCurve ? parts : 0;
    // Makes sure of at least one time, so that readClips can ask for the last one, and of enough
    // values for the loop below.
    if (track.times.empty() || values.size() < track.times.size() * step || !std::ranges::is_sorted(track.times))
        throw std::runtime_error("glTF: an animation without its values");
    for (std::size_t i = 0; i < track.times.size(); ++i) {
        const float* v = &values[i * step + first];
        // Rotations are mirrored as turnedOver does it: y and z of the quaternion change sign, x
        // and w stay. Scales have no direction and stay as they are.
        track.values.push_back(what == Clip::Track::What::rotation ? Vec4(v[0], -v[1], -v[2], v[3])
                               : what == Clip::Track::What::scale  ? Vec4(v[0], v[1], v[2], 0)
                                                                   : Vec4(turnedPoint(v), 0));
    }
    return track;
}

}

std::vector<Clip> readClips(std::string_view glb) {
    const Model model = readFile(glb);
    std::vector<Clip> clips;
    for (const auto& animation : model.animations) {
        Clip clip{.name = animation.name};
        for (const auto& channel : animation.channels) {
            using What = Clip::Track::What;
            const auto what = channel.target_path == "translation" ? What::position
                              : channel.target_path == "rotation"  ? What::rotation
                                                                   : What::scale;
            if (what == What::scale && channel.target_path != "scale") continue;  // changes of a mesh's shape
            clip.tracks.push_back(readTrack(model, itemOf(animation.samplers, channel.sampler, "sampler"), what));
            // Tracks know their node by name, the same one that readSkeleton gives to a joint.
            clip.tracks.back().node = itemOf(model.nodes, channel.target_node, "node").name;
            // Times are sorted, so the last is the largest, and the clip lasts as long as its
            // longest track.
            clip.length = std::max(clip.length, clip.tracks.back().times.back());
        }
        clips.push_back(std::move(clip));
    }
    return clips;
}

std::vector<Mesh> readMeshes(std::string_view glb, std::string_view name) {
    const Model model = readFile(glb);
    std::vector<Mesh> meshes;
    meshes.reserve(model.nodes.size());
    // A file without scenes gives no meshes and is no mistake.
    if (model.scenes.empty()) return meshes;
    checkTree(model);
    // A file that names no default scene has -1 here, and its first scene is taken.
    for (int root : itemOf(model.scenes, std::max(model.defaultScene, 0), "scene").nodes)
        readNode(model, root, name, Mat4(1), 0, meshes);
    return meshes;
}

}
