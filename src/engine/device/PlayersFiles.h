#pragma once
#include <filesystem>

namespace engine {

// The player's own folder for films, as his desktop has it.
std::filesystem::path filmFolderOfPlayer();
// Shows a file with the program that he has for its kind. False when there is none, or no display.
bool openForPlayer(const std::filesystem::path& file);

}
