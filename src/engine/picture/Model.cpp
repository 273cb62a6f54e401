/*
 * Looks up models by path, reads their meshes from game files or the built-in shapes, and copies a
 * mesh to the graphics device when it is about to be drawn. `find` goes through a map that
 * remembers failures as well as models, and `load` does the reading. A model stays plain data
 * until `geometry` is first called. After that, the `isOld` flag decides whether its buffers are
 * written again.
 */
#include "engine/picture/Model.h"

#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"
#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// The byte offsets in `geometry` follow this layout: point 0, normal 12, coordinates 24, second
// ones 32, color 40, joints 44, weights 48. Move a field here and its offset there must move too.
struct ModelPoint {
    Vec3 point, normal;
    Vec2 coordinates, secondCoordinates;
    std::uint8_t color[4], joints[4], weights[4];
};

// Rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128.
std::uint8_t asByte(float value) { return std::uint8_t(glm::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); }

// "flag/all/pole" into "flag/all" and "pole".
std::pair<std::string, std::string> split(const std::string& path) {
    auto slash = path.rfind('/');
    if (slash == path.npos) return {"", path};
    return {path.substr(0, slash), path.substr(slash + 1)};
}

}

const Geometry& Model::geometry(GraphicsDevice& device) const {
    if (!made) {
        points = device.buffer(GpuBuffer::Use::Vertices);
        corners = device.buffer(GpuBuffer::Use::Indices);
        made = device.geometry({{points,
                                 sizeof(ModelPoint),
                                 {{0, 3, 0},
                                  {1, 3, 12},
                                  {2, 2, 24},
                                  {3, 4, 40, VertexInput::UnsignedByte},
                                  {4, 4, 44, VertexInput::UnsignedByte, true},
                                  {5, 4, 48, VertexInput::UnsignedByte},
                                  {6, 2, 32}}}},
                               corners, Geometry::Index::Long);
        LoadedThing::isCalled(made.get(), mesh.name);
    }
    // The flag starts out true, so buffers just made are filled in the same call; later only
    // `changed` brings a new upload.
    if (!std::exchange(isOld, false)) return *made;
    // Kept between calls to save allocations. Old points remain in it after `resize`, so the loop
    // must set each field anew.
    thread_local std::vector<ModelPoint> all;
    all.resize(mesh.points.size());
    for (std::size_t i = 0; i < all.size(); ++i) {
        ModelPoint& to = all[i];
        // Stands in where the mesh has shorter lists than points: facing up, white, and held
        // wholly by joint 0.
        to = {mesh.points[i], Vec3(0, 1, 0), Vec2(0), Vec2(0), {255, 255, 255, 255}, {0, 0, 0, 0}, {255, 0, 0, 0}};
        if (i < mesh.normals.size()) to.normal = mesh.normals[i];
        if (i < mesh.coordinates.size()) to.coordinates = mesh.coordinates[i];
        if (i < mesh.secondCoordinates.size()) to.secondCoordinates = mesh.secondCoordinates[i];
        for (int part = 0; part < 4; ++part) {
            if (i < mesh.colors.size()) to.color[part] = asByte(mesh.colors[i][part]);
            if (i < mesh.joints.size()) to.joints[part] = mesh.joints[i][std::size_t(part)];
            if (i < mesh.weights.size()) to.weights[part] = asByte(mesh.weights[i][part]);
        }
    }
    points->write(all);
    corners->write(mesh.corners);
    return *made;
}

bool Models::exists(const std::string& path) const {
    auto [folder, name] = split(path);
    if (folder == "shapes") return !shapeMesh(name).corners.empty();
    auto& content = world.part<Content>();
    // For a part, only the file of its folder is looked for; whether that file holds a mesh of
    // this name shows when it is loaded.
    return content.exists("meshes/" + path + ".glb") ||
           (!folder.empty() && content.exists("meshes/" + folder + ".glb"));
}

ModelPointer Models::find(const std::string& path) {
    auto [at, isNew] = models.try_emplace(path);
    if (!isNew) return at->second;
    ModelPointer model;
    try {
        model = load(path);
        if (!model) tellContentMistake("meshes/" + path + ".glb: is missing");
    } catch (const std::exception& error) {
        tellContentMistake("meshes/" + path + ".glb: " + error.what());
    }
    // An empty result is stored too, so a bad path is neither read nor reported again until
    // `forget`.
    return models[path] = model;
}

ModelPointer Models::load(const std::string& path) const {
    auto [folder, name] = split(path);
    if (folder == "shapes") {
        Mesh shape = shapeMesh(name);
        return shape.corners.empty() ? nullptr : std::make_shared<Model>(std::move(shape));
    }
    auto& content = world.part<Content>();
    auto file = content.read("meshes/" + path + ".glb");
    // A file of the full path wins; only without one is the last piece of the path taken as a mesh
    // within the folder's file.
    const bool isPart = !file && !folder.empty();
    if (isPart) file = content.read("meshes/" + folder + ".glb");
    auto meshes = file ? readMeshes(*file, isPart ? name : "") : std::vector<Mesh>();
    return meshes.empty() ? nullptr : std::make_shared<Model>(std::move(meshes[0]));
}

}
