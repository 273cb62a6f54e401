/*
 * Looks up the game's content in a list of sources, where the first that has a file wins, and
 * keeps the register of types whose values name content. Content copies its list under the lock
 * and asks the sources after releasing it, so slow reads don't hold up other threads.
 * ContentFolder makes a Folder for each call and shares nothing that changes.
 */
#include "engine/files/Content.h"

#include "engine/describe/Type.h"
#include "engine/files/Folder.h"
#include "engine/world/World.h"

namespace engine {

// For sources that can't read in part: loads the whole file, then cuts it. ContentFolder overrides
// this to read just the beginning.
std::optional<std::string> ContentSource::readBeginning(std::string_view path, std::size_t bytes) const {
    auto content = read(path);
    if (content && content->size() > bytes) content->resize(bytes);
    return content;
}

std::optional<std::string> ContentFolder::read(std::string_view path) const { return Folder(root).read(path); }
std::optional<std::string> ContentFolder::readBeginning(std::string_view path, std::size_t bytes) const {
    return Folder(root).read(path, bytes);
}
bool ContentFolder::exists(std::string_view path) const { return Folder(root).exists(path); }

std::vector<std::string> ContentFolder::list(std::string_view folder) const {
    std::vector<std::string> names;
    std::error_code error;  // no such folder: nothing in it
    for (auto& file : std::filesystem::directory_iterator(root / folder, error))
        names.push_back(file.path().filename().string());
    return names;
}

Content::Content(World& world) {
    auto& folders = world.settings().contentFolders;
    // Backwards, because add puts each source in front: for the folders A, B it adds B, then A,
    // and A is asked first.
    for (auto folder = folders.rbegin(); folder != folders.rend(); ++folder)
        add(std::make_shared<ContentFolder>(*folder));
}

void Content::add(std::shared_ptr<const ContentSource> source) {
    std::lock_guard lock(mutex);
    sources.insert(sources.begin(), std::move(source));
}

Content::Sources Content::all() const {
    // The copied pointers keep the sources alive while the caller goes through them without the
    // lock.
    std::lock_guard lock(mutex);
    return sources;
}

std::optional<std::string> Content::read(std::string_view path) const {
    for (auto& source : all())
        if (auto content = source->read(path)) return content;
    return std::nullopt;
}

std::optional<std::string> Content::readBeginning(std::string_view path, std::size_t bytes) const {
    for (auto& source : all())
        if (auto content = source->readBeginning(path, bytes)) return content;
    return std::nullopt;
}

bool Content::exists(std::string_view path) const {
    return std::ranges::any_of(all(), [path](auto& source) { return source->exists(path); });
}

std::vector<std::string> Content::list(std::string_view folder) const {
    std::vector<std::string> names;
    // A file that several sources have is listed once for each of them.
    for (auto& source : all()) std::ranges::move(source->list(folder), std::back_inserter(names));
    return names;
}

// Made at the first call, so that static objects in other files can register names whatever order
// they are initialised in.
static std::vector<ContentName>& contentNames() {
    static std::vector<ContentName> names;
    return names;
}

void registerContentName(ContentName name) { contentNames().push_back(std::move(name)); }

// Looks through optionals, also nested ones, to the type inside. The pointer leads into the
// vector, so a later registration can make it invalid.
const ContentName* findContentName(const Type& type) {
    const Type* inner = &type;
    while (inner->kind == Type::Kind::Optional) inner = &static_cast<const OptionalType*>(inner)->value();
    auto found =
        std::ranges::find_if(contentNames(), [&](const ContentName& name) { return *name.type == *inner->info; });
    return found == contentNames().end() ? nullptr : &*found;
}

}
