#pragma once
#include <string>
#include <string_view>

#include "engine/files/Folder.h"
#include "engine/files/ZipFile.h"
#include "engine/net/Http.h"

namespace Game {

// Pictures that players send, such as a photo of themselves. Pages keep them as text and serve them by their names.
bool canBeShown(std::string_view bytes);                            // a PNG that is not too large
std::string nameOfPicture(std::string_view path);                   // "/images/clubs/club-7.png" is "club-7"
engine::HttpResponse answerWithPicture(const std::string& base64);  // there is none without text

// A file of this folder that a client asks for by its name, and nothing outside of the folder.
inline engine::HttpResponse servedFile(const engine::Folder& folder, std::string_view name) {
    name = name.substr(0, name.find('?'));
    auto file = engine::isPathInside(name) ? folder.read(name) : std::nullopt;
    return file ? engine::HttpResponse{.status = 200, .body = std::move(*file)} : engine::HttpResponse{.status = 404};
}

}
