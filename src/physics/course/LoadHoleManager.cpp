/*
 * Loads a hole in steps: bring the release, download the bundles for its path, load the blueprint,
 * then report to the callback. With bundles bypassed only the last two steps run. Each load takes
 * a number, and answers that carry an older one are dropped, so a late result can't pass for the
 * current hole. The routine itself waits frame by frame until its load is complete or a newer one
 * has begun.
 */
#include "physics/course/LoadHoleManager.h"

#include "core/Failures.h"
#include "core/Log.h"
#include "engine/text/PlainText.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

static const ComponentClass<LoadHoleManager> loadHoleManagerClass("LoadHoleManager");

void chooseHole(const std::string& courseAssetName, int holeNumber, int manifestId) {
    auto& settings = *GolfGameSettings::instance();
    settings.currentCourseAssetName = courseAssetName;
    settings.currentHoleNumber = holeNumber;
    // Written on every call, so leaving the argument out sets 0 again and doesn't keep an earlier
    // choice.
    World::current().part<HoleRelease>().manifestId = manifestId;
}

std::string LoadHoleManager::constructHolePath(bool bypassAssetBundles, const std::string& course, int hole) {
    // Hole 7 becomes "/Hole07".
    return CourseParts::current().assets->constructAssetPath(
        bypassAssetBundles, "Blueprints/Courses/" + course + "/Hole" + formatted("%02d", hole), ".blueprint");
}

Routine LoadHoleManager::load(bool bypassAssetBundles, std::string course, int holeNumber, Callback receiver) {
    const int number = ++loads;
    loadComplete = false;
    callback = std::move(receiver);
    if (bypassAssetBundles) {
        startLoading(constructHolePath(true, course, holeNumber));
    } else {
        CourseParts::current().assets->unloadUnusedStreamedAssetCache();
        // Without a bring function the chain starts from a promise already kept. The release comes
        // first, since the bundles are to be taken from it.
        const HoleRelease& release = world().part<HoleRelease>();
        (release.bring ? release.bring(release.manifestId) : Promise<>::resolved())
            .then(this,
                  [course, holeNumber] {
                      const std::string path = constructHolePath(false, course, holeNumber);
                      return CourseParts::current().assets->downloadBundlesForAssets({path}).then(
                          detached([path] { return path; }));
                  })
            .then(this,
                  [this, number](const std::string& path) {
                      // A newer load may have begun during the download; then this path is no
                      // longer wanted.
                      if (number == loads) startLoading(path);
                  })
            .catchError(this, [this, number](const Failure& failure) {
                // An aborted download tells the callback of the failure, but only for the current
                // load and if it has not reported yet.
                if (!failure.as<DownloadAbortedException>())
                    CourseParts::current().assets->downloadBundlesFailed(failure);
                else if (number == loads && !loadComplete)
                    report(false, nullptr);
            });
    }
    while (!loadComplete && number == loads) co_await nextFrame();
}

void LoadHoleManager::startLoading(const std::string& path) {
    // Holds a Ref and not the bare pointer, as the manager may be gone when the answer comes. An
    // instance that nobody waits for any more is destroyed, or it would stay in the scene.
    CourseParts::current().assets->loadAsync(path,
                                             [manager = Ref<LoadHoleManager>(this), number = loads](Node* instance) {
                                                 if (manager && number == manager->loads)
                                                     manager->handleLoadComplete(instance);
                                                 else if (instance)
                                                     instance->destroy();
                                             });
}

void LoadHoleManager::handleLoadComplete(Node* instance) {
    Hole* hole = instance ? instance->get<Hole>() : nullptr;
    if (!hole) {
        const std::string isMissing = instance ? "False" : "True";
        LOG_ERROR("Failed to load hole. obj==null " + isMissing + " hole==null " + isMissing +
                  " holeComponent==null True");
        // The receiver gets only a Hole, so an instance without one would be left with no owner.
        if (instance) instance->destroy();
    }
    report(hole != nullptr, hole);
}

void LoadHoleManager::report(bool success, Hole* hole) {
    // Set before the call, since the receiver may start the next load, which sets it back to
    // false.
    loadComplete = true;
    // The callback is taken out of the field first, so a receiver that starts another load can't
    // overwrite the function that is running.
    if (auto receiver = std::move(callback)) receiver(success, hole);
}

}
