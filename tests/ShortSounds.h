#pragma once
#include <filesystem>

namespace Game {

// Makes content in that folder in which each sound is a click, since reading the real ones takes a third of each start.
// It has to be named before all other content.
std::filesystem::path shortSounds(const std::filesystem::path& folder);

// While a RealSounds lives, games start with the real sounds, for tests that listen to them.
struct RealSounds {
    RealSounds() { areWanted = true; }
    ~RealSounds() { areWanted = false; }
    static inline bool areWanted = false;
};

}
