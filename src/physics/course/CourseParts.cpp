#include "physics/course/CourseParts.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace Game {

std::string CourseAssets::constructAssetPath(bool, const std::string& burntInPath, const std::string&) const {
    return burntInPath;
}
Node* CourseAssets::instantiateBlueprint(const std::string& path) {
    auto& blueprints = World::current().part<Blueprints>();
    if (!blueprints.exists(path)) return nullptr;
    try {
        return &blueprints.load(path)->instantiate();
    } catch (const std::exception& error) {
        logError(error.what());
        return nullptr;
    }
}

void CourseAssets::loadAsync(const std::string& path, std::function<void(Node*)> complete) {
    complete(instantiateBlueprint(path));
}
Promise<> CourseAssets::downloadBundlesForAssets(const std::vector<std::string>&) { return Promise<>::resolved(); }

}
