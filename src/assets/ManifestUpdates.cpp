/*
 * Finds out which manifest is released, fetches it and puts it in place of the present one.
 * downloadManifest() does this for the start and for updateManifest(), which
 * ensureCorrectManifest() runs when a newer release was announced; useRelease() switches to a
 * given release instead. Both ways end in install(), which closes the bundles, saves the manifest
 * and only then makes it current. `fetchingUpdatedManifest` holds the running update, so that
 * later callers join it or wait. Two counters, notices heard and notices handled, record whether
 * the server has to be asked again.
 */
#include "assets/AssetManager.h"
#include "core/Log.h"
#include "engine/picture/Model.h"
#include "engine/text/PlainText.h"

// Decides which content the game uses. The manifest is compared with the released one at the start, and whenever the
// server asks for it.
namespace Game {

namespace {

constexpr int attempts = 2;
constexpr auto longestWait = 20s;

Promise<int> downloadReleasedBundleManifestId(World& world, const std::string& url) {
    return world.part<Network>()
        .send({.url = url, .timeout = longestWait})
        .then(detached([](const HttpResponse& response) {
            if (response.status != 200)
                throw std::runtime_error(
                    "AssetManager: BundleManifest: Some error happened and we couldnt load the manifest id file. "
                    "status code " +
                    codeOf(response));
            std::string_view text = response.body;
            constexpr std::string_view blanks = " \t\r\n";
            // Blanks and one plus sign are cut off: " +42\r\n" becomes "42". For a text of blanks
            // alone the first search finds nothing and min() limits the cut to the whole text; the
            // second search then gives npos, and npos + 1 is 0, which leaves it empty.
            text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
            text = text.substr(0, text.find_last_not_of(blanks) + 1);
            if (text.starts_with('+')) text.remove_prefix(1);
            auto id = readNumber<int>(text);
            if (!id)
                throw std::runtime_error(
                    "AssetManager: BundleManifest: Failed to parse a number for the released bundle manifest. status "
                    "code " +
                    codeOf(response));
            return *id;
        }));
}

using Manifest = std::shared_ptr<const BundleManifest>;

std::string fileOfManifest(int id) { return "manifest_" + std::to_string(id) + ".json"; }

// None if the server does not have it, where that is expected.
enum class Missing { Fails, IsNone };
Promise<Manifest> loadManifestUrl(World& world, const std::string& url, Missing missing = Missing::Fails) {
    return world.part<Network>()
        .send({.url = url, .timeout = longestWait})
        .then(detached([url, missing](const HttpResponse& response) -> Manifest {
            // Null is an answer here and not a failure, so a caller that expects a missing
            // manifest does not try again.
            if (response.status == 404 && missing == Missing::IsNone) return nullptr;
            if (response.status != 200)
                throw std::runtime_error(
                    "AssetManager: BundleManifest: Some error happened and we couldnt load manifest file " + url +
                    ". status code " + codeOf(response));
            return std::make_shared<const BundleManifest>(BundleManifest::read(response.body));
        }));
}

}

// Installs the wanted manifest, or else the released one, if it is not the present one. Where the server does not tell
// which one is released, the present one stays. If the manifest cannot be had, there is none afterwards.
Routine AssetManager::downloadManifest(std::optional<int> wanted) {
    AssetSettings& setup = settings();
    bundleDownloads->newManifest = nullptr;
    // Skipped when the caller already named a manifest. Otherwise a failed request is logged and
    // tried once more.
    for (int i = 0; i < attempts && !wanted; ++i) {
        // The promise is kept in a variable because its value is read after the wait.
        const auto id = downloadReleasedBundleManifestId(world(), setup.createManifestUrl(setup.bundleName));
        try {
            co_await id;
            wanted = id.value();
        } catch (...) {
            LOG_WARNING(Failure::current().message());
        }
    }
    if (!wanted) {
        ++noticesHeard;  // so that the next hole asks again
        co_return;
    }
    const int own = getManifestId();
    LOG_INFO("AssetManager: released manifest Id is " + std::to_string(*wanted) + " and my version is " +
             std::to_string(own));
    if (*wanted == own) co_return;
    // A lower number is logged but still installed, so the server can go back to an earlier
    // release.
    if (*wanted < own)
        LOG_ERROR("AssetManager: released manifest Id (" + std::to_string(*wanted) + ") is less than my version (" +
                  std::to_string(own) + ")");

    const std::string file = fileOfManifest(*wanted), what = std::to_string(*wanted) + ":(" + file + "))";
    for (int i = 0; i < attempts; ++i) {
        LOG_INFO("AssetManager: Attempting to download manifest data for manifest (" + what);
        const auto manifest = loadManifestUrl(world(), setup.createBundleUrl(file));
        try {
            co_await manifest;
        } catch (...) {
            LOG_WARNING(Failure::current().message());
        }
        LOG_INFO("AssetManager: Done trying to download manifest data for manifest (" + what);
        // Only a failed download leads to another attempt. Once the manifest has arrived the
        // routine ends, even if install() could not save it.
        if (!manifest.isResolved()) continue;
        install(manifest.value());
        co_return;
    }
    LOG_ERROR("AssetManager: Could not load manifest file " + std::to_string(*wanted) + ". This will be fatal");
    // Reached only after both attempts failed. The manifest in memory is dropped, but the stored
    // file is not touched here.
    setup.loadedBundleManifest = nullptr;
}

// Replaces the current manifest. The steps depend on their order: the bundles are closed before
// their files may be deleted, and the new manifest becomes current only after it was saved.
void AssetManager::install(Manifest manifest, OldBundles old) {
    bundles->closeAll();
    AssetSettings& setup = settings();
    bundleDownloads->newManifest = manifest;
    // First: if the process ends in here, the next start installs it again.
    if (old == OldBundles::Go) removeOldAssetBundles(*manifest);
    try {
        manifest->saveManifest(world().part<DataFolder>(),
                               BundleDownloads::getDownloadedBundlePath(AssetSettings::assetBundleFilename));
    } catch (const std::exception& error) {
        // A manifest that could not be saved is not used, and the old one is not kept either,
        // since its bundles may be deleted by now. The exception is stored for later, and the
        // caches below are not cleared.
        setup.loadedBundleManifest = nullptr;
        manifestException = Failure::current();
        LOG_ERROR("Exception saving DLC manifest " + std::string(error.what()));
        return;
    }
    setup.loadedBundleManifest = std::move(manifest);
    bundleDownloads->newManifest = nullptr;
    // What was loaded earlier may come from the old bundles, so it is forgotten once the new
    // manifest is in place.
    world().part<Blueprints>().forget();
    world().part<Pictures>().forget();
    world().part<Models>().forget();
}

// Deletes downloaded files that the new manifest does not list. An empty manifest deletes nothing;
// otherwise it would clear the whole folder.
void AssetManager::removeOldAssetBundles(const BundleManifest& manifest) {
    if (manifest.deployedBundles.empty()) return;
    namespace fs = std::filesystem;
    auto& folder = world().part<DataFolder>();
    fs::path root = folder.at(BundleDownloads::getDownloadedBundlePath(""));
    std::error_code ignored;
    std::vector<std::string> old;
    // The names are collected first and deleted afterwards, because changing a folder during the
    // iteration can disturb it. With the error code, a missing root folder gives an iterator that
    // is already at its end.
    for (fs::recursive_directory_iterator file(root, ignored), end; file != end; file.increment(ignored)) {
        // The relative path with forward slashes has the form of the manifest's keys on each
        // platform.
        std::string name = file->path().lexically_relative(root).generic_string();
        if (file->is_regular_file(ignored) && file->path().filename() != AssetSettings::assetBundleFilename &&
            !manifest.deployedBundles.contains(name))
            old.push_back(name);
    }
    for (auto& name : old) {
        folder.remove(BundleDownloads::getDownloadedBundlePath(name));
        // The downloads must forget the bundle too, or their records would disagree with the disk.
        bundleDownloads->forget(name);
    }
}

Promise<std::string> AssetManager::downloadAllBundlesForNewManifest() {
    auto& wanted = bundleDownloads->newManifest;
    if (!wanted) return Promise<std::string>::resolved("No new manifest. Nothing to do.");
    auto& own = settings().loadedBundleManifest;
    // Without a present manifest an empty one stands in, so every bundle of the new one counts as
    // missing. Only names are compared: a bundle that keeps its name is not fetched again, even if
    // its size differs.
    return bundleDownloads->downloadBundles((own ? *own : BundleManifest()).itemsNotPresentInMyBundles(*wanted));
}

// Takes the shared pointer by value. A failure is logged and goes no further, so whoever waits for
// this routine does not learn of it.
Routine AssetManager::downloadAllBundles(std::shared_ptr<const BundleManifest> manifest) {
    std::vector<std::string> names;
    for (auto& [name, entry] : manifest->deployedBundles) names.push_back(name);
    const auto all = bundleDownloads->downloadBundles(names);
    try {
        co_await all;
    } catch (...) {
        LOG_ERROR("AssetManager: " + Failure::current().message());
    }
}

Promise<bool> AssetManager::ensureCorrectManifest() {
    if (!settings().runningFromDLC || !isNewerAnnounced()) return Promise<bool>::resolved(false);
    // Running downloads belong to the manifest that is about to be replaced. They are cancelled
    // even if an update is already under way.
    bundleDownloads->cancelBundleDownloads();
    if (fetchingUpdatedManifest) return *fetchingUpdatedManifest;
    Promise<bool> updating("manifest update");
    // Must be set before the routine starts, because updateManifest() reads it. The local copy is
    // returned, since the routine may have cleared the member by then.
    fetchingUpdatedManifest = updating;
    startRoutine(updateManifest());
    return updating;
}

Promise<> AssetManager::useRelease(int manifestId) {
    // Two installations must not overlap. After the running update the whole method runs again,
    // because that update may have brought the wanted release already.
    if (fetchingUpdatedManifest)
        return fetchingUpdatedManifest->then(this, [this, manifestId](bool) { return useRelease(manifestId); });
    if (!settings().runningFromDLC || manifestId <= 0 || manifestId == getManifestId()) return Promise<>::resolved();
    const auto ask = [this, manifestId] {
        return loadManifestUrl(world(), settings().createBundleUrl(fileOfManifest(manifestId)), Missing::IsNone);
    };
    // A failed request is repeated once, and a second failure rejects the result. If the server
    // does not have the manifest, the present one stays.
    return ask()
        .catchError(this,
                    [ask](const Failure& failure) {
                        LOG_WARNING(failure.message());
                        return ask();
                    })
        .then(this, [this](const Manifest& manifest) {
            if (!manifest) return;
            // The old files stay on disk, so that going back to the other release need not
            // download them again.
            install(manifest, OldBundles::Stay);
            // Counts as a notice, so that the released manifest is asked for again later.
            ++noticesHeard;
        });
}

Routine AssetManager::updateManifest() {
    // The count is taken before the wait. If 3 notices were heard now and a 4th comes during the
    // download, 3 are marked as handled and the 4th still leads to another update.
    // downloadManifest() uses this too, when it raises the count after a failure.
    const int noticesBefore = noticesHeard, idBefore = getManifestId();
    co_await downloadManifest();
    auto updating = *fetchingUpdatedManifest;
    // Cleared before the promise is resolved, so that a waiting useRelease() does not find this
    // finished update and wait for it again.
    fetchingUpdatedManifest.reset();
    noticesHandled = noticesBefore;  // notices that came meanwhile count next time
    const bool isLoaded = settings().loadedBundleManifest != nullptr;
    if (!isLoaded) throwFailIfNoManifest();
    // True only if the number changed: 7 before and 9 after gives true, 7 and 7 gives false.
    updating.resolve(isLoaded && getManifestId() != idBefore);
}

}
