#pragma once
#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The course whose holes lie in that folder of the content, such as "heron"; none when nobody knows of it.
inline std::shared_ptr<const CourseConfigItem> courseOfAsset(const GlobalGameData& gameData, const std::string& asset) {
    for (auto& [id, course] : gameData.courseConfig)
        if (course->asset == asset) return course;
    return nullptr;
}

// In the game data that is in use; there is none before the login, and in previews.
inline std::shared_ptr<const CourseConfigItem> courseOfAsset(const std::string& asset) {
    const auto* services = ServiceLocator::instance();
    const auto gameData = services && services->hasService<GameDataServiceApi>()
                              ? services->getService<GameDataServiceApi>().getCachedGlobalGameData()
                              : nullptr;
    return gameData ? courseOfAsset(*gameData, asset) : nullptr;
}

}
