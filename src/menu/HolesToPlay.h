#pragma once
#include "models/GlobalGameData.h"

namespace engine {
class World;
}

namespace Game {

// A hole that anybody may play at any time.
struct HoleToPlay {
    std::string courseAsset, courseName;
    int hole = 0, par = 0;

    // Of all holes of all courses, the one after that which was last played to its end on this device; at the end it begins anew.
    // None without a course.
    static std::optional<HoleToPlay> next(engine::World& world, const GlobalGameData& gameData);
    static std::string nameOfCourse(const GlobalGameData& gameData, const std::string& courseAsset);
    void choose() const;                        // for the mode that loads next
    void remember(engine::World& world) const;  // as played to its end
};

}
