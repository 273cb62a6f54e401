/*
 * Gives the world a loader that turns a path into a CollisionMesh. It tries the whole path as a
 * file, then the part before the last slash as a file and the rest as the name of a mesh in it;
 * when neither leads to a mesh it logs an error and returns null. Both tries share an entry for
 * one file, which a posted job empties.
 */
#include "engine/files/Content.h"
#include "engine/log/Log.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/picture/Mesh.h"
#include "engine/world/World.h"

namespace engine {

namespace {

// The meshes of the file read last: a hole takes a dozen colliders from one.
struct LastMeshFile {
    std::string path;
    std::vector<Mesh> meshes;
};

const std::vector<Mesh>* openMeshFile(World& world, const std::string& path) {
    auto& last = world.part<LastMeshFile>();
    if (last.path == path) return &last.meshes;
    auto data = world.part<Content>().read("meshes/" + path + ".glb");
    // The entry stays as it was, so after a miss on "flag/rope" the second try can still find
    // flag.glb in memory.
    if (!data) return nullptr;
    last = {path, readMeshes(*data)};
    world.post([&last] { last = {}; });
    return &last.meshes;
}

}

// "flag/pole" is the one mesh of flag/pole.glb, or the mesh "pole" of flag.glb.
CollisionMeshes::CollisionMeshes(World& world) {
    load = [&world](const std::string& path, bool isConvex) -> std::shared_ptr<const CollisionMesh> {
        const Mesh* found = nullptr;
        if (const auto* meshes = openMeshFile(world, path)) {
            // A file that opens but holds no mesh ends the search: the part before the slash is
            // not tried then.
            if (!meshes->empty()) found = &meshes->front();
        } else if (const auto slash = path.rfind('/'); slash != std::string::npos) {
            const std::string name = path.substr(slash + 1);
            if (const auto* file = openMeshFile(world, path.substr(0, slash)))
                for (const Mesh& mesh : *file)
                    if (mesh.name == name) found = &mesh;
        }
        if (!found) {
            logError("no mesh \"" + path + "\" for a collider");
            return nullptr;
        }
        return std::make_shared<CollisionMesh>(found->points, found->corners, found->normals, isConvex);
    };
}

}
