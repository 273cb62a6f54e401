/*
 * Fills a new folder with links named after the game's .ogg files, which all lead to one click. A
 * folder that exists is returned as it is, and while a RealSounds lives a new one stays empty.
 */
#include "ShortSounds.h"

namespace Game {

std::filesystem::path shortSounds(const std::filesystem::path& folder) {
    namespace fs = std::filesystem;
    if (fs::exists(folder)) return folder;
    fs::create_directories(folder);
    if (RealSounds::areWanted) return folder;
    // Absolute, since a relative target would be looked up from the folder of the link.
    const fs::path sounds = fs::absolute("build/content/sounds");
    for (const fs::path& source : {sounds, fs::absolute("content/sounds")})
        for (auto& kind : fs::directory_iterator(source)) {
            if (!kind.is_directory()) continue;
            const fs::path made = folder / "sounds" / kind.path().filename();
            fs::create_directories(made);
            for (auto& file : fs::directory_iterator(kind)) {
                const fs::path sound = made / file.path().filename();  // a recording may have the name of a made one
                if (sound.extension() == ".ogg" && !fs::exists(sound))
                    fs::create_symlink(sounds / "interface/press.ogg", sound);
            }
        }
    return folder;
}

}
