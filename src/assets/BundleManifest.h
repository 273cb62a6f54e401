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

// One bundle of downloadable content.
struct BundleEntry {
    std::string entryName;                          // as its key; a relative path
    std::int64_t size = 0;                          // bytes; a download counts only with exactly so many
    std::vector<std::string> assets, dependencies;  // all that it needs, also indirectly
    static void describe(Fields<BundleEntry>& f);
};

// What a release of the content consists of, and which bundle holds an asset.
class BundleManifest {
public:
    int manifestId = 0;
    std::string gitHash = "NONE";
    OrderedMap<std::string, BundleEntry> deployedBundles;
    OrderedMap<std::string, std::string> assetToBundleMap;  // keys in lower case

    void clearManifest() { *this = BundleManifest(); }
    // In any letter case.
    bool hasBundleFor(const std::string& assetPath) const { return getBundlePath(assetPath).has_value(); }
    std::optional<std::string> getBundlePath(const std::string& assetPath) const;
    std::int64_t getBundleSize(const std::string& name) const;  // 0 for one that is not listed
    const BundleEntry* getDeployedBundleEntry(const std::string& name) const { return deployedBundles.get(name); }
    // The asset's bundle, then what that one needs. Empty for an asset whose bundle is not listed: it cannot be loaded.
    std::vector<std::string> getDependenciesForAssetPath(const std::string& assetPath) const;
    std::vector<std::string> itemsNotPresentInMyBundles(const BundleManifest& newList) const;

    // An empty one when there is no file or no sense in it.
    static BundleManifest loadManifestFile(const Folder& folder, std::string_view file);
    void saveManifest(const Folder& folder, std::string_view file) const;  // throws FileError
    // Throws std::runtime_error, also for names that would leave the folder of the bundles.
    static BundleManifest read(std::string_view json);

    static void describe(Fields<BundleManifest>& f);
};

// Names of bundles, courses and balls become paths to read, write and delete. Whatever comes from outside passes here.
bool isSafeContentName(std::string_view name);

}
