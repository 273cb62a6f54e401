#pragma once
#include "assets/AssetKind.h"
#include "assets/BundleDownloads.h"
#include "assets/LoadedBundles.h"
#include "core/events/EventHub.h"

namespace Game {

// The server has released other content.
struct DLCManifestUpdatedEvent : EventHubEvent {};

enum class LoadErrorCode { Success, Error };

// The one door to art, courses, screens and pictures from the web. An asset comes from a downloaded bundle when the
// manifest lists it, else from what came with the game.
class AssetManager : public SceneBehaviourSingleton<AssetManager> {
public:
    void created() override;
    void update() override;
    void destroyed() override;
    virtual void addInitializer();
    virtual Routine startupInitializer();

    // The path under which an asset is loaded. `burntInPath` has no ending, as in "Blueprints/Courses/heron/Hole03".
    std::string constructAssetPath(bool bypassAssetBundles, const std::string& burntInPath,
                                   const std::string& ext) const;
    bool shouldPullFromBundles(const std::string& assetPath) const;

    // None when there is no such asset. Holds the frame while its bundles are opened and, where that is allowed,
    // downloaded.
    template <class T>
    typename AssetKind<T>::Pointer load(const std::string& assetPath, bool errorOnFail = true) {
        (void)errorOnFail;  // failures of the content are always logged
        auto asset = std::make_shared<typename AssetKind<T>::Pointer>();
        loadNow(assetPath, loaderOf<T>(asset));
        return *asset;
    }
    template <class T>
    typename AssetKind<T>::Pointer load(
        const std::string& assetPath,
        const std::function<void(LoadErrorCode, typename AssetKind<T>::Pointer)>& completionCallback) {
        auto asset = load<T>(assetPath);
        if (completionCallback) completionCallback(asset ? LoadErrorCode::Success : LoadErrorCode::Error, asset);
        return asset;
    }
    // Downloads and opens what is missing beside the frames. Calls back with none when there is no such asset.
    template <class T>
    void loadAsync(const std::string& assetPath, std::function<void(typename AssetKind<T>::Pointer)> complete) {
        auto asset = std::make_shared<typename AssetKind<T>::Pointer>();
        loadLater(assetPath, loaderOf<T>(asset), [asset, complete = std::move(complete)] { complete(*asset); });
    }

    // A new object in the scene, or none.
    Node* instantiateBlueprint(const std::string& blueprintPath, Node* parent = nullptr);
    Promise<Ref<Node>> instantiateBlueprintAsync(const std::string& blueprintPath);
    Routine loadBundleForScene(std::string sceneName);  // ends a frame after everything is open
    // Runs beside the frames before an object is made that nobody waits for, so that making it takes little of a frame.
    // What it gives is called right before.
    std::vector<std::function<std::function<void()>(const std::string& path)>> preparers;

    int getManifestId() const;  // -1 when none is loaded
    bool isManifestValid() const { return getManifestId() > 0; }
    std::vector<std::string> allManifestAssets() const;
    void setManifestOverride(std::shared_ptr<const BundleManifest> manifest) {
        runtimeManifestOverride = std::move(manifest);
    }
    void setManifestFetchOverride(std::optional<int> id) { manifestIdToFetchOverride = id; }
    // Where no game is running: takes the content that the server has announced. True when it is other content.
    Promise<bool> ensureCorrectManifest();
    Promise<std::string> downloadAllBundlesForNewManifest();  // those that the one in use does not list
    Routine downloadAllBundles(std::shared_ptr<const BundleManifest> manifest);
    // True, and reported, when content is in use and there is no manifest.
    bool throwFailIfNoManifest();
    Failure manifestException;  // of a manifest that could not be stored

    void deleteDownloadedAssets();  // pictures, not bundles: for another player on this device
    void deleteCachedLocFiles();
    void deleteAssetBundles();  // throws std::runtime_error when there are none
    void unloadAllAssetBundles() { bundles->closeAll(); }
    Promise<> unloadUnusedStreamedAssetCache();

    BundleDownloads& downloads() { return *bundleDownloads; }
    StreamedAssets& pictures() { return *streamedAssets; }
    Promise<Texture2D> loadTexture(const std::string& url) { return streamedAssets->loadTexture(url); }
    void prefetchTextureIfNeeded(const std::string& url) { streamedAssets->prefetchTextureIfNeeded(url); }

    // Content that the game needs and cannot have. The game tells the player and starts anew.
    Event<Failure> onDLCFailedToDownload;

protected:
    AssetSettings& settings() const { return world().part<AssetSettings>(); }

private:
    // Preference: the bundle from which something is being loaded.
    static constexpr const char* lastAttemptedBundleLoad = "LastAttemptedAssetBundleLoad";

    // First what may run on any thread; it gives the rest, for the game's own. That is false when there is no such
    // asset.
    using Load = std::function<std::function<bool()>(const std::string& path)>;
    template <class T>
    Load loaderOf(std::shared_ptr<typename AssetKind<T>::Pointer> asset) {
        return [&world = world(), asset = std::move(asset)](const std::string& path) {
            return [&world, asset, path, prepared = AssetKind<T>::prepare(world, path)] {
                return bool(*asset = AssetKind<T>::finish(world, path, prepared));
            };
        };
    }
    void loadNow(const std::string& assetPath, const Load& load);
    void loadLater(const std::string& assetPath, Load load, std::function<void()> complete);
    bool loadFromOpenBundle(const std::string& assetPath, const std::string& bundle, const Load& load);
    bool performBundleLoad(const std::string& assetPath);  // false: it failed
    Promise<> performBundleLoadAsync(const std::string& assetPath);
    Promise<> openBundleAsync(const std::string& name);
    Promise<> loadBesideFrames(const std::string& assetPath, const Load& load,
                               std::shared_ptr<const BundleManifest> release);
    void dropBrokenBundle(const std::string& name);

    Routine downloadManifest(bool force, std::optional<int> manifestIdToFetch);
    Routine updateManifest();
    void install(std::shared_ptr<const BundleManifest> manifest);
    void removeOldAssetBundles(const BundleManifest& manifest);
    void removeCorruptedAssetBundles();

    std::unique_ptr<LoadedBundles> bundles;
    std::unique_ptr<BundleDownloads> bundleDownloads;
    std::unique_ptr<StreamedAssets> streamedAssets;
    std::shared_ptr<const BundleManifest> runtimeManifestOverride;
    std::optional<int> manifestIdToFetchOverride;
    int noticesHeard = 0, noticesHandled = 0;
    std::optional<Promise<bool>> fetchingUpdatedManifest;
    std::set<std::string> fetchedAgain;  // broken bundles; once a run is enough
};

}
