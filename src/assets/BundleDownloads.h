#pragma once
#include <functional>
#include <stop_token>
#include <vector>

#include "assets/AssetSettings.h"
#include "core/collections/OrderedSet.h"
#include "engine/async/Promise.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"

namespace Game {

// A queue that can be searched. Urgent items can be moved to the front.
template <class T>
class FauxQueue {
public:
    int count() const { return int(_internalList.size()); }
    bool any() const { return !_internalList.empty(); }
    void enqueue(T item) { _internalList.push_back(std::move(item)); }
    void cutQueue(T item) { _internalList.insert(_internalList.begin(), std::move(item)); }
    T dequeue() {  // throws std::out_of_range if it is empty
        T front = _internalList.at(0);
        _internalList.erase(_internalList.begin());
        return front;
    }
    // Moves the first equal item to the front. Does nothing if there is none.
    void toFront(const T& item) {
        auto found = std::ranges::find(_internalList, item);
        if (found != _internalList.end()) std::rotate(_internalList.begin(), found, found + 1);
    }
    bool contains(const T& item) const { return std::ranges::find(_internalList, item) != _internalList.end(); }
    template <class Match>
    T find(Match match) const {  // returns an empty T if nothing matches
        auto found = std::ranges::find_if(_internalList, match);
        return found == _internalList.end() ? T() : *found;
    }
    void clear() { _internalList.clear(); }

    auto begin() const { return _internalList.begin(); }
    auto end() const { return _internalList.end(); }

private:
    std::vector<T> _internalList;
};

class PartFile;

std::string codeOf(const HttpResponse& response);  // the HTTP status as text; empty if there was no answer

// A bundle that is being downloaded.
struct LargeFileDownloadStatus {
    using Pointer = std::shared_ptr<LargeFileDownloadStatus>;
    Promise<> promise;  // rejected if it failed for good, and with DownloadAbortedException if it was cancelled
    std::int64_t sizeFromManifest = 0, currentlyDownloadedBytes = 0;
    std::string url, destination;             // `destination`: the file, relative to the data folder
    std::string shortName;                    // the last part of the name, which identifies the download
    std::string status = "Starting Stepper";  // for the log
    int retryCount = 0;
    Instant startTime{}, endTime{};
    // Called after each transfer that has finished completely.
    std::function<void(const LargeFileDownloadStatus&)> downloadCompleteCallback;

    bool fileMatches(std::string_view bundle) const;
    float getTotalDownloadTime() const;  // seconds; -1 until all bytes are there

private:
    friend class BundleDownloads;
    int request = 0;  // answers to an older one are ignored
    std::shared_ptr<PartFile> part;
    std::optional<HttpResponse> answer;  // waits until the part has been written
    std::stop_source cancel;
    std::optional<double> retryAt;  // by the monotonic clock
};

struct AssetDownloadInfo {
    int numberOfBundlesDownloaded = 0;
    std::int64_t totalBytesDownloaded = 0;
    double secondsRequiredToDownload = 0;
    Instant downloadStartTime{}, downloadCompleteTime{};
};

// Downloads bundles to the device, a few at a time. Those that were asked for last come first. Each is written into a
// temporary file, which moves to its final place once it has the right size.
class BundleDownloads : public Object {
public:
    static constexpr int MAX_CONCURRENT_BUNDLES = 3;
    using Status = LargeFileDownloadStatus::Pointer;
    using Callback = std::function<void(const LargeFileDownloadStatus&)>;

    explicit BundleDownloads(World& world);
    ~BundleDownloads();
    void step();  // called each frame

    OrderedSet<std::string> getBundlesToDownload(const std::vector<std::string>& requestedAssets, bool checkIfExists);
    bool downloadRequiredForAssets(const std::vector<std::string>& requiredAssets) {
        return getBundlesToDownload(requiredAssets, true).Count() > 0;
    }
    Promise<std::string> downloadBundlesForAssets(const std::vector<std::string>& assetPaths);
    // Downloads these bundles before all that were asked for earlier, in the order of the list. Resolves when all of
    // them are there.
    Promise<std::string> downloadBundles(const std::vector<std::string>& bundles,
                                         Callback downloadCompleteCallback = nullptr);
    // The frame has to wait for this. Meanwhile other answers and callbacks run within this call.
    enum class Outcome { Done, Failed, Aborted };
    Outcome downloadBundlesForAssetsBlocking(const std::vector<std::string>& assetPaths);

    Status statusForBundle(std::string_view bundle) const;  // none if nobody has asked for it
    bool downloadedAlreadyThisSession(std::string_view bundle) const;
    void setBundleAlreadyDownloaded(const std::string& bundle);
    void forget(std::string_view bundle);  // call it when its file is gone, so that it can be downloaded again
    void forgetAll() { _downloadsDone.clear(); }

    std::int64_t getSizesOfBundles(const std::vector<std::string>& bundles) const;
    std::int64_t bytesDownloaded() const { return _bytesDownloaded; }  // in the last batch
    std::int64_t totalBytesToDownload() const { return _totalBytesToDownload; }
    AssetDownloadInfo getAssetDownloadInfo() const;
    bool downloadsActive() const { return !_downloadsInProgress.empty() || _downloadQueue.any(); }

    int pauseAllDownloads();  // running downloads start again later; both return how often it is paused
    int resumeAllDownloads(bool force);
    void cancelBundleDownloads();  // rejects all their promises at once

    static std::string getDownloadedBundlePath(std::string_view name);  // relative to the data folder
    // While a new manifest is being installed, its bundles are used instead of the current ones.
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

    World& world;
    const Folder& folder;
    AssetSettings& settings;
    FauxQueue<Status> _downloadQueue;
    std::vector<Status> _downloadsDone, _downloadsInProgress;
    std::int64_t _bytesDownloaded = 0, _totalBytesToDownload = 0;
    int _numBundlesToDownload = 0, downloadsPaused = 0;
    double _secondsRequiredToDownload = 0;
    Instant _downloadStartTime{}, _downloadCompleteTime{};
};

}
