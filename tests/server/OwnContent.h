#pragma once
#include <filesystem>

#include "engine/files/Folder.h"

namespace Game {

// The game's own content, but for one file of it, such as "events/battles.json"; in a new folder below this one.
inline std::string contentWith(const Folder& disk, const std::filesystem::path& file, const std::string& text) {
    namespace fs = std::filesystem;
    const fs::path content = disk.at("content-" + file.stem().string());
    for (const fs::path& folder : {fs::path(), file.parent_path()}) {
        fs::create_directories(content / folder);
        for (auto& each : fs::directory_iterator("content" / folder))
            if (const fs::path there = content / folder / each.path().filename();
                !fs::exists(there) && each.path().filename() != (folder.empty() ? file.parent_path() : file.filename()))
                fs::create_symlink(fs::absolute(each.path()), there);
    }
    Folder(content).write(file.string(), text);
    return content.string();
}

}
