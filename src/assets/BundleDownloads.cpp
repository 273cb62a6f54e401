/*
 * Takes bundles through a queue, up to three running transfers and a list of finished ones, with a
 * shared status for each bundle. A request puts its statuses at the front of the queue, and `step`
 * starts at most one of them per call. `send` streams the data into a part file, `settle` waits
 * for the last write, and `onLargeFileDownloadComplete` then finishes, retries or fails the
 * transfer. Callers wait on the promises of the statuses. Queued bundles and retries stand still
 * until `step` runs.
 */
#include "assets/BundleDownloads.h"

#include <thread>

#include "assets/PartFile.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/events/EventBus.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"

namespace Game {

// Both limits are checked against the same `retryCount`, so the two kinds of failure add up. After
// two broken transfers, a file of the wrong size makes it 3, which still starts over; another
// break makes it 4 and ends the download.
constexpr int mostRetries = 2, mostBadFiles = 3;
constexpr double secondsBetweenTries = 4;
constexpr auto longestSilence = 30s;  // after this a transfer counts as broken
constexpr std::string_view partEnding = ".tmp";

// Without a slash `rfind` gives npos, and npos + 1 wraps to 0, so the whole name is kept.
static std::string lastPart(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }
static std::string part(const LargeFileDownloadStatus& status) { return status.destination + std::string(partEnding); }

static std::string brokenProcessing(const Failure& failure, const HttpResponse& head) {
    return "Processing the request exception. " + failure.message() + "  resp.StatusCode = " + codeOf(head);
}

std::string codeOf(const HttpResponse& response) {
    return response.status ? std::to_string(response.status) : std::string();
}

// Folders are ignored: `a/x` and `b/x` count as the same download.
bool LargeFileDownloadStatus::fileMatches(std::string_view bundle) const { return shortName == lastPart(bundle); }
float LargeFileDownloadStatus::getTotalDownloadTime() const {
    return currentlyDownloadedBytes == sizeFromManifest ? float(toSeconds(endTime - startTime)) : -1;
}

BundleDownloads::BundleDownloads(World& world)
    : world(world), folder(world.part<DataFolder>()), settings(world.part<AssetSettings>()) {
    if (!EventBusRef::instanceValid()) return;
    // While the player is away no data arrive, which would count as a broken transfer. So transfers are stopped, and go
    // on when the player is back.
    eventBus().Subscribe<ApplicationPauseEvent>(this, [this](const ApplicationPauseEvent& event) {
        if (!event.isPaused()) return;
        for (auto& status : _downloadsInProgress) {
            // `abandon` clears `retryAt`, so the new time has to be set after it. The part file
            // and the place in the running list are kept, so the next `step` sends a request for
            // the rest.
            abandon(*status);
            status->retryAt = this->world.clock().monotonic();
        }
    });
}

BundleDownloads::~BundleDownloads() {
    // Part files stay on the disk here. `download` removes such a leftover before it queues the
    // bundle again.
    for (auto& status : _downloadsInProgress) abandon(*status);
    world.settings().device->letSleep(this);
}

std::string BundleDownloads::getDownloadedBundlePath(std::string_view name) {
    std::string path = "DownloadedAssets/DownloadedBundles/" + std::string(AssetSettings::getPlatform());
    return name.empty() ? path : path + "/" + std::string(name);
}

// Null if there is neither a new nor a current manifest, so callers check before they use it.
const BundleManifest* BundleDownloads::wanted() const {
    return newManifest ? newManifest.get() : settings.loadedBundleManifest.get();
}

// Bundles that are queued or running count as missing too, so that a caller also waits for those.
// The set keeps a bundle that several assets share from being listed twice.
OrderedSet<std::string> BundleDownloads::getBundlesToDownload(const std::vector<std::string>& requestedAssets,
                                                              bool checkIfExists) {
    OrderedSet<std::string> missing;
    if (!settings.runningFromDLC || !wanted()) return missing;
    for (auto& asset : requestedAssets)
        for (auto& name : wanted()->getDependenciesForAssetPath(asset)) {
            if (downloadedAlreadyThisSession(name)) continue;
            // A file found on the disk is entered as done, so later calls answer from the list
            // without looking at the disk. With `checkIfExists` false, such a file is reported as
            // missing.
            if (checkIfExists && !statusForBundle(name) && folder.exists(getDownloadedBundlePath(name)))
                setBundleAlreadyDownloaded(name);
            else
                missing.Add(name);
        }
    return missing;
}

void BundleDownloads::setBundleAlreadyDownloaded(const std::string& bundle) {
    auto status = std::make_shared<LargeFileDownloadStatus>();
    status->destination = getDownloadedBundlePath(bundle);
    status->shortName = lastPart(bundle);
    // Resolved at once, because `downloadBundles` may find this status and wait for its promise.
    status->promise.resolve();
    _downloadsDone.push_back(status);
}

void BundleDownloads::forget(std::string_view bundle) {
    // Touches finished downloads only; a queued or running one goes on.
    std::erase_if(_downloadsDone, [bundle](auto& status) { return status->fileMatches(bundle); });
}

BundleDownloads::Status BundleDownloads::statusForBundle(std::string_view bundle) const {
    auto matches = [bundle](const Status& status) { return status->fileMatches(bundle); };
    for (auto* list : {&_downloadsDone, &_downloadsInProgress})
        if (auto found = std::ranges::find_if(*list, matches); found != list->end()) return *found;
    return _downloadQueue.find(matches);
}

bool BundleDownloads::downloadedAlreadyThisSession(std::string_view bundle) const {
    return std::ranges::any_of(_downloadsDone, [bundle](auto& status) { return status->fileMatches(bundle); });
}

std::int64_t BundleDownloads::getSizesOfBundles(const std::vector<std::string>& bundles) const {
    std::int64_t sum = 0;
    for (auto& name : bundles) sum += wanted() ? wanted()->getBundleSize(name) : 0;
    return sum;
}

AssetDownloadInfo BundleDownloads::getAssetDownloadInfo() const {
    // The count, the byte total and the start time are set when a batch starts, the duration and
    // the end time when one succeeds.
    return {_numBundlesToDownload, _totalBytesToDownload, _secondsRequiredToDownload, _downloadStartTime,
            _downloadCompleteTime};
}

Promise<std::string> BundleDownloads::downloadBundlesForAssets(const std::vector<std::string>& assetPaths) {
    if (!settings.runningFromDLC)
        return Promise<std::string>::resolved("Nothing to download as we arent configured for DLC");
    auto missing = getBundlesToDownload(assetPaths, true);
    if (missing.Count() == 0)
        return Promise<std::string>::resolved("Nothing to download as we already have all requested");
    return downloadBundles(std::vector<std::string>(missing.begin(), missing.end()));
}

Promise<std::string> BundleDownloads::downloadBundles(const std::vector<std::string>& bundles,
                                                      Callback downloadCompleteCallback) {
    _bytesDownloaded = 0;
    _totalBytesToDownload = getSizesOfBundles(bundles);
    world.settings().device->keepAwake(this);
    _downloadStartTime = TimeUtil::now();
    _secondsRequiredToDownload = 0;

    std::vector<Promise<>> promises;  // each is moved to the front, so the last one goes first
    // With x in the queue and the list a, b, first b goes to the front and then a, which gives a,
    // b, x. For a bundle that is running or done, `toFront` changes nothing, but its promise still
    // belongs to the batch.
    for (auto name = bundles.rbegin(); name != bundles.rend(); ++name) {
        Status status = statusForBundle(*name);
        if (status)
            _downloadQueue.toFront(status);
        else
            status = download(*name, downloadCompleteCallback);
        // `download` returns null if the file is already there. Such a bundle has no promise and
        // is not counted: three names with one on the disk give a count of 2.
        if (status) promises.push_back(status->promise);
    }
    _numBundlesToDownload = int(promises.size());

    Promise<std::string> batch("content download");
    // The count is captured by value, because a later batch overwrites the field while this one
    // still runs.
    allOf(std::move(promises))
        .then(this,
              [this, batch, count = _numBundlesToDownload] {
                  _downloadCompleteTime = TimeUtil::now();
                  _secondsRequiredToDownload = toSeconds(_downloadCompleteTime - _downloadStartTime);
                  batch.resolve("All Done - downloaded " + std::to_string(count) + " bundles");
              })
        .catchError(this,
                    [this, batch](const Failure& failure) {
                        // One bundle that fails for good ends all downloads, also those of other
                        // batches. An abort is left out, because `cancelBundleDownloads` itself
                        // rejects with it, and a second call would also cancel what was asked for
                        // since.
                        if (!failure.as<DownloadAbortedException>()) cancelBundleDownloads();
                        batch.reject(failure);
                    })
        .finally(this, [this] {
            // Another batch may still be loading, and it needs the device awake.
            if (!downloadsActive()) world.settings().device->letSleep(this);
        });
    return batch;
}

BundleDownloads::Status BundleDownloads::download(const std::string& name, Callback callback) {
    auto status = std::make_shared<LargeFileDownloadStatus>();
    status->destination = getDownloadedBundlePath(name);
    status->shortName = lastPart(name);
    status->url = settings.createBundleUrl(name);
    status->sizeFromManifest = wanted() ? wanted()->getBundleSize(name) : 0;
    status->downloadCompleteCallback = std::move(callback);
    // A part file found here is from an earlier status, and its bytes are not continued. It is
    // removed before the check below, so it also goes when the finished file exists.
    folder.remove(part(*status));
    if (folder.exists(status->destination)) return nullptr;
    _downloadQueue.cutQueue(status);
    return status;
}

void BundleDownloads::step() {
    double now = world.clock().monotonic();
    // Loops over a copy, because `settle` and `send` can take statuses out of the list. The copy
    // also keeps the passed reference valid: `std::erase` on the list would otherwise move the
    // very element it refers to.
    for (auto& status : std::vector(_downloadsInProgress)) {
        settle(status);
        // A status that `settle` has just finished or failed has no `retryAt`, so it is not sent
        // again.
        if (status->retryAt && now >= *status->retryAt) send(status);
    }
    // Transfers that wait for a retry stay in the list and keep their slot. With three of them
    // waiting, nothing new starts.
    if (!_downloadQueue.any() || _downloadsInProgress.size() >= MAX_CONCURRENT_BUNDLES || downloadsPaused > 0) return;
    Status status = _downloadQueue.dequeue();
    _downloadsInProgress.push_back(status);
    doLargeFileDownload(status);
}

void BundleDownloads::doLargeFileDownload(const Status& status) {
    status->startTime = TimeUtil::now();
    // The file may have appeared while the bundle was in the queue. Then it is done without a
    // transfer: no bytes are counted and the callback is not called.
    if (!folder.exists(status->destination)) return send(status);
    std::erase(_downloadsInProgress, status);
    _downloadsDone.push_back(status);
    status->promise.resolve();
}

// Continues after the last byte of the temporary file.
void BundleDownloads::send(const Status& status) {
    status->retryAt.reset();
    // A stop source that was asked to stop stays stopped, so each request needs a new one.
    status->cancel = {};
    status->part = std::make_shared<PartFile>(world, folder.at(part(*status)));
    // The handlers below keep this number. Once `abandon` or a newer request has raised the
    // counter, they ignore what still arrives.
    int number = ++status->request;
    auto begun = std::int64_t(folder.sizeOf(part(*status)));
    // The file decides how much is there. If 700 bytes were counted but 650 are on the disk, the
    // sum of the batch drops by 50.
    countBytes(*status, begun);
    // A range that begins at the end of the file has no bytes, and a server would answer it with
    // an error. With an expected size of 0 and no part file, a request is still sent.
    if (begun > 0 && begun >= status->sizeFromManifest)  // it broke off after the last byte
        return onLargeFileDownloadComplete(status, {.status = 200});
    HttpRequest request{.url = status->url, .stallTimeout = longestSilence, .cancel = status->cancel.get_token()};
    // Sizes and ranges are counted in bytes of the file as it is stored, and compression on the
    // way would change them.
    request.headers.add("Accept-Encoding", "identity");
    // Offsets start at 0: with 400 bytes on the disk, `bytes=400-` asks for everything from the
    // 401st byte.
    if (begun > 0) request.headers.add("Range", "bytes=" + std::to_string(begun) + "-");
    request.onData = [this, status, number, isFirst = true](const HttpResponse& head,
                                                            std::string_view fragment) mutable {
        if (status->request != number) return;
        // The old bytes have to go before the first fragment is added, or 400 of them plus a whole
        // file of 1000 would make 1400. Later fragments must not do this again, as they would
        // delete what has just arrived.
        if (std::exchange(isFirst, false) && head.status == 200) {  // the answer has the whole file, not just the rest
            folder.remove(part(*status));
            countBytes(*status, 0);
        }
        receive(status, head, fragment);
    };
    world.part<Network>()
        .send(std::move(request))
        .then(this,
              [this, status, number](const HttpResponse& response) {
                  if (status->request != number) return;
                  // The answer can be here before the last write has ended. It is kept, and if
                  // `settle` can't handle it yet, `step` tries again.
                  status->answer = response;
                  settle(status);
              })
        .catchError(this, [this, status, number](const Failure& failure) {
            if (status->request == number) fail(status, failure.message());
        });
}

void BundleDownloads::receive(const Status& status, const HttpResponse& head, std::string_view fragment) {
    if (head.status != 200 && head.status != 206) return;  // this is an error page
    status->status = "Processing";
    status->part->add(fragment);
    // Bytes are counted after this check, so a failed write doesn't add its fragment to the
    // progress.
    if (const Failure failure = status->part->failure()) throw std::runtime_error(brokenProcessing(failure, head));
    countBytes(*status, status->currentlyDownloadedBytes + std::int64_t(fragment.size()));
}

// Handles the answer, but only once all its data are written to the file.
void BundleDownloads::settle(const Status& status) {
    // The answer is checked first, because there is no part before the first `send`.
    if (!status->answer || status->part->isWriting()) return;
    // Taken out before it is handled, so that the next `step` doesn't handle it a second time.
    const HttpResponse response = *std::exchange(status->answer, std::nullopt);
    if (const Failure failure = status->part->failure()) return fail(status, brokenProcessing(failure, response));
    onLargeFileDownloadComplete(status, response);
}

void BundleDownloads::countBytes(LargeFileDownloadStatus& status, std::int64_t bytes) {
    // Takes the new total of the bundle, not an increase, and adds the difference to the batch.
    // Going from 400 to 0 therefore takes 400 off again.
    _bytesDownloaded += bytes - status.currentlyDownloadedBytes;
    status.currentlyDownloadedBytes = bytes;
}

void BundleDownloads::onLargeFileDownloadComplete(const Status& status, const HttpResponse& response) {
    // Only `Failed` leads to another try; aborts and timeouts reject the promise at once. All four
    // leave before the callback, which runs after any complete answer, even one with an error
    // status or a file of the wrong size.
    switch (response.end) {
        case HttpEnd::Failed: return retry(status, response);
        case HttpEnd::Aborted:
            return fail<DownloadAbortedException>(status, "Request Aborted! resp.StatusCode = " + codeOf(response));
        case HttpEnd::ConnectTimedOut: return fail(status, "Connection Timed Out!");
        case HttpEnd::TimedOut:
            return fail(status, "Processing the request Timed Out!  resp.StatusCode = " + codeOf(response));
        case HttpEnd::Finished: break;
    }
    status->endTime = TimeUtil::now();
    auto callback = status->downloadCompleteCallback;
    if (response.status == 200 || response.status == 206)
        finishTransfer(status);
    else
        fail(status, "Request to download " + status->url +
                         " finished Successfully, but the server sent an error. Status Code: " + codeOf(response) +
                         "-" + response.error);
    if (callback) callback(*status);
}

void BundleDownloads::retry(const Status& status, const HttpResponse& response) {
    // The first and second break wait for another try, the third makes the count 3 and fails. The
    // part file stays, so the next `send` loads just the rest.
    if (++status->retryCount > mostRetries)
        return fail(status, "Request Finished with Error! resp.StatusCode = " + codeOf(response) + ". - " +
                                (response.error.empty() ? "No Exception" : response.error));
    LOG_ERROR("AssetManager: Request Finished with Error! - " + status->shortName + " status.retryCount " +
              std::to_string(status->retryCount) + " processed " + std::to_string(status->currentlyDownloadedBytes) +
              " bytes so far. Will retry in a few seconds. response msg: " + response.error);
    status->retryAt = world.clock().monotonic() + secondsBetweenTries;
}

// Checks the size before the file is moved to its place, because from then on it counts as complete.
void BundleDownloads::finishTransfer(const Status& status) {
    status->status = "Streaming finished!";
    auto size = std::int64_t(folder.sizeOf(part(*status)));
    if (size != status->sizeFromManifest)
        return startOver(status, "error downloading dlc . sizes dont match for " + status->destination + ". got " +
                                     std::to_string(size) + " expected " + std::to_string(status->sizeFromManifest) +
                                     " retryCount=" + std::to_string(status->retryCount));
    try {
        folder.move(part(*status), status->destination);
    } catch (const std::exception& error) {
        // A move that fails is treated like a bad file: the bundle is loaded again from its first
        // byte.
        return startOver(status, error.what());
    }
    if (status->retryCount > 0)
        LOG_INFO("AssetManager: " + status->destination + " successfully downloaded after " +
                 std::to_string(status->retryCount) + " retries");
    // Now the count equals the size in the manifest, which `getTotalDownloadTime` needs to give a
    // time instead of -1.
    countBytes(*status, size);
    // The lists are changed before the promise resolves, so that its handlers find the bundle done
    // and `downloadsActive` no longer counts it.
    std::erase(_downloadsInProgress, status);
    _downloadsDone.push_back(status);
    status->promise.resolve();
}

void BundleDownloads::startOver(const Status& status, const std::string& reason) {
    LOG_ERROR("AssetManager: " + reason);
    folder.remove(part(*status));
    countBytes(*status, 0);
    // Three bad files are loaded again, the fourth fails, if no broken transfer has raised the
    // count before.
    if (++status->retryCount > mostBadFiles) return fail(status, reason);
    std::erase(_downloadsInProgress, status);
    // Goes to the front, so it gets the next free slot, without the wait that `retry` has.
    _downloadQueue.cutQueue(status);
}

// The exception type matters to the batch: with the default one it cancels all other downloads,
// with `DownloadAbortedException` it doesn't.
template <class Exception>
void BundleDownloads::fail(const Status& status, const std::string& reason) {
    // A promise that is already settled means that the status has been dealt with, for example by
    // a cancel.
    if (!status->promise.isPending()) return;
    status->status = reason;
    LOG_ERROR("AssetManager: " + reason);
    // Writing is stopped before the file is removed. The promise is rejected last, when no list
    // holds the status, so a handler can ask for the bundle again and gets a new one.
    abandon(*status);
    folder.remove(part(*status));  // if the disk is full, others need the space
    std::erase(_downloadsInProgress, status);
    status->promise.reject(Exception(reason));
}

// Ignores everything that its request still sends.
void BundleDownloads::abandon(LargeFileDownloadStatus& status) {
    // Raised before the stop request, because stop callbacks run within that call and what they
    // trigger must already count as old. The part file is left to the caller: leaving the app
    // keeps it, a failure or a cancel removes it.
    ++status.request;
    status.retryAt.reset();
    status.answer.reset();
    status.cancel.request_stop();
    if (status.part) status.part->stop();
}

int BundleDownloads::pauseAllDownloads() {
    ++downloadsPaused;
    // The promises stay pending, so batches simply wait longer. Each status goes to the front in
    // turn, so running a, b, c end up as c, b, a before the rest of the queue.
    for (auto& status : std::exchange(_downloadsInProgress, {})) {
        abandon(*status);
        folder.remove(part(*status));
        countBytes(*status, 0);
        status->retryCount = 0;
        status->status = "PAUSED";
        _downloadQueue.cutQueue(status);
    }
    return downloadsPaused;
}

int BundleDownloads::resumeAllDownloads(bool force) {
    // Pauses are counted: after two of them, one resume leaves 1 and nothing starts yet. `force`
    // drops them all, and the count doesn't go below 0. The queue moves on with the next `step`.
    return downloadsPaused = force ? 0 : std::max(downloadsPaused - 1, 0);
}

void BundleDownloads::cancelBundleDownloads() {
    // Both lists are emptied and all files removed before the first promise is rejected. If this
    // were mixed, a handler could queue a bundle again and then lose it to the rest of the
    // cleanup.
    auto cancelled = std::exchange(_downloadsInProgress, {});
    cancelled.insert(cancelled.end(), _downloadQueue.begin(), _downloadQueue.end());
    _downloadQueue.clear();
    for (auto& status : cancelled) {
        abandon(*status);
        folder.remove(part(*status));
        status->status = "Request Aborted! resp.StatusCode = ";
    }
    for (auto& status : cancelled)
        status->promise.reject(DownloadAbortedException(status->status));  // handlers may ask for the bundle again
}

BundleDownloads::Outcome BundleDownloads::downloadBundlesForAssetsBlocking(const std::vector<std::string>& assetPaths) {
    constexpr double glance = 0.01;  // seconds
    auto promise = downloadBundlesForAssets(assetPaths);
    promise.orTold();  // the result reports a failure
    auto* byHand = dynamic_cast<ManualClock*>(world.settings().clock.get());
    while (promise.isPending()) {
        // The bundles stay in the queue and are loaded after a resume, although the caller is told
        // that it was aborted.
        if (downloadsPaused > 0) return Outcome::Aborted;  // nothing would arrive
        // A manual clock stands still during this loop unless it is moved here. A retry that waits
        // 4 seconds comes due after about 400 rounds of 0.01.
        if (byHand)
            byHand->advance(glance);
        else
            std::this_thread::sleep_for(std::chrono::duration<double>(glance));
        // Answers are delivered first, so that `step` can settle them and fill the free slot in
        // the same round.
        world.part<Network>().deliver();
        step();
    }
    if (promise.isResolved()) return Outcome::Done;
    return promise.failure().as<DownloadAbortedException>() ? Outcome::Aborted : Outcome::Failed;
}

}
