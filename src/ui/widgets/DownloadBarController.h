#pragma once
#include "assets/BundleDownloads.h"
#include "engine/interface/Look.h"
#include "engine/tween/Tween.h"
#include "ui/views/InputLockManager.h"

namespace Game {

// Downloads the holes that are about to be played, and shows the progress. Touches are locked while it runs. There is
// one download at a time. Stands on a ProgressBar.
class DownloadBarController : public Component {
public:
    struct CourseHoleInfo {
        std::string courseAsset;
        int hole = 0;
    };
    static constexpr const char *DOWNLOAD_BAR_LOCK = "DOWNLOAD_BAR_LOCK",
                                *RELEASE_LOCK = "DOWNLOAD_BAR_RELEASE_LOCK";  // until it begins anew

    void created() override;
    void update() override;

    // Resolves at once when everything is there; then `downloadRequired` is false. Rejected after the player was told
    // of the failure.
    Promise<> downloadCoursesIfNeeded(const std::vector<CourseHoleInfo>& courseHoleInfos, bool& downloadRequired);
    // The same for a bar within an element that is only shown during the download. Holes may be named several times.
    Promise<> bringHoles(const std::vector<CourseHoleInfo>& holes, Node& whileDownloading);
    // Rejected with DownloadAbortedException when the bundles are no longer wanted, because another release has come.
    Promise<> download(const std::vector<std::string>& bundles);

    static void describe(Fields<DownloadBarController>&) {}

private:
    Promise<> beginAnew(const std::vector<CourseHoleInfo>& holes);
    void fill(float share);
    void fillTo(float share, std::function<void()> then = nullptr);
    static void report(const LargeFileDownloadStatus& status);

    Ref<BarLook> bar;
    float filled = 0;
    InputLock lock;  // ends with the bar, whose screen may close meanwhile
    bool downloadComplete = true;
    std::int64_t previousTotalBytesDownloaded = 0, totalBytesToDownload = 0;
    Tween fillTween;
};

}
