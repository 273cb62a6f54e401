#pragma once
#include <memory>
#include <string>

#include "assets/StreamedAssets.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/interface/Pictures.h"
#include "engine/log/ContentMistake.h"
#include "engine/sound/AudioClip.h"

// Says for each type of asset how it is loaded from a path. A path is relative to the folder of its kind, and has no
// ending. `prepare` does the work that may run on any thread, `finish` the rest on the main thread. If there is no such
// file, the result is none; a damaged file throws.
namespace Game {

template <class T>
struct AssetKind;

template <>
struct AssetKind<Image> {
    using Pointer = Texture2D;
    static Pointer prepare(World& world, const std::string& path) {
        for (const char* ending : {".png", ".jpg"})
            if (auto file = world.part<Content>().read("pictures/" + path + ending))
                return orTold("pictures/" + path + ending,
                              [&] { return std::make_shared<const Image>(decodeImage(*file)); });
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
        return file ? orTold("sounds/" + path + ".ogg", [&] { return AudioClip::decode(path, *file); }) : nullptr;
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
