/*
 * Builds objects from blueprints and finds the paths of themed ones. Both go through the asset
 * manager if there is one; without it, blueprints are loaded directly and paths stay as they are.
 */
#include "ui/views/Template.h"

#include "assets/AssetManager.h"

namespace Game {

Node* makeFromTemplate(World& world, const std::string& path, Node* parent) {
    if (AssetManager* assets = AssetManager::instance()) return assets->instantiateBlueprint(path, parent);
    try {  // there is no asset manager at first, and in previews
        return &Blueprint::load(world, path)->instantiate(parent);
    } catch (...) {
        world.report(Failure::current(), path);
        return nullptr;
    }
}

std::string constructTemplatePath(const std::string& path) {
    AssetManager* assets = AssetManager::instance();
    // A path without the theme prefix also comes back unchanged.
    return assets && path.starts_with(AssetSettings::blueprintThemePrefix)
               ? assets->constructAssetPath(false, path, ".blueprint")
               : path;
}

}
