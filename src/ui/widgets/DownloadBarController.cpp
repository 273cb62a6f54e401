#include "ui/widgets/DownloadBarController.h"

#include "core/Failures.h"
#include "core/time/TimeUtil.h"
#include "engine/describe/Json.h"
#include "physics/course/CourseManager.h"
#include "physics/course/LoadHoleManager.h"

namespace Game {

static const ComponentClass<DownloadBarController> downloadBarController("DownloadBarController");

static constexpr Seconds fillTime = 0.2s;

static DownloadBarParts& barParts() { return World::current().part<DownloadBarParts>(); }

template <class F, class... A>
static void tell(const F& listener, const A&... what) {
    if (listener) listener(what...);
}

void DownloadBarController::created() {
    if (!fillImage) fillImage = node().get<Picture>();
    bar = node().get<BarLook>();
    fill(0);
    node().setActive(false);
}

Promise<> DownloadBarController::downloadCoursesIfNeeded(const std::vector<CourseHoleInfo>& courseHoleInfos,
                                                         bool& downloadRequired) try {
    Instant began = TimeUtil::now();
    auto& assets = *AssetManager::instance();
    OrderedSet<std::string> paths;
    for (auto& [course, hole] : courseHoleInfos)
        if (!CourseManager::bypassAssetBundlesForCourseHole(course, hole))
            paths.Add(LoadHoleManager::constructHolePath(false, course, hole));
    auto missing = assets.downloads().getBundlesToDownload({paths.begin(), paths.end()}, true);
    downloadRequired = missing.Count() > 0;
    if (!downloadRequired) return Promise<>::resolved();
    assets.downloads().cancelBundleDownloads();
    return download({missing.begin(), missing.end()}).then(this, [began] {
        tell(barParts().postEvent, "dlc",
             Json::object({{"WHAT", "total_time"}, {"TIME", toSeconds(TimeUtil::now() - began)}}));
        tell(barParts().downloadInitialAssets);
    });
} catch (const std::exception&) {
    downloadRequired = false;
    return Promise<>::rejected(Failure::current());
}

Promise<> DownloadBarController::download(const std::vector<std::string>& bundles) {
    isLocked = true;
    tell(barParts().addInputLock, DOWNLOAD_BAR_LOCK);
    Promise<> done("download bar");
    auto& downloads = AssetManager::instance()->downloads();
    downloadComplete = false;
    previousTotalBytesDownloaded = 0;
    totalBytesToDownload = downloads.getSizesOfBundles(bundles);
    fill(0);
    node().setActive(true);
    tell(barParts().playSound, "Golf_UI_DownloadAssetsStart");
    downloads.downloadBundles(bundles, &DownloadBarController::report)
        .then(this,
              [this, done] {
                  downloadComplete = true;
                  fillTo(1, [this, done] {
                      node().setActive(false);
                      tell(barParts().playSound, "Golf_UI_DownloadAssetsComplete");
                      done.resolve();
                  });
              })
        .catchError(
            this,
            [this, bundles, done](const Failure& failure) {
                downloadComplete = true;
                std::string names;
                for (auto& name : bundles) names += name;
                tell(barParts().postEvent, "dlc-failure",
                     Json::object({{"WHAT", "DownloadBar Failure on bundles (" + names + "): " + failure.message()}}));
                auto& alert = barParts().alert;
                auto read = alert ? alert("common.alert", "system.download-error") : Promise<>::resolved();
                read.then(this, [this, done] {
                    node().setActive(false);
                    done.reject(NonFatalException("Failed to download asset bundles"));
                });
            })
        .finally(this, [this] { unlock(); });
    return done;
}

void DownloadBarController::unlock() {
    if (std::exchange(isLocked, false)) tell(barParts().removeInputLock, DOWNLOAD_BAR_LOCK);
}

void DownloadBarController::update() {
    if (downloadComplete || totalBytesToDownload < 1 || previousTotalBytesDownloaded >= totalBytesToDownload) return;
    std::int64_t bytes = AssetManager::instance()->downloads().bytesDownloaded();
    if (bytes > previousTotalBytesDownloaded) fillTo(std::min(1.0f, float(bytes) / float(totalBytesToDownload)));
    // A bundle that starts over does not take it back.
    previousTotalBytesDownloaded = std::max(bytes, previousTotalBytesDownloaded);
}

void DownloadBarController::fill(float share) {
    filled = share;
    if (fillImage) fillImage->setFillAmount(share);
    if (bar) bar->setShareAtOnce(share);
}
void DownloadBarController::fillTo(float share, std::function<void()> then) {
    fillTween.kill();
    fillTween = tween(this, filled, share, fillTime, [this](float amount) { fill(amount); });
    if (then) fillTween.onComplete(std::move(then));
}

// ".../courses/heron_03_<hash>": course and hole stand before the last part.
void DownloadBarController::report(const LargeFileDownloadStatus& status) {
    Json event = Json::object({{"WHAT", "unknown"}});
    if (status.destination.find("courses") != std::string::npos) {
        std::vector<std::string> names{""};
        for (char c : status.destination)
            if (c == '/' || c == '_')
                names.emplace_back();
            else
                names.back() += c;
        bool isHole = names.size() >= 3;
        event = Json::object({{"WHAT", "asset_time"},
                              {"COURSE", isHole ? names[names.size() - 3] : ""},
                              {"HOLE", isHole ? names[names.size() - 2] : ""}});
    }
    event["SIZE"] = status.currentlyDownloadedBytes;
    event["TIME"] = status.getTotalDownloadTime();
    tell(barParts().postEvent, "dlc", event);
}

void DownloadBarController::describe(Fields<DownloadBarController>& f) {
    f.optional("fillImage", &DownloadBarController::fillImage);
}

}
