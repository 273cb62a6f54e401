/*
 * Gets pictures by their address from the nearest place that has them: memory, the device, then
 * the network. loadTexture hands out one promise per address while it is loading, and load picks
 * the place. Web addresses wait in a queue, from which step starts one download per call while
 * fewer than two are running. Downloaded bytes go through keep, which decodes and stores them.
 * Reading, decoding and writing happen in background tasks, while the maps and counters are
 * changed in the handlers that follow.
 */
#include "assets/StreamedAssets.h"

#include "core/ContentHost.h"
#include "core/Log.h"
#include "engine/async/Background.h"
#include "engine/net/Network.h"

namespace Game {

static constexpr auto longestTransfer = 60s;
static constexpr std::string_view hostsPictures = "/images/", thisMachine = "http://127.0.0.1";

// The game data leave out the host of its pictures. What was stored on another evening, such as a replay, may name the
// port that the server on this machine had then.
static std::string presentAddress(World& world, const std::string& url) {
    const std::size_t path = url.starts_with(thisMachine) ? url.find('/', thisMachine.size()) : 0;
    const bool isHosts = path != std::string::npos && std::string_view(url).substr(path).starts_with(hostsPictures);
    return isHosts ? world.part<ContentHost>().images + url.substr(path + hostsPictures.size() - 1) : url;
}

StreamedAssets::StreamedAssets(World& world, std::function<void(const Failure&)> outOfSpace)
    : world(world),
      folder(world.part<DataFolder>().inside("DownloadedAssets")),
      db(folder),
      outOfSpace(std::move(outOfSpace)) {
    db.prune(streamedAssetCacheLifetime);
}

Promise<Texture2D> StreamedAssets::loadTexture(const std::string& address) {
    if (address.empty()) return Promise<Texture2D>::resolved(nullptr);
    const std::string url = presentAddress(world, address);
    // The key is the present address, so two spellings of the same picture share one promise.
    if (auto* running = asyncTextureLoading.get(url)) return *running;
    Promise<Texture2D> promise("picture " + url);
    // Entered before loading starts, because load can resolve the promise at once. The handler
    // that erases the entry is added last, so it cannot run before the entry exists.
    asyncTextureLoading[url] = promise;
    load(url, promise);
    promise.finally(this, [this, url] { asyncTextureLoading.erase(url); });
    return promise;
}

void StreamedAssets::load(const std::string& url, const Promise<Texture2D>& promise) {
    if (auto* known = loaded.get(url)) return promise.resolve(*known);
    auto fetch = [this, url, promise] {
        // Other texts never reach the network. Without a loadByPath function they resolve with no
        // picture.
        if (url.starts_with("http"))
            waiting.push_back({url, promise});
        else
            promise.resolve(loadByPath ? loadByPath(url) : nullptr);
    };
    std::string file = computeGuidHashFor(url);
    if (!folder.exists(file)) return fetch();
    // Checked before the new file is read, so the sum can pass the limit by what is read
    // meanwhile. Then everything is dropped at once, not just the oldest pictures.
    if (bytesInMemory > MAX_ASSET_CACHE_SIZE) unloadUnusedStreamedAssetCache();
    struct Read {
        Texture2D texture;
        std::size_t size;
    };
    // The task works on its own copies of the folder and the name and touches no member, so it
    // needs no lock.
    inBackground(world,
                 [folder = folder, file] {
                     std::string bytes = folder.read(file).value_or("");
                     return Read{std::make_shared<const Image>(decodeImage(bytes)), bytes.size()};
                 })
        .then(this,
              [this, url, file, promise](const Read& read) {
                  loaded[url] = read.texture;
                  bytesInMemory += read.size;
                  db.update(file);
                  promise.resolve(read.texture);
              })
        .catchError(this, [this, file, fetch](const Failure&) {  // the file is damaged, so it is fetched again
            folder.remove(file);
            fetch();
        });
}

void StreamedAssets::step() {
    // A slot stays taken until the picture is decoded and stored, not just until its bytes have
    // arrived.
    if (waiting.empty() || running >= DOWNLOAD_TASK_COUNT) return;
    Task task = std::move(waiting.front());
    waiting.pop_front();
    ++running;
    download(task);
}

void StreamedAssets::download(const Task& task) {
    // Shared by the handler that fills it and the one that reads it after the end.
    auto body = std::make_shared<std::string>();
    HttpRequest request{.url = task.url, .timeout = longestTransfer};
    request.onData = [body](const HttpResponse&, std::string_view fragment) {
        // Tested before the fragment is added, so the body never grows beyond 16 MiB, whatever
        // length the server announced.
        if (body->size() + fragment.size() > largestDownload) throw std::runtime_error("too large for a picture");
        *body += fragment;
    };
    world.part<Network>()
        .send(std::move(request))
        .then(this,
              [this, url = task.url, body](const HttpResponse& response) {
                  if (response.end != HttpEnd::Finished || response.status != 200)
                      throw std::runtime_error(response.error.empty() ? "status " + std::to_string(response.status)
                                                                      : response.error);
                  return keep(url, body);
              })
        .catchError(this,
                    [url = task.url](const Failure& failure) {
                        LOG_WARNING("no picture from " + url + ": " + failure.message());
                        // Turns a failure into an empty picture, so that the last handler runs in
                        // either case. Without it a failed download would keep its slot, and two
                        // of them would stop the queue.
                        return Texture2D();
                    })
        .then(this, [this, promise = task.promise](const Texture2D& texture) {
            --running;
            promise.resolve(texture);
        });
}

// Only stores pictures on the device that can be shown.
Promise<Texture2D> StreamedAssets::keep(const std::string& url, std::shared_ptr<std::string> body) {
    std::string file = computeGuidHashFor(url);
    struct Kept {
        Texture2D texture;
        Failure failure;
    };
    return inBackground(world,
                        [folder = folder, file, body] {
                            // Decoding comes before writing: if it throws, nothing is stored.
                            Kept kept{std::make_shared<const Image>(decodeImage(*body)), {}};
                            try {
                                folder.write(file, *body);
                            } catch (const std::exception&) {
                                // A failed write is carried beside the picture instead of being
                                // thrown, so the picture can still be shown from memory.
                                kept.failure = Failure::current();
                            }
                            return kept;
                        })
        .then(this, [this, url, file](const Kept& kept) {
            loaded[url] = kept.texture;
            if (!kept.failure)
                db.update(file);
            else
                LOG_ERROR("AssetManager: Error writing data from url (" + url + ") to file (" + file + ")");
            if (isOutOfSpaceException(kept.failure)) outOfSpace(kept.failure);
            return kept.texture;
        });
}

bool StreamedAssets::isStreamedAssetCached(const std::string& address) const {
    // Asks the list, not the folder, so no file is touched.
    return db.exists(computeGuidHashFor(presentAddress(world, address)));
}

void StreamedAssets::prefetchTextureIfNeeded(const std::string& address) {
    if (address.empty()) return;
    if (isStreamedAssetCached(address))
        db.update(computeGuidHashFor(presentAddress(world, address)));
    else
        loadTexture(address);
}

void StreamedAssets::unloadUnusedStreamedAssetCache() {
    bytesInMemory = 0;
    // Only these references go. A picture that other code still holds lives on through its shared
    // pointer.
    loaded.clear();
}

}
