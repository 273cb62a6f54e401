/*
 * Makes scene objects from blueprints by path; an unknown path quietly gives none, while an
 * exception on loading is logged and gives none too.
 */
#include "physics/course/CourseParts.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/log/Log.h"

namespace Game {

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

}
