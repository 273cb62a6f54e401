#pragma once
#include <filesystem>

namespace Game {

// Content in which each sound is a click, made in that folder: to read the real ones takes a third of each start. To be
// named before all other content.
std::filesystem::path shortSounds(const std::filesystem::path& folder);

// While one lives, games start with the real ones: for who listens.
struct RealSounds {
    RealSounds() { areWanted = true; }
    ~RealSounds() { areWanted = false; }
    static inline bool areWanted = false;
};

}
