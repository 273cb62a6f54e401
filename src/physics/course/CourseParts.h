#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "engine/world/Component.h"
#include "engine/world/World.h"

// Interfaces to what a hole uses but does not own: flag, shadows, cameras, and the loading of content. Other classes
// implement them; any may be missing.
namespace engine {
class Camera;
class CameraBrain;
}

namespace Game {

using namespace engine;

class Ball;
class Hole;

struct FlagApi {
    virtual ~FlagApi() = default;
    virtual void placeAtPin(Node& pin) = 0;
    virtual void updateMaterialsForHole(const Hole& hole) = 0;
    virtual Routine setFlagTexture(std::string courseName) = 0;
};

struct HoleShadowsApi {
    virtual ~HoleShadowsApi() = default;
    virtual void initializeForHole() = 0;
    virtual void cleanupForHole() = 0;
    virtual void Reset() = 0;
};

struct HoleCameraApi {
    virtual ~HoleCameraApi() = default;
    virtual void resetPreviousCamera() = 0;
    virtual Node* currentCamera() const = 0;             // none without a sequence
    virtual Ball* ballInView() const = 0;                // that of the sequence
    virtual bool isInView(const Vec3& place) const = 0;  // false without a sequence
    // What virtual cameras are seen through, when there are any.
    virtual CameraBrain* brain() const { return nullptr; }
    virtual engine::Camera* brainsCamera() const { return nullptr; }
};

// Loads scene objects by their path. The asset manager replaces this class; until then objects come from the content
// folders.
class CourseAssets {
public:
    virtual ~CourseAssets() = default;
    virtual std::string constructAssetPath([[maybe_unused]] bool bypassAssetBundles, const std::string& burntInPath,
                                           [[maybe_unused]] const std::string& ext) const {
        return burntInPath;
    }
    // A new instance in the scene, or none. Reports what went wrong.
    virtual Node* instantiateBlueprint(const std::string& path);
    // Calls back with the instance or none, at once or in a later frame.
    virtual void loadAsync(const std::string& path, std::function<void(Node*)> complete) {
        complete(instantiateBlueprint(path));
    }
    virtual Promise<> downloadBundlesForAssets(const std::vector<std::string>&) { return Promise<>::resolved(); }
    virtual void downloadBundlesFailed(const Failure&) {}  // shows the player what is wrong; not for aborted downloads
    virtual void unloadUnusedStreamedAssetCache() {}
    virtual void cleanupAssets([[maybe_unused]] const std::string& location, [[maybe_unused]] bool unloadUnusedAssets,
                               [[maybe_unused]] bool garbageCollect) {}
};

// A part of the world: each class that implements one of these interfaces puts itself here.
struct CourseParts {
    Ref<HoleShadowsApi> shadows;
    Ref<HoleCameraApi> cameras;
    std::shared_ptr<CourseAssets> assets = std::make_shared<CourseAssets>();

    static CourseParts& current() { return World::current().part<CourseParts>(); }
};

}
