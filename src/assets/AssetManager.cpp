/*
 * Builds the helpers for bundles, downloads and pictures, readies the content at the start and
 * clears it from the device. created() must run first, since the other methods use the helpers
 * untested. startupInitializer() then loads the stored manifest and, where downloaded content is
 * used, installs or fetches the wanted one, while update() moves pictures and downloads forward.
 * The questions about the manifest can be asked at any time, as they allow for its absence.
 */
#include "assets/AssetManager.h"

#include "core/Log.h"
#include "core/startup/StartupInitializerManager.h"
#include "engine/files/Preferences.h"

namespace Game {

static constexpr const char *versionKey = "ASSET_VERSION", *gitHashKey = "GIT_HASH";

void AssetManager::created() {
    SceneBehaviourSingleton::created();
    bundles = std::make_unique<LoadedBundles>(world());
    bundleDownloads = std::make_unique<BundleDownloads>(world());
    streamedAssets =
        std::make_unique<StreamedAssets>(world(), [this](const Failure& failure) { onDLCFailedToDownload(failure); });
    streamedAssets->loadByPath = [this](const std::string& path) { return load<Image>(path); };
    // Subscribes before the managers that react to the same event, because they ask here whether there is new content.
    if (settings().runningFromDLC && EventHub::instance())
        EventHub::instance()->subscribe<DLCManifestUpdatedEvent>(
            this, [this](const DLCManifestUpdatedEvent&) { ++noticesHeard; });
    addInitializer();
}

void AssetManager::addInitializer() {
    if (auto* initializers = StartupInitializerManager::instance())
        initializers->addInitializer<>(this, &AssetManager::startupInitializer);
}

Routine AssetManager::startupInitializer() {
    AssetSettings& setup = settings();
    auto& preferences = world().part<Preferences>();
    // A change in either value is enough. The files are deleted before the new values are saved,
    // so a start that is cut short between the two deletes again next time.
    if (preferences.text(versionKey) != setup.generatedVersionString || preferences.text(gitHashKey) != setup.gitHash) {
        deleteCachedLocFiles();
        preferences.set(versionKey, setup.generatedVersionString);
        preferences.set(gitHashKey, setup.gitHash);
        preferences.save();
    }
    setup.loadedBundleManifest = std::make_shared<const BundleManifest>(BundleManifest::loadManifestFile(
        world().part<DataFolder>(), BundleDownloads::getDownloadedBundlePath(AssetSettings::assetBundleFilename)));
    // Called in both modes, with the stored manifest in place but before a newer one replaces it.
    if (setup.initCallback) setup.initCallback(*this);
    if (!setup.runningFromDLC) co_return;
    // A given manifest is used only if no release number was set as well; the number wins.
    if (runtimeManifestOverride && !manifestIdToFetchOverride)
        install(runtimeManifestOverride);
    else
        co_await downloadManifest(manifestIdToFetchOverride);
    removeCorruptedAssetBundles();
}

void AssetManager::update() {
    streamedAssets->step();
    bundleDownloads->step();
}

void AssetManager::destroyed() {
    // Routines stop first, because one that is still waiting could otherwise go on with helpers
    // that are gone.
    stopAllRoutines();
    streamedAssets.reset();
    bundleDownloads.reset();
    bundles.reset();
    SceneBehaviourSingleton::destroyed();
}

int AssetManager::getManifestId() const {
    auto& manifest = settings().loadedBundleManifest;
    // A manifest with the number 0 is loaded but not valid, since isManifestValid asks for more
    // than 0.
    return manifest ? manifest->manifestId : -1;
}

std::vector<std::string> AssetManager::allManifestAssets() const {
    std::vector<std::string> assets;
    if (auto& manifest = settings().loadedBundleManifest)
        for (auto& [asset, bundle] : manifest->assetToBundleMap) assets.push_back(asset);
    return assets;
}

bool AssetManager::throwFailIfNoManifest() {
    if (!settings().runningFromDLC || isManifestValid()) return false;
    onDLCFailedToDownload(std::runtime_error("Aborting because we never loaded the manifest"));
    return true;
}

// Deletes a bundle if the game died while it was reading from it.
void AssetManager::removeCorruptedAssetBundles() {
    auto& preferences = world().part<Preferences>();
    const std::string name = preferences.text(lastAttemptedBundleLoad);
    if (name.empty()) return;
    // The name becomes part of a path to delete, so one that would lead out of the folder is
    // refused. Either way the preference is removed below, and the next start does not meet it
    // again.
    if (isSafeContentName(name)) {
        LOG_WARNING("AssetManager: About to delete suspected corrupted asset bundle => " + name + " bundlePath => " +
                    BundleDownloads::getDownloadedBundlePath(name));
        dropBrokenBundle(name);
    } else {
        LOG_ERROR("AssetManager: refused to delete a bundle outside its folder: " + name);
    }
    preferences.remove(lastAttemptedBundleLoad);
    preferences.save();
}

void AssetManager::deleteDownloadedAssets() {
    streamedAssets->unloadUnusedStreamedAssetCache();
    streamedAssets->deleteAllCachedStreamedAssets();
}

void AssetManager::deleteCachedLocFiles() {
    Folder folder = world().part<DataFolder>().inside("Localization");
    for (auto& file : folder.files()) folder.remove(file);
}

void AssetManager::deleteAssetBundles() {
    // The bundles are closed and forgotten before their folder is deleted, so none is still open
    // on a file that goes.
    bundles->closeAll();
    bundleDownloads->forgetAll();
    if (!world().part<DataFolder>().remove("DownloadedAssets/DownloadedBundles"))
        throw std::runtime_error("There are no downloaded bundles");
}

}
