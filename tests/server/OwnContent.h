#pragma once
#include <filesystem>

#include "engine/files/Folder.h"

namespace Game {

// The game's own content, but for these files of it, such as "events/battles.json"; in a new folder below this one.
inline std::string contentWith(const Folder& disk, const std::map<std::string, std::string>& files) {
    namespace fs = std::filesystem;
    const fs::path content = disk.at("own-content");
    for (auto& each : fs::recursive_directory_iterator("content")) {
        const fs::path there = content / fs::relative(each.path(), "content");
        if (each.is_directory())
            fs::create_directories(there);
        else if (!files.contains(fs::relative(each.path(), "content").string()))
            fs::create_symlink(fs::absolute(each.path()), there);
    }
    for (auto& [file, text] : files) Folder(content).write(file, text);
    return content.string();
}

}
