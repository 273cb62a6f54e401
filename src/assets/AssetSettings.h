#pragma once
#include <functional>

#include "assets/BundleManifest.h"
#include "engine/time/Time.h"

namespace Game {

class AssetManager;

// Part of the world, so that it outlives a manager: a soft restart makes a new one. The game fills it before the start.
struct AssetSettings {
    std::string assetUrlBase, assetUrlManifestBase;  // of bundles and manifests, of the released id; both end in "/"
    std::string bundleName;                          // of the file with the released id
    std::string generatedVersionString, gitHash;     // of the build
    int buildNumber = 0;
    bool runningFromDLC = true;                       // downloadable content is in use
    bool runningFromDLCButLoadInEditor = false;       // but assets come from the built-in content all the same
    bool allowBlockingDownloading = false;            // whether a load that must answer at once may wait for a download
    std::function<void(AssetManager&)> initCallback;  // once the stored manifest is read

    static constexpr std::string_view rootSrcDlcAssetPath = "Assets/PostLaunchResources/OnDemand/_Resources/";
    static constexpr std::string_view blueprintThemePrefix = "Blueprints/ThemeAssets/";
    static constexpr std::string_view assetBundleFilename = "manifest.json";
    static constexpr std::string_view getPlatform() { return "android"; }

    std::string createBundleUrl(const std::string& name) const {  // of bundles and manifests
        return assetUrlBase + std::string(getPlatform()) + "/" + name;
    }
    std::string createManifestUrl(const std::string& name) const {  // of the released id
        return assetUrlManifestBase + std::string(getPlatform()) + "/" + name;
    }

    std::shared_ptr<const BundleManifest> loadedBundleManifest;  // the one in use; none after one could not be had
};
}
