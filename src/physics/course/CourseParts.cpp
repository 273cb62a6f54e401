#include "physics/course/CourseParts.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"
#include "physics/course/HoleBuilder.h"

namespace Game {

void CourseParts::leaveBreadcrumb(const std::string& text) {
    if (auto& leave = current().breadcrumb)
        leave(text);
    else
        log(LogLevel::Info, "BreadCrumb: " + text);
}

std::string CourseAssets::constructAssetPath(bool, const std::string& burntInPath, const std::string&) const {
    return burntInPath;
}
Node* CourseAssets::instantiateBlueprint(const std::string& path) {
    // "Blueprints/Courses/whisper/Hole03"
    constexpr std::string_view courses = "Blueprints/Courses/", holeWord = "/Hole";
    const auto name = path.rfind(holeWord);
    if (!path.starts_with(courses) || name == std::string::npos || name < courses.size()) return nullptr;
    const std::string number = path.substr(name + holeWord.size());
    if (number.size() != 2 || !std::isdigit(number[0]) || !std::isdigit(number[1])) return nullptr;
    return buildHole(path.substr(courses.size(), name - courses.size()), std::stoi(number));
}
void CourseAssets::loadAsync(const std::string& path, std::function<void(Node*)> complete) {
    complete(instantiateBlueprint(path));
}
Promise<> CourseAssets::downloadBundlesForAssets(const std::vector<std::string>&) { return Promise<>::resolved(); }

}
