#pragma once
#include "assets/GameAssetManager.h"
#include "engine/interface/Look.h"
#include "engine/interface/Picture.h"
#include "engine/tween/Tween.h"

namespace Game {

// What the bar asks of the interface around it. Its owners put themselves here.
struct DownloadBarParts {
    std::function<void(const std::string& key)> addInputLock;  // without the sign that something is loading
    std::function<void(const std::string& key)> removeInputLock;
    std::function<void(const std::string& clip)> playSound;
    // Resolves when the player has read it.
    std::function<Promise<>(const std::string& title, const std::string& text)> alert;
    std::function<void()> downloadInitialAssets;  // in the background, where the bar interrupted it
    std::function<void(const std::string& name, const Json& parameters)> postEvent;
};

// Before a round: brings the holes to the device that will be played, and shows how far it is. Touches are locked while
// it runs. One download at a time. It stands on the bar: a ProgressBar, or an image that fills.
class DownloadBarController : public Component {
public:
    struct CourseHoleInfo {
        std::string courseAsset;
        int hole = 0;
    };
    static constexpr const char* DOWNLOAD_BAR_LOCK = "DOWNLOAD_BAR_LOCK";

    void created() override;
    void update() override;
    void destroyed() override { unlock(); }  // its screen may go while it runs

    // Resolved at once when all is there, and then `downloadRequired` is false. Rejected after the player was told.
    Promise<> downloadCoursesIfNeeded(const std::vector<CourseHoleInfo>& courseHoleInfos, bool& downloadRequired);
    Promise<> download(const std::vector<std::string>& bundles);

    static void describe(Fields<DownloadBarController>& f);

private:
    void unlock();
    void fill(float share);
    void fillTo(float share, std::function<void()> then = nullptr);
    static void report(const LargeFileDownloadStatus& status);

    Ref<Picture> fillImage;
    Ref<BarLook> bar;
    float filled = 0;
    bool downloadComplete = true, isLocked = false;
    std::int64_t previousTotalBytesDownloaded = 0, totalBytesToDownload = 0;
    Tween fillTween;
};

}
