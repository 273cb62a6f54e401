#pragma once
#include "core/services/ServiceLocator.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The course whose holes are in this folder of the content, such as "heron". None if no course is known for it.
inline std::shared_ptr<const CourseConfigItem> courseOfAsset(const GlobalGameData& gameData, const std::string& asset) {
    for (auto& [id, course] : gameData.courseConfig)
        if (course->asset == asset) return course;
    return nullptr;
}

// The same with the current game data. None before the login and in previews, where there is no game data.
inline std::shared_ptr<const CourseConfigItem> courseOfAsset(const std::string& asset) {
    const auto* service = serviceIfAny<GameDataServiceApi>();
    const auto gameData = service ? service->getCachedGlobalGameData() : nullptr;
    return gameData ? courseOfAsset(*gameData, asset) : nullptr;
}

}
