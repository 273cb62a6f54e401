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

    // Gives the next hole after the one that was last finished on this device. It goes through all holes of all courses
    // and then starts again. None without a course.
    static std::optional<HoleToPlay> next(engine::World& world, const GlobalGameData& gameData);
    static std::string nameOfCourse(const GlobalGameData& gameData, const std::string& courseAsset);
    void choose() const;  // sets the hole for the mode that loads next
    // Saves the hole as finished.
    void remember(engine::World& world) const;
};

}
