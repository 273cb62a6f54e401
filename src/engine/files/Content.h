#pragma once
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class World;

// Where files of artists and designers come from: a folder, a bundle. From any thread.
class ContentSource {
public:
    virtual ~ContentSource() = default;
    virtual std::optional<std::string> read(std::string_view path) const = 0;
    virtual bool exists(std::string_view path) const = 0;
};

class ContentFolder final : public ContentSource {
public:
    explicit ContentFolder(std::filesystem::path root) : root(std::move(root)) {}
    std::optional<std::string> read(std::string_view path) const override;
    bool exists(std::string_view path) const override;

private:
    std::filesystem::path root;
};

// The content of a game (`world.part<Content>()`). Paths begin with the folder of their kind and have their ending:
// "pictures/icons/close.png", "sounds/ball/hit.ogg", "meshes/flag/pole.glb", "blueprints/Blueprints/Screens/StageScreen.blueprint".
// It begins with the folders of the world's settings, the first before the others: what is written by hand, then what the
// tools made.
class Content {
public:
    explicit Content(World& world);
    std::optional<std::string> read(std::string_view path) const;
    bool exists(std::string_view path) const;
    // Sources added later are asked first. Call it before other threads read.
    void add(std::shared_ptr<const ContentSource> source) { sources.push_back(std::move(source)); }

private:
    std::vector<std::shared_ptr<const ContentSource>> sources;
};

}
