#pragma once
#include "core/text/Translation.h"
#include "models/GlobalGameData.h"

namespace Game {

// Gives the courses their names in the player's language. A course that has no such text keeps the server's name.
inline void nameCourses(const GlobalGameData& gameData) {
    for (auto& [id, course] : gameData.courseConfig) {
        const std::string name = translate("courseName", id), before = std::exchange(course->metadata.name, name);
        if (name == "courseName." + id) course->metadata.name = before;
        if (before.empty() || course->metadata.name == before) continue;
        for (auto& [number, tour] : gameData.h2hConfig)  // their regions contain the courses' names
            if (const std::size_t at = tour->metadata.region.find(before); at != before.npos)
                tour->metadata.region.replace(at, before.size(), name);
    }
}

}
