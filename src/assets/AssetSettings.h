#pragma once
#include <functional>

#include "assets/BundleManifest.h"
#include "engine/time/Time.h"

namespace Game {

class AssetManager;

// Settings of the asset manager. They are a part of the world, because a soft restart makes a new manager. The game
// fills them in before the start.
struct AssetSettings {
    std::string assetUrlBase, assetUrlManifestBase;  // for bundles and manifests; for the released id; both end in "/"
    std::string bundleName;                          // name of the file with the released id
    std::string generatedVersionString, gitHash;     // of this build
    int buildNumber = 0;
    bool runningFromDLC = true;                       // true if downloadable content is used
    bool runningFromDLCButLoadInEditor = false;       // then assets still come from the built-in content
    bool allowBlockingDownloading = false;            // lets loads that must answer at once wait for downloads
    std::function<void(AssetManager&)> initCallback;  // called once the stored manifest was read

    static constexpr std::string_view rootSrcDlcAssetPath = "Assets/PostLaunchResources/OnDemand/_Resources/";
    static constexpr std::string_view blueprintThemePrefix = "Blueprints/ThemeAssets/";
    static constexpr std::string_view assetBundleFilename = "manifest.json";
    static constexpr std::string_view getPlatform() { return "android"; }

    std::string createBundleUrl(const std::string& name) const {  // for bundles and manifests
        return assetUrlBase + std::string(getPlatform()) + "/" + name;
    }
    std::string createManifestUrl(const std::string& name) const {  // for the released id
        return assetUrlManifestBase + std::string(getPlatform()) + "/" + name;
    }

    std::shared_ptr<const BundleManifest> loadedBundleManifest;  // the current one; none if it could not be had
};
}
