#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/Folder.h"
#include "engine/object/OrderedMap.h"

namespace engine {
template <class T>
class Fields;
}

namespace Game {

using namespace engine;

// A bundle of downloadable content.
struct BundleEntry {
    std::string entryName;                          // the same as its key; a relative path
    std::int64_t size = 0;                          // bytes; a download must have exactly this size
    std::vector<std::string> assets, dependencies;  // `dependencies`: every bundle that it needs, also indirectly
    static void describe(auto& f) {
        f("entryName", &BundleEntry::entryName), f("size", &BundleEntry::size);
        f("assets", &BundleEntry::assets), f("dependencies", &BundleEntry::dependencies);
    }
};

// Lists the bundles of a release of the content, and says which bundle contains an asset.
class BundleManifest {
public:
    int manifestId = 0;
    std::string gitHash = "NONE";
    OrderedMap<std::string, BundleEntry> deployedBundles;
    OrderedMap<std::string, std::string> assetToBundleMap;  // keys in lower case

    void clearManifest() { *this = BundleManifest(); }
    // Upper and lower case make no difference.
    bool hasBundleFor(const std::string& assetPath) const { return getBundlePath(assetPath).has_value(); }
    std::optional<std::string> getBundlePath(const std::string& assetPath) const;
    std::int64_t getBundleSize(const std::string& name) const;  // 0 if it is not in the list
    const BundleEntry* getDeployedBundleEntry(const std::string& name) const { return deployedBundles.get(name); }
    // The asset's bundle, followed by those that this one needs. Empty if the asset's bundle is not in the list,
    // because then it cannot be loaded.
    std::vector<std::string> getDependenciesForAssetPath(const std::string& assetPath) const;
    std::vector<std::string> itemsNotPresentInMyBundles(const BundleManifest& newList) const;

    // Empty if there is no such file, or it cannot be read.
    static BundleManifest loadManifestFile(const Folder& folder, std::string_view file);
    void saveManifest(const Folder& folder, std::string_view file) const;  // throws FileError
    // Throws std::runtime_error for invalid text, and for names that would lead out of the bundles' folder.
    static BundleManifest read(std::string_view json);

    static void describe(Fields<BundleManifest>& f);
};

// Names of bundles, courses and balls become paths that the game reads, writes and deletes. So every name that comes
// from outside must be checked with this function.
bool isSafeContentName(std::string_view name);

}
