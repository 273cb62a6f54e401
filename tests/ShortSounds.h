#pragma once
#include <filesystem>

namespace Game {

// Content in which music and nature last a second, made in that folder: to read the real ones takes a third of each
// start. To be named before all other content.
std::filesystem::path shortSounds(const std::filesystem::path& folder);

}
