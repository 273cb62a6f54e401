#include "ShortSounds.h"

namespace Game {

std::filesystem::path shortSounds(const std::filesystem::path& folder) {
    namespace fs = std::filesystem;
    if (fs::exists(folder)) return folder;
    const fs::path sounds = fs::absolute("build/content/sounds");
    for (const char* kind : {"music", "nature"}) {
        fs::create_directories(folder / "sounds" / kind);
        for (auto& file : fs::directory_iterator(sounds / kind))
            fs::create_symlink(sounds / "crowd/cheer.ogg", folder / "sounds" / kind / file.path().filename());
    }
    return folder;
}

}
