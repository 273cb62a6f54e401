#pragma once
#include <filesystem>

#include "engine/describe/Type.h"

namespace engine {

class World;

// Where files of artists and designers come from: a folder, a bundle. From any thread.
class ContentSource {
public:
    virtual ~ContentSource() = default;
    virtual std::optional<std::string> read(std::string_view path) const = 0;
    // Reads no more bytes than these, for callers that need only the head of a large file.
    virtual std::optional<std::string> readBeginning(std::string_view path, std::size_t bytes) const;
    virtual bool exists(std::string_view path) const = 0;
    // Names of files, if it can tell.
    virtual std::vector<std::string> list(std::string_view folder) const {
        (void)folder;
        return {};
    }
};

class ContentFolder final : public ContentSource {
public:
    explicit ContentFolder(std::filesystem::path root) : root(std::move(root)) {}
    std::optional<std::string> read(std::string_view path) const override;
    std::optional<std::string> readBeginning(std::string_view path, std::size_t bytes) const override;
    bool exists(std::string_view path) const override;
    std::vector<std::string> list(std::string_view folder) const override;

private:
    std::filesystem::path root;
};

// The content of a game (`world.part<Content>()`). Paths begin with the folder of their kind and have their ending:
// "pictures/icons/close.png", "sounds/ball/hit.ogg", "meshes/flag/pole.glb",
// "blueprints/Blueprints/Screens/StageScreen.blueprint". It begins with the folders of the world's settings, the first
// before the others: what is written by hand, then what the tools made. From any thread.
class Content {
public:
    explicit Content(World& world);
    std::optional<std::string> read(std::string_view path) const;
    std::optional<std::string> readBeginning(std::string_view path, std::size_t bytes) const;
    bool exists(std::string_view path) const;
    std::vector<std::string> list(std::string_view folder) const;  // for tools and for what helps to find mistakes
    void add(std::shared_ptr<const ContentSource> source);         // asked before those that are there

private:
    using Sources = std::vector<std::shared_ptr<const ContentSource>>;
    Sources all() const;  // as they are now: other threads read while one is added
    mutable std::mutex mutex;
    Sources sources;  // the first one is asked first
};

// A type whose values name something in the content: the picture "icons/close". Its owner says how to tell whether
// there is one, so that a wrong name shows when a blueprint is read:
//     static const ContentNameOf<PictureName> pictureNames("picture", [](World& world, std::string_view name) { ... });
struct ContentName {
    std::string kind;
    const std::type_info* type;
    bool (*exists)(World& world, std::string_view name);
};
void registerContentName(ContentName name);
const ContentName* findContentName(const Type& type);  // none for a type that names nothing

template <class T>
struct ContentNameOf {
    ContentNameOf(std::string kind, bool (*exists)(World&, std::string_view)) {
        registerContentName({std::move(kind), &typeid(T), exists});
    }
};

// The path of a file, as blueprints write it. What it leads to is part of the type, so that no sound is taken for a
// mesh.
template <class What>
struct PathOf {
    std::string path;
    friend bool operator==(const PathOf&, const PathOf&) = default;
};
template <class What>
struct TextForm<PathOf<What>> {
    static std::string write(const PathOf<What>& name) { return name.path; }
    static std::optional<PathOf<What>> read(std::string_view text) { return PathOf<What>{std::string(text)}; }
};

}
