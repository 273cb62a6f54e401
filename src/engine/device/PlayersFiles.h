#pragma once
#include <filesystem>

namespace engine {

// The player's own folder for films, as the desktop names it.
std::filesystem::path filmFolderOfPlayer();
// Shows a file with the program that the player has for its kind. False when there is none, or no display.
bool openForPlayer(const std::filesystem::path& file);

}
