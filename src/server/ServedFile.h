#pragma once
#include "engine/files/Folder.h"
#include "engine/files/ZipFile.h"
#include "engine/net/Http.h"

namespace Game {

// A file of this folder that a client asks for by its name, and nothing outside of the folder.
inline engine::HttpResponse servedFile(const engine::Folder& folder, std::string_view name) {
    name = name.substr(0, name.find('?'));
    auto file = engine::isPathInside(name) ? folder.read(name) : std::nullopt;
    return file ? engine::HttpResponse{.status = 200, .body = std::move(*file)} : engine::HttpResponse{.status = 404};
}

}
