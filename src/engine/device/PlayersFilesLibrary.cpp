/*
 * Finds the player's film folder from the environment and the desktop's settings file, and opens
 * files with the player's own programs through SDL.
 */
#include <SDL2/SDL.h>

#include <fstream>

#include "engine/device/PlayersFiles.h"
#include "engine/picture/GraphicsDevice.h"

namespace engine {

// Desktops write it down: XDG_VIDEOS_DIR="$HOME/Films"
std::filesystem::path filmFolderOfPlayer() {
    const char *settings = std::getenv("XDG_CONFIG_HOME"), *home = std::getenv("HOME");
    if (!home) return std::filesystem::temp_directory_path();
    // An empty XDG_CONFIG_HOME counts as unset.
    const std::filesystem::path folder = settings && *settings ? settings : std::filesystem::path(home) / ".config";
    std::ifstream file(folder / "user-dirs.dirs");
    constexpr std::string_view name = "XDG_VIDEOS_DIR=\"", inHome = "$HOME/";
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(name) || !line.ends_with('"')) continue;
        // Cuts off the name and the closing quote: the 28 characters of the example above, less 16
        // and 1, leave the 11 of $HOME/Films. Without "$HOME/" in front, the value is taken as a
        // path by itself.
        const std::string value = line.substr(name.size(), line.size() - name.size() - 1);
        return value.starts_with(inHome) ? std::filesystem::path(home) / value.substr(inHome.size())
                                         : std::filesystem::path(value);
    }
    return std::filesystem::path(home) / "Videos";
}

bool openForPlayer(const std::filesystem::path& file) {
    return GraphicsDevice::hasDisplay() && SDL_OpenURL(("file://" + file.string()).c_str()) == 0;
}

}
