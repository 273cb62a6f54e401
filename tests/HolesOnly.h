#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/files/Folder.h"

// What the tools have made of a hole of this course, as paths below build/content. Their notes in made/ are no part of it.
inline std::vector<std::string> filesOfHole(std::string_view course, int number) {
    const std::string digits = (number < 10 ? "0" : "") + std::to_string(number);
    std::vector<std::string> files;
    for (auto& file : std::filesystem::recursive_directory_iterator("build/content")) {
        const std::string path = file.path().lexically_relative("build/content").string();
        const bool isOfHole = path.find("hole-" + digits) != path.npos || path.find("Hole" + digits) != path.npos;
        if (file.is_regular_file() && isOfHole && path.find(course) != path.npos && !path.starts_with("made/"))
            files.push_back(path);
    }
    return files;
}

// Makes a folder below this one with what a server needs of the holes to judge shots and to know their ground. The
// server finds nothing there to pack, which would take a quarter of a start, and nothing to offer: the clients of a
// test have all content themselves.
inline std::string holesOnly(const engine::Folder& disk) {
    namespace fs = std::filesystem;
    const fs::path made = disk.at("holes-only");
    fs::create_directories(made);
    std::error_code isThere;
    for (const char* folder : {"courses", "meshes"})
        fs::create_directory_symlink(fs::absolute("build/content") / folder, made / folder, isThere);
    return made.string();
}
