#pragma once
#include <deque>

#include "assets/StreamedAssetDB.h"
#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "engine/picture/Image.h"
#include "engine/world/World.h"

namespace Game {

// A picture from an address or from the content, which code may read and draw on. To show it, make a Sprite from it.
using Texture2D = std::shared_ptr<const Image>;

// Returns the same picture in another size. May be called from any thread.
Texture2D createReadableTexture(const Image& source, int width, int height);

// Pictures that the server names by their address. Each is downloaded once and decoded on another thread. It stays in
// memory while there is room, and on the device for two weeks after it was last used.
class StreamedAssets : public Object {
public:
    static constexpr std::size_t DOWNLOAD_TASK_COUNT = 2,
                                 MAX_ASSET_CACHE_SIZE = 25 << 20;  // bytes of files that were read from the device
    static constexpr std::size_t largestDownload = 16 << 20;       // bytes
    static constexpr Duration streamedAssetCacheLifetime = std::chrono::days(14);

    StreamedAssets(World& world, std::function<void(const Failure&)> outOfSpace);
    void step();  // called each frame

    // Resolves with none if the picture cannot be had. Requests for the same picture share one download.
    Promise<Texture2D> loadTexture(const std::string& url);
    void prefetchTextureIfNeeded(const std::string& address);
    bool isStreamedAssetCached(const std::string& address) const;
    void unloadUnusedStreamedAssetCache();  // from memory; pictures on show stay
    void deleteAllCachedStreamedAssets() { db.clear(); }

    std::function<Texture2D(const std::string& path)> loadByPath;  // for texts that are no web address

private:
    struct Task {
        std::string url;
        Promise<Texture2D> promise;
    };
    void load(const std::string& url, const Promise<Texture2D>& promise);
    void download(const Task& task);
    Promise<Texture2D> keep(const std::string& url, std::shared_ptr<std::string> body);

    World& world;
    Folder folder;
    StreamedAssetDB db;
    std::function<void(const Failure&)> outOfSpace;
    std::deque<Task> waiting;
    std::size_t running = 0, bytesInMemory = 0;
    OrderedMap<std::string, Promise<Texture2D>> asyncTextureLoading;
    OrderedMap<std::string, Texture2D> loaded;
};

}
