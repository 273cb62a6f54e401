/*
 * Lists the bundles of a content release and answers lookups on them. A manifest comes from JSON
 * text through read(), which checks its bundle names before anyone receives it; loadManifestFile()
 * wraps read() for a stored copy and turns failure into an empty manifest. Lookups then go in two
 * steps: an asset path leads to a bundle name, and that name leads to the entry with size and
 * dependencies.
 */
#include "assets/BundleManifest.h"

#include "core/Log.h"
#include "engine/describe/Fields.h"
#include "engine/describe/Json.h"
#include "engine/files/ZipFile.h"
#include "engine/text/PlainText.h"

namespace Game {

bool isSafeContentName(std::string_view name) {
    // "a/manifest.json" is refused like "manifest.json", while "a/mymanifest.json" passes.
    return isPathInside(name) && name != "manifest.json" && !name.ends_with("/manifest.json");
}

std::optional<std::string> BundleManifest::getBundlePath(const std::string& assetPath) const {
    // Only the asked path is lowered here. A key stored with capitals would never be found.
    auto* name = assetToBundleMap.get(inLowerCase(assetPath));
    return name ? std::optional(*name) : std::nullopt;
}

std::int64_t BundleManifest::getBundleSize(const std::string& name) const {
    auto* entry = deployedBundles.get(name);
    return entry ? entry->size : 0;
}

std::vector<std::string> BundleManifest::getDependenciesForAssetPath(const std::string& assetPath) const {
    auto bundle = getBundlePath(assetPath);
    if (!bundle) return {};
    auto* entry = deployedBundles.get(*bundle);
    if (!entry) {
        LOG_ERROR("the manifest names a bundle that it does not list: " + *bundle + " for " + assetPath);
        return {};
    }
    // One level is enough, because the entry already lists indirect dependencies.
    std::vector<std::string> names{*bundle};
    names.insert(names.end(), entry->dependencies.begin(), entry->dependencies.end());
    return names;
}

std::vector<std::string> BundleManifest::itemsNotPresentInMyBundles(const BundleManifest& newList) const {
    std::vector<std::string> names;
    for (auto& [name, entry] : newList.deployedBundles)
        if (!deployedBundles.contains(name)) names.push_back(name);
    return names;
}

BundleManifest BundleManifest::read(std::string_view json) {
    BundleManifest manifest;
    readJsonInto(manifest, json);
    auto check = [](const std::string& name) {
        if (!isSafeContentName(name))
            throw std::runtime_error("the manifest is refused, a bundle leaves its folder: " + name);
    };
    // One bad name refuses the whole manifest, so callers never hold a partly checked one.
    for (auto& [name, entry] : manifest.deployedBundles) {
        check(name);
        std::ranges::for_each(entry.dependencies, check);
    }
    for (auto& [asset, name] : manifest.assetToBundleMap) check(name);
    return manifest;
}

BundleManifest BundleManifest::loadManifestFile(const Folder& folder, std::string_view file) {
    try {
        auto text = folder.read(file);
        // A file that is absent ends in the same empty manifest as one that throws.
        if (text) return read(*text);
    } catch (const std::exception& error) {
        LOG_WARNING("the stored manifest is not used: " + std::string(error.what()));
    }
    return {};
}

void BundleManifest::saveManifest(const Folder& folder, std::string_view file) const {
    folder.write(file, writeJson(*this));
}

void BundleManifest::describe(Fields<BundleManifest>& f) {
    using M = BundleManifest;
    f("manifestId", &M::manifestId), f("gitHash", &M::gitHash), f("deployedBundles", &M::deployedBundles);
    f("assetToBundle", &M::assetToBundleMap);
}

}
