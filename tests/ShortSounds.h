#pragma once
#include <filesystem>

namespace Game {

// Content in which each sound is a click, made in that folder: to read the real ones takes a third of each start. To be
// named before all other content.
std::filesystem::path shortSounds(const std::filesystem::path& folder);

}
