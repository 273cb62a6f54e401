/*
 * Decides where an asset comes from, opens the bundles it needs and runs the caller's two-stage
 * load. The immediate way goes through loadNow, performBundleLoad and loadFromOpenBundle while the
 * frame waits; the other goes through loadLater, performBundleLoadAsync and loadBesideFrames as a
 * chain of promises. Both ask shouldPullFromBundles first, and both turn the asset's path into a
 * content name with resourcePath. Failures of either way are logged here, and the caller sees them
 * as an empty result. A bundle that cannot be opened or lacks its asset is dropped, once per run.
 */
#include "assets/AssetManager.h"
#include "core/Log.h"
#include "engine/async/Background.h"
#include "engine/files/Preferences.h"

// How an asset is loaded from its path, out of a bundle or out of the content that came with the game.
namespace Game {

// The name of a file in the content. "Assets/.../_Resources/Images/ball.png" and "Images/ball" are the same file. Names
// of courses, balls and pictures come from the server, so a path that leads out of the content throws.
static std::string resourcePath(const std::string& assetPath) {
    std::string path = assetPath;
    if (path.starts_with(AssetSettings::rootSrcDlcAssetPath)) {
        path.erase(0, AssetSettings::rootSrcDlcAssetPath.size());
        auto dot = path.rfind('.');
        // Cuts the ending only if no slash follows the dot. In "Courses.v2/Hole03" the last dot
        // belongs to a folder, so the path stays whole.
        if (dot != path.npos && path.find('/', dot) == path.npos) path.erase(dot);
    }
    if (!isSafeContentName(path)) throw std::runtime_error("refused: it leaves the content");
    return path;
}

std::string AssetManager::constructAssetPath(bool bypassAssetBundles, const std::string& burntInPath,
                                             const std::string& ext) const {
    if (bypassAssetBundles) return burntInPath;
    std::string contentPath = std::string(AssetSettings::rootSrcDlcAssetPath) + burntInPath + ext;
    // Without downloaded content only theme blueprints keep the short path. With it, the long path
    // is used just where the manifest lists a bundle for it; a manifest that is not loaded yet
    // counts as listing nothing.
    if (!settings().runningFromDLC)
        return burntInPath.starts_with(AssetSettings::blueprintThemePrefix) ? burntInPath : contentPath;
    auto& manifest = settings().loadedBundleManifest;
    return manifest && manifest->hasBundleFor(contentPath) ? contentPath : burntInPath;
}

bool AssetManager::shouldPullFromBundles(const std::string& assetPath) const {
    AssetSettings& setup = settings();
    // The manifest is tested before it is used. Callers rely on this: after a true answer they use
    // the manifest without testing it again.
    return setup.runningFromDLC && !setup.runningFromDLCButLoadInEditor && setup.loadedBundleManifest &&
           setup.loadedBundleManifest->hasBundleFor(assetPath);
}

// If damaged content throws, this counts as missing content.
template <class F>
static bool succeeds(const std::string& assetPath, F load) {
    try {
        return load();
    } catch (const std::exception& error) {
        LOG_ERROR("AssetManager: " + assetPath + ": " + error.what());
        return false;
    }
}

void AssetManager::loadNow(const std::string& assetPath, const Load& load) {
    if (!shouldPullFromBundles(assetPath)) {
        // The first call prepares and the second finishes, both on this thread.
        succeeds(assetPath, [&] { return load(resourcePath(assetPath))(); });
        return;
    }
    const std::string bundle = *settings().loadedBundleManifest->getBundlePath(assetPath);
    // If performBundleLoad fails there is nothing more to drop, as it has already dropped a bundle
    // that would not open. Only an open bundle that fails to give the asset gets past this line.
    if (!performBundleLoad(assetPath) || loadFromOpenBundle(assetPath, bundle, load)) return;
    LOG_ERROR("AssetManager: Failed to load asset bundle " + bundle + ". deleting asset bundle");
    dropBrokenBundle(bundle);
}

// The bundle's name is saved during the load. If the process dies meanwhile, the next start finds the name and deletes
// the bundle.
bool AssetManager::loadFromOpenBundle(const std::string& assetPath, const std::string& bundle, const Load& load) {
    auto& preferences = world().part<Preferences>();
    preferences.set(lastAttemptedBundleLoad, bundle);
    // Has to be saved before the load begins, because a process that dies during it can save
    // nothing afterwards.
    preferences.save();
    if (!succeeds(assetPath, [&] { return load(resourcePath(assetPath))(); })) {
        LOG_ERROR("Unable to load asset " + assetPath + " from bundle " + bundle + ". bundle marked as corrupted");
        return false;
    }
    preferences.remove(lastAttemptedBundleLoad);
    preferences.save();
    return true;
}

bool AssetManager::performBundleLoad(const std::string& assetPath) {
    if (bundleDownloads->downloadRequiredForAssets({assetPath})) {
        LOG_ERROR("Expecting bundles for asset " + assetPath +
                  " to already be downloaded. You probably need a LoadAsync call instead");
        if (!settings().allowBlockingDownloading) return false;
        auto outcome = bundleDownloads->downloadBundlesForAssetsBlocking({assetPath});
        // Only a real failure is announced to the listeners. Any other outcome short of Done just
        // ends this load.
        if (outcome == BundleDownloads::Outcome::Failed)
            onDLCFailedToDownload(std::runtime_error("Failed to download bundles"));
        if (outcome != BundleDownloads::Outcome::Done) return false;
    }
    auto names = settings().loadedBundleManifest->getDependenciesForAssetPath(assetPath);
    // Stops at the first bundle that does not open. If the second of three is damaged, the first
    // stays open, the second is dropped and the third is not tried. An empty list counts as
    // failure.
    for (auto& name : names) {
        try {
            bundles->open(name, BundleDownloads::getDownloadedBundlePath(name));
        } catch (const std::exception& error) {
            LOG_ERROR("AssetManager: " + std::string(error.what()));
            dropBrokenBundle(name);
            return false;
        }
    }
    return !names.empty();
}

// Fetches another copy of a broken bundle, but only once in each run. Otherwise an asset that is simply missing in its
// bundle would cause a download at every try.
void AssetManager::dropBrokenBundle(const std::string& name) {
    // insert tells whether the name is new; at the second call for a name nothing is closed or
    // deleted. The bundle is closed before its file is removed.
    if (!fetchedAgain.insert(name).second) return;
    bundles->close(name);
    bundleDownloads->forget(name);
    world().part<DataFolder>().remove(BundleDownloads::getDownloadedBundlePath(name));
}

Promise<> AssetManager::performBundleLoadAsync(const std::string& assetPath) {
    // Taken before the download and copied into the later step, so what gets opened is what was
    // asked for, even if another manifest is installed meanwhile.
    auto names = settings().loadedBundleManifest->getDependenciesForAssetPath(assetPath);
    if (names.empty()) return Promise<>::rejected(std::runtime_error("its bundle is not listed"));
    return bundleDownloads->downloadBundlesForAssets({assetPath})
        .catchError(this,
                    [this](const Failure& failure) {
                        // An aborted download is not announced as missing content. It is still
                        // passed on as a failure, so the step that opens the bundles is skipped.
                        if (!failure.as<DownloadAbortedException>())
                            onDLCFailedToDownload(NonFatalException("Failed to download bundles", failure));
                        return Promise<std::string>::rejected(failure);
                    })
        .then(this, [this, names] {
            std::vector<Promise<>> opened;
            for (auto& name : names) opened.push_back(openBundleAsync(name));
            return allOf(std::move(opened));
        });
}

Promise<> AssetManager::openBundleAsync(const std::string& name) {
    return bundles->openAsync(name, BundleDownloads::getDownloadedBundlePath(name))
        .catchError(this,
                    [this, name](const Failure& failure) {
                        dropBrokenBundle(name);
                        return Promise<>::rejected(failure);
                    })
        .then(this, [this, name] {  // another release may have replaced it meanwhile
            auto& manifest = settings().loadedBundleManifest;
            if (!manifest || !manifest->getDeployedBundleEntry(name)) bundles->close(name);
        });
}

void AssetManager::loadLater(const std::string& assetPath, Load load, std::function<void()> complete) {
    auto release = shouldPullFromBundles(assetPath) ? settings().loadedBundleManifest : nullptr;
    auto open = release ? performBundleLoadAsync(assetPath) : Promise<>::resolved();
    // The failure is handled before the last step, so complete is called after success and failure
    // alike, and the caller has to look at its result.
    open.then(this, [this, assetPath, load, release] { return loadBesideFrames(assetPath, load, release); })
        .catchError(
            this,
            [assetPath](const Failure& failure) {
                LOG_ERROR("AssetManager: Failed to async load asset at path '" + assetPath + "': " + failure.message());
            })
        .then(this, [complete] { complete(); });
}

// `release` is none for content that came with the game.
Promise<> AssetManager::loadBesideFrames(const std::string& assetPath, const Load& load,
                                         std::shared_ptr<const BundleManifest> release) {
    return inBackground(world(), [assetPath, load] { return load(resourcePath(assetPath)); })
        .then(this,
              [release](const std::function<bool()>& finish) {
                  // A false result is an error only for an asset from a bundle. Content that came
                  // with the game may be missing, and then the result simply stays empty.
                  if (!finish() && release) throw std::runtime_error("it is not in its bundle");
              })
        .catchError(this, [this, assetPath, release](const Failure& failure) {
            // If release 7 was replaced by 8 during the load, the failure tells nothing about the
            // bundles of 8, so none is dropped.
            const bool isCurrent = release && release == settings().loadedBundleManifest;
            if (isCurrent) dropBrokenBundle(*release->getBundlePath(assetPath));
            return Promise<>::rejected(failure);
        });
}

static Node* makeObject(World& world, const std::string& path, Node* parent) {
    auto blueprint = AssetKind<Blueprint>::finish(world, path, true);
    return blueprint ? &blueprint->instantiate(parent) : nullptr;
}

Node* AssetManager::instantiateBlueprint(const std::string& blueprintPath, Node* parent) {
    Node* made = nullptr;
    // Capturing the local by reference works because loadNow runs both stages before it returns.
    // The delayed version below shares its result instead.
    loadNow(blueprintPath, [&](const std::string& path) {
        return [&made, this, path, parent] { return (made = makeObject(world(), path, parent)) != nullptr; };
    });
    return made;
}

Promise<Ref<Node>> AssetManager::instantiateBlueprintAsync(const std::string& blueprintPath) {
    Promise<Ref<Node>> promise("object " + blueprintPath);
    auto made = std::make_shared<Ref<Node>>();
    // The list of preparers is copied, because this function runs on another thread. What they
    // return is kept until the main thread, where it is called just before the object is built.
    auto load = [this, made, preparers = preparers](const std::string& path) -> std::function<bool()> {
        std::vector<std::function<void()>> prepared;
        for (auto& prepare : preparers) prepared.push_back(prepare(path));
        return [this, made, path, prepared] {
            for (auto& use : prepared)
                if (use) use();
            return bool(*made = makeObject(world(), path, nullptr));
        };
    };
    loadLater(blueprintPath, load, [promise, made, blueprintPath] {
        if (*made)
            promise.resolve(*made);
        else
            promise.reject(std::runtime_error("Failed to load " + blueprintPath));
    });
    return promise;
}

Routine AssetManager::loadBundleForScene(std::string sceneName) {
    if (shouldPullFromBundles(sceneName)) {
        const Promise<> open = performBundleLoadAsync(sceneName);
        try {
            co_await open;
        } catch (...) {
            // A failure is only logged, and the routine ends as usual, so whoever waits for it
            // cannot tell the difference.
            LOG_ERROR("AssetManager: " + Failure::current().message());
        }
    }
    co_await nextFrame();
}

Node* makeFromTemplate(World& world, const std::string& path, Node* parent) {
    if (AssetManager* assets = AssetManager::instance()) return assets->instantiateBlueprint(path, parent);
    try {
        return &Blueprint::load(world, path)->instantiate(parent);
    } catch (...) {
        world.report(Failure::current(), path);
        return nullptr;
    }
}

std::string constructTemplatePath(const std::string& path) {
    AssetManager* assets = AssetManager::instance();
    // For a theme blueprint the result differs from the given path only if a loaded manifest lists
    // a bundle for it.
    return assets && path.starts_with(AssetSettings::blueprintThemePrefix)
               ? assets->constructAssetPath(false, path, ".blueprint")
               : path;
}

}
