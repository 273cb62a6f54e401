#pragma once
#include <filesystem>

#include "engine/files/Folder.h"

// Makes a folder below this one with what a server needs of the holes to judge shots and to know their ground. The
// server finds nothing there to pack, which would take a quarter of a start, and nothing to offer: the clients of a
// test have all content themselves.
inline std::string holesOnly(const engine::Folder& disk) {
    namespace fs = std::filesystem;
    const fs::path made = disk.at("holes-only");
    fs::create_directories(made);
    std::error_code isThere;
    for (const char* folder : {"courses", "made", "meshes"})
        fs::create_directory_symlink(fs::absolute("build/content") / folder, made / folder, isThere);
    return made.string();
}
