#pragma once
#include <stop_token>

#include "assets/AssetSettings.h"
#include "assets/FauxQueue.h"
#include "core/collections/OrderedSet.h"
#include "engine/async/Promise.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"

namespace Game {

class PartFile;

std::string codeOf(const HttpResponse& response);  // its status for messages; empty when no answer came

// One bundle on its way to the device.
struct LargeFileDownloadStatus {
    using Pointer = std::shared_ptr<LargeFileDownloadStatus>;
    Promise<> promise;  // rejected when it failed for good, and with DownloadAbortedException when it was cancelled
    std::int64_t sizeFromManifest = 0, currentlyDownloadedBytes = 0;
    std::string url, destination;             // the file below the data folder
    std::string shortName;                    // its last part, by which downloads are told apart
    std::string status = "Starting Stepper";  // for the log
    int retryCount = 0;
    Instant startTime{}, endTime{};
    // After each transfer that ended whole.
    std::function<void(const LargeFileDownloadStatus&)> downloadCompleteCallback;

    bool fileMatches(std::string_view bundle) const;
    float getTotalDownloadTime() const;  // seconds; -1 before all bytes are there

private:
    friend class BundleDownloads;
    int request = 0;  // answers of an older one count for nothing
    std::shared_ptr<PartFile> part;
    std::optional<HttpResponse> answer;  // waits until the part is written
    std::stop_source cancel;
    std::optional<double> retryAt;  // by the monotonic clock
};

struct AssetDownloadInfo {
    int numberOfBundlesDownloaded = 0;
    std::int64_t totalBytesDownloaded = 0;
    double secondsRequiredToDownload = 0;
    Instant downloadStartTime{}, downloadCompleteTime{};
};

// Brings bundles to the device: what was asked for last comes first, a few at a time, each into a temporary file that
// takes its place once it has the right size.
class BundleDownloads : public Object {
public:
    static constexpr int MAX_CONCURRENT_BUNDLES = 3;
    using Status = LargeFileDownloadStatus::Pointer;
    using Callback = std::function<void(const LargeFileDownloadStatus&)>;

    explicit BundleDownloads(World& world);
    ~BundleDownloads();
    void step();  // each frame

    OrderedSet<std::string> getBundlesToDownload(const std::vector<std::string>& requestedAssets, bool checkIfExists);
    bool downloadRequiredForAssets(const std::vector<std::string>& requiredAssets) {
        return getBundlesToDownload(requiredAssets, true).Count() > 0;
    }
    Promise<std::string> downloadBundlesForAssets(const std::vector<std::string>& assetPaths);
    // Those named first arrive first, before all that were asked for earlier. Resolves when all are there.
    Promise<std::string> downloadBundles(const std::vector<std::string>& bundles,
                                         Callback downloadCompleteCallback = nullptr);
    // Holds the frame. Answers and callbacks of others run meanwhile, inside this call.
    enum class Outcome { Done, Failed, Aborted };
    Outcome downloadBundlesForAssetsBlocking(const std::vector<std::string>& assetPaths);

    Status statusForBundle(std::string_view bundle) const;  // none for one that nobody asked for
    bool downloadedAlreadyThisSession(std::string_view bundle) const;
    void setBundleAlreadyDownloaded(const std::string& bundle);
    void forget(std::string_view bundle);  // its file is gone: it may be downloaded again
    void forgetAll() { _downloadsDone.clear(); }

    std::int64_t getSizesOfBundles(const std::vector<std::string>& bundles) const;
    std::int64_t bytesDownloaded() const { return _bytesDownloaded; }  // of the last batch
    std::int64_t totalBytesToDownload() const { return _totalBytesToDownload; }
    AssetDownloadInfo getAssetDownloadInfo() const;
    bool downloadsActive() const { return !_downloadsInProgress.empty() || _downloadQueue.any(); }

    int pauseAllDownloads();  // begun ones start over later; both give how often it is paused
    int resumeAllDownloads(bool force);
    void cancelBundleDownloads();  // all of them; their promises are rejected at once

    static std::string getDownloadedBundlePath(std::string_view name);  // below the data folder
    // When one is being installed, its bundles are the ones that count.
    std::shared_ptr<const BundleManifest> newManifest;

private:
    const BundleManifest* wanted() const;
    Status download(const std::string& name, Callback callback);
    void doLargeFileDownload(const Status& status);
    void send(const Status& status);
    void receive(const Status& status, const HttpResponse& head, std::string_view fragment);
    void settle(const Status& status);
    void onLargeFileDownloadComplete(const Status& status, const HttpResponse& response);
    void retry(const Status& status, const HttpResponse& response);
    void finishTransfer(const Status& status);
    void startOver(const Status& status, const std::string& reason);
    template <class Exception = std::runtime_error>
    void fail(const Status& status, const std::string& reason);
    void countBytes(LargeFileDownloadStatus& status, std::int64_t bytes);
    void abandon(LargeFileDownloadStatus& status);
    void restoreSleepSetting();

    World& world;
    const Folder& folder;
    AssetSettings& settings;
    FauxQueue<Status> _downloadQueue;
    std::vector<Status> _downloadsDone, _downloadsInProgress;
    std::int64_t _bytesDownloaded = 0, _totalBytesToDownload = 0;
    int _numBundlesToDownload = 0, downloadsPaused = 0;
    double _secondsRequiredToDownload = 0;
    Instant _downloadStartTime{}, _downloadCompleteTime{};
    std::optional<int> _origSleepSetting;  // of the screen, which stays awake during a batch
};

}
