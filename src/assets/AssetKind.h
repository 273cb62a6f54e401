#pragma once
#include <memory>
#include <string>

#include "assets/StreamedAssets.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/interface/Pictures.h"
#include "engine/sound/AudioClip.h"

// How a path becomes an asset of some type. A path is one below the folder of its kind, without ending. `prepare` does
// what may run on any thread, `finish` the rest on the game's own. No such file gives none; a damaged one throws.
namespace Game {

template <class T>
struct AssetKind;

template <>
struct AssetKind<Image> {
    using Pointer = Texture2D;
    static Pointer prepare(World& world, const std::string& path) {
        for (const char* ending : {".png", ".jpg"})
            if (auto file = world.part<Content>().read("pictures/" + path + ending))
                return std::make_shared<const Image>(decodeImage(*file));
        return nullptr;
    }
    static Pointer finish(World&, const std::string&, const Pointer& image) { return image; }
};

template <>
struct AssetKind<Sprite> {
    using Pointer = SpritePointer;
    static Texture2D prepare(World& world, const std::string& path) { return AssetKind<Image>::prepare(world, path); }
    static Pointer finish(World& world, const std::string& path, const Texture2D& image) {
        auto& pictures = world.part<Pictures>();
        if (image) return pictures.find(path, *image);
        return pictures.exists(path) ? pictures.find(path) : nullptr;  // an icon, or another name for a picture
    }
};

template <>
struct AssetKind<AudioClip> {
    using Pointer = std::shared_ptr<const AudioClip>;
    static Pointer prepare(World& world, const std::string& path) {
        auto file = world.part<Content>().read("sounds/" + path + ".ogg");
        return file ? AudioClip::decode(path, *file) : nullptr;
    }
    static Pointer finish(World&, const std::string&, const Pointer& clip) { return clip; }
};

template <>
struct AssetKind<Blueprint> {
    using Pointer = std::shared_ptr<const Blueprint>;
    static bool prepare(World&, const std::string&) { return true; }
    static Pointer finish(World& world, const std::string& path, bool) {
        return world.part<Blueprints>().exists(path) ? Blueprint::load(world, path) : nullptr;
    }
};

}
