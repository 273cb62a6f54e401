/*
 * Finds which bundles the given holes lack, downloads them behind a touch lock and moves a bar
 * along with the bytes received. Only when something is missing does a request cancel other
 * downloads and start its own. From then on `update` polls the byte count, while promise callbacks
 * finish the bar, report a failure or start over after a new release. Both sides share the byte
 * counters and `downloadComplete`, which are reset before the download starts.
 */
#include "ui/widgets/DownloadBarController.h"

#include "assets/AssetManager.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "physics/course/LoadHoleManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<DownloadBarController> downloadBarController("DownloadBarController");

static constexpr Seconds fillTime = 0.2s;

void DownloadBarController::created() {
    bar = node().getOrAdd<BarLook>();
    fill(0);
    node().setActive(false);
}

Promise<> DownloadBarController::downloadCoursesIfNeeded(const std::vector<CourseHoleInfo>& courseHoleInfos,
                                                         bool& downloadRequired) try {
    Instant began = TimeUtil::now();
    auto& assets = *AssetManager::instance();
    // A set, so that a hole named twice is looked up once.
    OrderedSet<std::string> paths;
    for (auto& [course, hole] : courseHoleInfos) paths.Add(LoadHoleManager::constructHolePath(false, course, hole));
    auto missing = assets.downloads().getBundlesToDownload({paths.begin(), paths.end()}, true);
    // Written before the function returns and not touched by the callbacks, so the caller may pass
    // a local variable and read it at once.
    downloadRequired = missing.Count() > 0;
    if (!downloadRequired) return Promise<>::resolved();
    assets.downloads().cancelBundleDownloads();
    return download({missing.begin(), missing.end()})
        .then(this,
              [began] {
                  AnalyticsUtils::post("dlc", {{"WHAT", "total_time"}, {"TIME", toSeconds(TimeUtil::now() - began)}});
                  // Resumes the one interrupted by this.
                  if (auto* flow = FlowManager::instance()) flow->downloadInitialAssets();
              })
        .catchError(this, [this, courseHoleInfos](const Failure& failure) {
            // An abort for a new release arrives here as DownloadAbortedException. `download`
            // turns its other failures into a NonFatalException after its popup, and these are
            // passed on.
            return failure.as<DownloadAbortedException>() ? beginAnew(courseHoleInfos) : Promise<>::rejected(failure);
        });
} catch (const std::exception&) {
    downloadRequired = false;
    return Promise<>::rejected(Failure::current());
}

// Another release has come, whose bundles have other names.
Promise<> DownloadBarController::beginAnew(const std::vector<CourseHoleInfo>& holes) {
    // The callback shares this lock, so touches stay locked after `download` has released its own,
    // until the manifest is settled and the holes are requested again.
    const auto stillLocked = std::make_shared<InputLock>(RELEASE_LOCK, false);
    return AssetManager::instance()->ensureCorrectManifest().then(this, [this, holes, stillLocked](bool) {
        bool isNeeded = false;
        const Promise<> there = downloadCoursesIfNeeded(holes, isNeeded);
        // The aborted download left the bar on screen, and with nothing missing no new download
        // would hide it.
        if (!isNeeded) node().setActive(false);
        return there;
    });
}

Promise<> DownloadBarController::bringHoles(const std::vector<CourseHoleInfo>& holes, Node& whileDownloading) {
    bool isNeeded = false;
    const Promise<> there = downloadCoursesIfNeeded(holes, isNeeded);
    whileDownloading.setActive(isNeeded);
    return there.finally(&whileDownloading, [shown = &whileDownloading] { shown->setActive(false); });
}

Promise<> DownloadBarController::download(const std::vector<std::string>& bundles) {
    lock = InputLock(DOWNLOAD_BAR_LOCK, false);
    Promise<> done("download bar");
    auto& downloads = AssetManager::instance()->downloads();
    downloadComplete = false;
    previousTotalBytesDownloaded = 0;
    totalBytesToDownload = downloads.getSizesOfBundles(bundles);
    fill(0);
    node().setActive(true);
    UISounds::playSfx("Golf_UI_DownloadAssetsStart");
    downloads.downloadBundles(bundles, &DownloadBarController::report)
        .then(this,
              [this, done] {
                  downloadComplete = true;
                  // The promise resolves only after the bar has run to its end, 0.2 seconds later.
                  // The lock does not wait for that.
                  fillTo(1, [this, done] {
                      node().setActive(false);
                      UISounds::playSfx("Golf_UI_DownloadAssetsComplete");
                      done.resolve();
                  });
              })
        .catchError(this,
                    [this, bundles, done](const Failure& failure) {
                        // Stops `update` from moving the bar further. An abort for a new release
                        // is rejected without a popup, since `downloadCoursesIfNeeded` starts over
                        // by itself; for other failures `done` waits until the popup is answered.
                        downloadComplete = true;
                        if (failure.as<DownloadAbortedException>() && AssetManager::instance()->isNewerAnnounced())
                            return done.reject(failure);
                        std::string names;
                        for (auto& name : bundles) names += name;
                        AnalyticsUtils::post("dlc-failure", {{"WHAT", "DownloadBar Failure on bundles (" + names +
                                                                          "): " + failure.message()}});
                        // The lock is released without waiting for the answer, so the player can
                        // touch the popup.
                        UIManager::instance()
                            ->openGenericPopup(translate("common", "alert"), translate("system", "download-error"))
                            .then(this, [this, done](const std::optional<std::string>&) {
                                node().setActive(false);
                                done.reject(NonFatalException("Failed to download asset bundles"));
                            });
                    })
        .finally(this, [this] { lock.release(); });
    return done;
}

void DownloadBarController::update() {
    if (downloadComplete || totalBytesToDownload < 1 || previousTotalBytesDownloaded >= totalBytesToDownload) return;
    std::int64_t bytes = AssetManager::instance()->downloads().bytesDownloaded();
    // 30 of 120 million bytes fill a quarter. If the count drops from 40 to 10 million, the bar
    // waits until more than 40 million have come.
    if (bytes > previousTotalBytesDownloaded) fillTo(std::min(1.0f, float(bytes) / float(totalBytesToDownload)));
    // The bar does not go back when a bundle starts over.
    previousTotalBytesDownloaded = std::max(bytes, previousTotalBytesDownloaded);
}

void DownloadBarController::fill(float share) {
    filled = share;
    if (bar) bar->setShareAtOnce(share);
}
void DownloadBarController::fillTo(float share, std::function<void()> then) {
    // The new tween starts from the share shown now, so the bar does not jump and no older tween
    // pulls against it.
    fillTween.kill();
    fillTween = tween(this, filled, share, fillTime, [this](float amount) { fill(amount); });
    if (then) fillTween.onComplete(std::move(then));
}

// In ".../courses/heron_03_<hash>", course and hole stand before the last part.
void DownloadBarController::report(const LargeFileDownloadStatus& status) {
    Json::Object event{{"WHAT", "unknown"}};
    if (status.destination.find("courses") != std::string::npos) {
        std::vector<std::string> names{""};
        for (char c : status.destination)
            if (c == '/' || c == '_')
                names.emplace_back();
            else
                names.back() += c;
        // For ".../courses/heron_03_ab12" the last three parts are heron, 03 and ab12, so the
        // third from the end is the course and the second from the end the hole. With fewer than
        // three parts both are left empty.
        bool isHole = names.size() >= 3;
        event = {{"WHAT", "asset_time"},
                 {"COURSE", isHole ? names[names.size() - 3] : ""},
                 {"HOLE", isHole ? names[names.size() - 2] : ""}};
    }
    event["SIZE"] = status.currentlyDownloadedBytes;
    event["TIME"] = status.getTotalDownloadTime();
    AnalyticsUtils::post("dlc", event);
}

}
