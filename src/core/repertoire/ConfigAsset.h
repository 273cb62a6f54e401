#pragma once
#include "engine/describe/Enumeration.h"
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/world/World.h"

namespace Tarnwick {

using namespace engine;

// Settings that designers keep in a file named after the class, such as "settings/AdsSettings.json". It is read at
// first use.
template <class T>
class ResourceConfigAssetSingleton {
public:
    // None if there is no such file. Calls `OnLoaded` if the class has it. Throws JsonError.
    static T* Instance() {
        auto& asset = World::current().part<Cache>().asset;
        if (asset) return asset.get();
        auto text = World::current().part<Content>().read("settings/" + std::string(typeName<T>()) + ".json");
        if (!text) return nullptr;
        auto loaded = std::make_unique<T>();
        readJsonInto(*loaded, *text);
        if constexpr (requires { loaded->OnLoaded(); }) loaded->OnLoaded();
        return (asset = std::move(loaded)).get();
    }

private:
    struct Cache {
        std::unique_ptr<T> asset;
    };
};

}
