#pragma once
#include <cstdlib>
#include <optional>

#include "engine/files/Folder.h"

namespace Game {

// While a FilmFolder lives, the player's films go here, and not to whoever runs the tests.
struct FilmFolder {
    explicit FilmFolder(const std::filesystem::path& home) : films(home / "Films") {
        if (const char* now = std::getenv(setting)) before = now;
        engine::Folder(home).write("user-dirs.dirs", "XDG_VIDEOS_DIR=\"" + films.string() + "\"\n");
        setenv(setting, home.c_str(), 1);
    }
    ~FilmFolder() { before ? setenv(setting, before->c_str(), 1) : unsetenv(setting); }
    FilmFolder& operator=(FilmFolder&&) = delete;

    const std::filesystem::path films;

private:
    static constexpr const char* setting = "XDG_CONFIG_HOME";
    std::optional<std::string> before;
};

}
