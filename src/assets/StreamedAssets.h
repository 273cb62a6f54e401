#pragma once
#include <deque>

#include "assets/StreamedAssetDB.h"
#include "core/Failures.h"
#include "engine/async/Promise.h"
#include "engine/picture/Image.h"

namespace Game {

// A picture from an address, or from the content. It may be read and drawn to; a Sprite is made of it to be shown.
using Texture2D = std::shared_ptr<const Image>;

// The same picture in another size. From any thread.
Texture2D createReadableTexture(const Image& source, int width, int height);

// Pictures that the server names by their address: downloaded once, decoded beside the frames, kept in memory while the
// budget allows and on the device for two weeks after their last use.
class StreamedAssets : public Object {
public:
    static constexpr std::size_t DOWNLOAD_TASK_COUNT = 2,
                                 MAX_ASSET_CACHE_SIZE = 25 << 20;  // bytes read from the device
    static constexpr std::size_t largestDownload = 16 << 20;       // bytes
    static constexpr Duration streamedAssetCacheLifetime = std::chrono::days(14);

    StreamedAssets(World& world, std::function<void(const Failure&)> outOfSpace);
    void step();  // each frame

    // Gives none when the picture cannot be had. Who asks for one that is on its way shares it.
    Promise<Texture2D> loadTexture(const std::string& url);
    void prefetchTextureIfNeeded(const std::string& url);
    bool isStreamedAssetCached(const std::string& url) const { return db.exists(computeGuidHashFor(url)); }
    void unloadUnusedStreamedAssetCache();  // from memory; whoever shows one keeps it
    void deleteAllCachedStreamedAssets() { db.clear(); }

    std::function<Texture2D(const std::string& path)> loadByPath;  // for texts that are no address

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
