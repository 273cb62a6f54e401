#pragma once
#include "assets/AssetKind.h"
#include "assets/BundleDownloads.h"
#include "assets/LoadedBundles.h"
#include "core/events/EventHub.h"

namespace Game {

// Fired when the server has released new content.
struct DLCManifestUpdatedEvent : EventHubEvent {};

enum class LoadErrorCode { Success, Error };

// Gives the game its art, courses, screens, and pictures from the web. An asset comes from a downloaded bundle if the
// manifest of the present release lists it, otherwise from the content that came with the game.
class AssetManager : public SceneBehaviourSingleton<AssetManager> {
public:
    // --- loading
    // Returns the path under which an asset is loaded. `burntInPath` has no ending, as in
    // "Blueprints/Courses/heron/Hole03".
    std::string constructAssetPath(bool bypassAssetBundles, const std::string& burntInPath,
                                   const std::string& ext) const;
    bool shouldPullFromBundles(const std::string& assetPath) const;

    // None if there is no such asset, which the log tells. The frame has to wait while its bundles are opened and, if
    // that is allowed, downloaded.
    template <class T>
    typename AssetKind<T>::Pointer load(const std::string& assetPath) {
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
    // Downloads and opens missing bundles without holding up the frames. Calls back with none if there is no such
    // asset.
    template <class T>
    void loadAsync(const std::string& assetPath, std::function<void(typename AssetKind<T>::Pointer)> complete) {
        auto asset = std::make_shared<typename AssetKind<T>::Pointer>();
        loadLater(assetPath, loaderOf<T>(asset), [asset, complete = std::move(complete)] { complete(*asset); });
    }

    // Builds a new object in the scene. None if that fails.
    Node* instantiateBlueprint(const std::string& blueprintPath, Node* parent = nullptr);
    Promise<Ref<Node>> instantiateBlueprintAsync(const std::string& blueprintPath);
    Routine loadBundleForScene(std::string sceneName);  // ends one frame after everything is open
    // Functions that prepare an object on other threads before it is built in the background, so that building it takes
    // only a small part of a frame. The function that they return is called right before the object is built.
    std::vector<std::function<std::function<void()>(const std::string& path)>> preparers;

    // --- releases of the content
    int getManifestId() const;  // -1 if no manifest is loaded
    bool isManifestValid() const { return getManifestId() > 0; }
    std::vector<std::string> allManifestAssets() const;
    // The start uses this manifest and asks for no other.
    void setManifestOverride(std::shared_ptr<const BundleManifest> manifest) {
        runtimeManifestOverride = std::move(manifest);
    }
    // The start uses this release, whichever the server names as the present one.
    void setManifestFetchOverride(std::optional<int> id) { manifestIdToFetchOverride = id; }
    // Switches to the content that the server has announced. Call it only while no game is running. True if the content
    // has changed.
    Promise<bool> ensureCorrectManifest();
    bool isNewerAnnounced() const { return noticesHeard != noticesHandled; }
    // Switches to an earlier release, since its holes are being played. The newest one counts as announced from then on.
    // Where the server no longer has that release, the present one stays.
    Promise<> useRelease(int manifestId);
    Promise<std::string> downloadAllBundlesForNewManifest();  // only those that the current manifest does not list
    Routine downloadAllBundles(std::shared_ptr<const BundleManifest> manifest);

    // Fired when content that the game needs cannot be had. The game then tells the player and starts anew.
    Event<Failure> onDLCFailedToDownload;
    // True if content is in use but there is no manifest. This is then reported.
    bool throwFailIfNoManifest();
    Failure manifestException;  // set if a manifest could not be stored

    // --- pictures from the web
    Promise<Texture2D> loadTexture(const std::string& url) { return streamedAssets->loadTexture(url); }
    void prefetchTextureIfNeeded(const std::string& url) { streamedAssets->prefetchTextureIfNeeded(url); }
    void unloadUnusedStreamedAssetCache() { streamedAssets->unloadUnusedStreamedAssetCache(); }

    // --- what lies on the device
    void deleteDownloadedAssets();  // only pictures, not bundles; for another player on this device
    void deleteCachedLocFiles();
    void deleteAssetBundles();  // throws std::runtime_error if there are none
    void unloadAllAssetBundles() { bundles->closeAll(); }
    Event<>& onBundlesClosed() { return bundles->onClosed; }

    BundleDownloads& downloads() { return *bundleDownloads; }
    StreamedAssets& pictures() { return *streamedAssets; }

    void created() override;
    void update() override;
    void destroyed() override;
    virtual void addInitializer();
    virtual Routine startupInitializer();

protected:
    AssetSettings& settings() const { return world().part<AssetSettings>(); }

private:
    // The preference that names the bundle from which something is being loaded.
    static constexpr const char* lastAttemptedBundleLoad = "LastAttemptedAssetBundleLoad";

    // The function itself may run on any thread. It returns the rest of the work, for the main thread, and that returns
    // false if there is no such asset.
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
    bool performBundleLoad(const std::string& assetPath);  // false if it has failed
    Promise<> performBundleLoadAsync(const std::string& assetPath);
    Promise<> openBundleAsync(const std::string& name);
    Promise<> loadBesideFrames(const std::string& assetPath, const Load& load,
                               std::shared_ptr<const BundleManifest> release);
    void dropBrokenBundle(const std::string& name);

    Routine downloadManifest(std::optional<int> wanted = {});
    Routine updateManifest();
    enum class OldBundles { Go, Stay };
    void install(std::shared_ptr<const BundleManifest> manifest, OldBundles old = OldBundles::Go);
    void removeOldAssetBundles(const BundleManifest& manifest);
    void removeCorruptedAssetBundles();

    std::unique_ptr<LoadedBundles> bundles;
    std::unique_ptr<BundleDownloads> bundleDownloads;
    std::unique_ptr<StreamedAssets> streamedAssets;
    std::shared_ptr<const BundleManifest> runtimeManifestOverride;
    std::optional<int> manifestIdToFetchOverride;
    int noticesHeard = 0, noticesHandled = 0;
    std::optional<Promise<bool>> fetchingUpdatedManifest;
    std::set<std::string> fetchedAgain;  // broken bundles that were fetched again in this run
};

// Builds a new object from a blueprint, also at first and in previews, when there is no asset manager. If that fails it
// returns none and logs the mistakes.
Node* makeFromTemplate(World& world, const std::string& path, Node* parent);
// The path of a blueprint that a theme may replace.
std::string constructTemplatePath(const std::string& path);

}
