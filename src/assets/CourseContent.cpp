/*
 * Gives the course code its assets through the asset manager, and builds the shapes of a hole
 * ahead of its use. connectCourses() installs both: an adapter that passes course requests on to
 * the manager, and a preparer that reads and builds meshes for a path. The preparer's result is a
 * second function, which puts the finished shapes into a part of the world. The mesh and plant
 * loaders are wrapped so that they look there first.
 */
#include "assets/CourseContent.h"

#include "assets/GameAssetManager.h"
#include "core/AssetUtil.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/picture/Mesh.h"
#include "physics/course/CourseParts.h"
#include "physics/course/LoadHoleManager.h"
#include "physics/course/PlantColliders.h"

namespace Game {

namespace {

// For "Blueprints/Courses/heron/Hole03" the plants are in "courses/heron/hole-03", and the ground is in
// "courses/heron/hole-03-solid".
std::string meshFileOfHole(const std::string& path) {
    // In "Blueprints/Courses/heron/Hole03" the prefix has 19 characters and "/Hole" is found at
    // 24, so characters 19 to 23 give "heron" and the rest from 29 gives "03". In
    // "Blueprints/Courses/Hole03" the word is found at 18, inside the prefix; without the size
    // check the subtraction would wrap around. Such paths give an empty string, which
    // prepareHole() takes as "not a hole".
    constexpr std::string_view courses = "Blueprints/Courses/", holeWord = "/Hole";
    auto word = path.rfind(holeWord);
    if (!path.starts_with(courses) || word == path.npos || word < courses.size()) return {};
    return "courses/" + path.substr(courses.size(), word - courses.size()) + "/hole-" +
           path.substr(word + holeWord.size());
}

// The course code can hold this object longer than the manager lives, so methods that use
// `manager` test it first and give a harmless answer or a rejected promise.
class ManagedCourseAssets final : public CourseAssets {
public:
    explicit ManagedCourseAssets(AssetManager& manager) : manager(&manager) {}

    std::string constructAssetPath(bool bypass, const std::string& path, const std::string& ext) const override {
        return manager ? manager->constructAssetPath(bypass, path, ext) : path;
    }
    Node* instantiateBlueprint(const std::string& path) override {
        return manager ? manager->instantiateBlueprint(path) : nullptr;
    }
    void loadAsync(const std::string& path, std::function<void(Node*)> complete) override {
        if (!manager) return complete(nullptr);
        // A failed load is turned into an empty node, so `complete` is called with null and needs
        // no error path of its own.
        manager->instantiateBlueprintAsync(path)
            .catchError(detached([](const Failure&) { return Ref<Node>(); }))
            .then(manager.get(), [complete = std::move(complete)](const Ref<Node>& node) { complete(node.get()); });
    }
    Promise<> downloadBundlesForAssets(const std::vector<std::string>& assetPaths) override {
        if (!manager) return Promise<>::rejected(DownloadAbortedException("The game ends"));
        // The empty step drops the download's result, since the interface promises only
        // completion.
        return manager->downloads().downloadBundlesForAssets(assetPaths).then(detached([] {}));
    }
    void downloadBundlesFailed(const Failure& failure) override { GameAssetManager::downloadBundlesFailed(failure); }
    void unloadUnusedStreamedAssetCache() override {
        if (manager) manager->unloadUnusedStreamedAssetCache();
    }
    void cleanupAssets(const std::string& location, bool unloadUnusedAssets, bool garbageCollect) override {
        using namespace AssetUtil;
        AssetUtil::cleanupAssets(location, unloadUnusedAssets ? Unload::UnusedAssets : Unload::Nothing,
                                 garbageCollect ? Collect::Garbage : Collect::Nothing);
    }

private:
    Ref<AssetManager> manager;
};

// The shapes of a hole that were built on other threads. They wait here until the hole takes them. Code that loads a
// shape looks here before it looks at the files. This is a part of the world, so that it is only added once, however
// often the game restarts.
struct PreparedMeshes {
    explicit PreparedMeshes(World& world);

    struct Hole {
        std::map<std::string, std::shared_ptr<const CollisionMesh>> meshes;
        std::map<std::string, std::shared_ptr<const Mesh>> plants;
    } hole;
};

PreparedMeshes::PreparedMeshes(World& world) {
    auto& files = world.part<CollisionMeshes>();
    // The former loader is kept in `read` and still serves whatever was not prepared. Convex
    // requests always go to it, because prepareHole() builds its meshes as not convex.
    files.load = [this, read = files.load](const std::string& path, bool isConvex) {
        auto found = hole.meshes.find(path);
        return found == hole.meshes.end() || isConvex ? read(path, isConvex) : found->second;
    };
    auto& plants = world.part<PlantFiles>();
    plants.load = [this, read = plants.load](const std::string& path) {
        auto found = hole.plants.find(path);
        return found == hole.plants.end() ? read(path) : found->second;
    };
}

// The slow part, reading and building, happens in this call. The returned function only hands the
// result over. Null means that nothing was prepared, because the path is no hole or has no
// "-solid" file; the shapes then come from the files as usual.
std::function<void()> prepareHole(World& world, const std::string& path) {
    const std::string hole = meshFileOfHole(path), file = hole + "-solid";
    const auto& content = world.part<Content>();
    auto data = hole.empty() ? std::nullopt : content.read("meshes/" + file + ".glb");
    if (!data) return nullptr;
    PreparedMeshes::Hole prepared;
    prepared.plants[hole] = PlantFiles::read(content, hole);
    // The key is the file and the mesh name, such as "courses/heron/hole-03-solid/" followed by
    // the name. It must equal the path that the mesh loader is asked for, or the prepared shape is
    // missed.
    for (const Mesh& mesh : readMeshes(*data))
        prepared.meshes[file + "/" + mesh.name] =
            std::make_shared<CollisionMesh>(mesh.points, mesh.corners, mesh.normals, false);
    return [&world, prepared = std::move(prepared)] {
        world.part<PreparedMeshes>().hole = prepared;
        world.post([&world] { world.part<PreparedMeshes>().hole = {}; });  // by then the hole has taken them
    };
}

}

void connectCourses(AssetManager& manager) {
    World& world = manager.world();
    manager.preparers.push_back([&world](const std::string& path) { return prepareHole(world, path); });
    CourseParts::current().assets = std::make_shared<ManagedCourseAssets>(manager);
    // The reference is tested at each call, because this function stays in the world and may be
    // called after the manager is gone.
    world.part<HoleRelease>().bring = [manager = Ref<AssetManager>(&manager)](int manifestId) {
        if (!manager) return Promise<>::rejected(DownloadAbortedException("The game ends"));
        return manager->useRelease(manifestId);
    };
}
}
