#pragma once
#include <filesystem>
#include <string>
#include <vector>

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
