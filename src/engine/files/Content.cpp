#include "engine/files/Content.h"

#include "engine/files/Folder.h"
#include "engine/world/World.h"

namespace engine {

std::optional<std::string> ContentFolder::read(std::string_view path) const { return Folder(root).read(path); }
bool ContentFolder::exists(std::string_view path) const { return Folder(root).exists(path); }

Content::Content(World& world) {
    auto& folders = world.settings().contentFolders;
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder) add(std::make_shared<ContentFolder>(*folder));
}

std::optional<std::string> Content::read(std::string_view path) const {
    for (auto source = sources.rbegin(); source != sources.rend(); ++source)
        if (auto content = (*source)->read(path)) return content;
    return std::nullopt;
}

bool Content::exists(std::string_view path) const {
    return std::ranges::any_of(sources, [path](auto& source) { return source->exists(path); });
}

}
