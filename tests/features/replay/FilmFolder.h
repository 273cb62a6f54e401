#pragma once
#include "SetVariable.h"
#include "engine/files/Folder.h"

namespace Game {

// While a FilmFolder lives, the player's films go here, and not to whoever runs the tests.
struct FilmFolder {
    explicit FilmFolder(const std::filesystem::path& home)
        : films(home / "Films"), player("HOME", home), settings("XDG_CONFIG_HOME", home) {
        engine::Folder(home).write("user-dirs.dirs", "XDG_VIDEOS_DIR=\"$HOME/Films\"\n");
    }
    const std::filesystem::path films;

private:
    const SetVariable player, settings;
};

}
