#pragma once
#include <filesystem>

#include "engine/async/Promise.h"

namespace engine {

class World;

// The player's own folder for films, as the desktop names it.
std::filesystem::path filmFolderOfPlayer();
// Shows a file with the program that the player has for its kind. False when there is none, or no display.
bool openForPlayer(const std::filesystem::path& file);

// The player's own pictures (`world.part<PictureGallery>()`). The program says how they choose one on this device.
struct PictureGallery {
    using Choice = Promise<std::filesystem::path>;  // empty when the player gave up
    std::function<Choice()> choose = [] { return Choice::rejected(std::runtime_error("no pictures on this device")); };
};

// The desktop's own window for files; rejected where there is none.
PictureGallery::Choice choosePictureOnDesktop(World& world, const std::string& title);

}
