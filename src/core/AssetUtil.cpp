/*
 * Measures the memory of the process, cleans it up between large changes and describes the result
 * as text. cleanupAssets records the state before, then either finishes at once or posts the
 * finishing step to the world, and resolves its promise with the completed statistics. The same
 * file names a node by its path of parents.
 */
#include "core/AssetUtil.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

#include "core/time/TimeUtil.h"
#include "engine/text/PlainText.h"

namespace Game::AssetUtil {

// Reads the number of pages in memory. The heap knows the exact bytes, but asking it takes a millisecond of the frame.
std::int64_t bytesInUse() {
    // The first two fields of statm are the total and the resident size in pages. Only the second
    // counts: 1000 pages of 4096 bytes give 4096000. If the file can't be read, the result is 0.
    std::int64_t pages = 0, inMemory = 0;
    std::ifstream("/proc/self/statm") >> pages >> inMemory;
    return inMemory * ::sysconf(_SC_PAGESIZE);
}

std::string MemoryStats::getSizeString(std::int64_t bytes) {
    constexpr std::int64_t kilo = 1024, mega = kilo * kilo;
    // The unit is chosen by magnitude, so that growth, a negative memReleased, reads well too:
    // -1536 gives "-1.50KB".
    std::int64_t size = std::abs(bytes);
    if (size < kilo) return std::to_string(bytes) + "B";
    return size < mega ? engine::formatted("%.2fKB", double(float(bytes) / float(kilo)))
                       : engine::formatted("%.2fMB", double(float(bytes) / float(mega)));
}

std::string MemoryStats::ToString() const {
    return "MemoryStats for (" + location + "):" + (garbageCollected ? "(garbage collected)" : "") +
           (resourcesUnloaded ? "(resources unloaded)" : "") + "(memBefore=" + getSizeString(memBefore) +
           ")(memAfter=" + getSizeString(memAfter) + ")(memReleased=" + getSizeString(memReleased()) +
           ")(timeRequired=" + std::to_string((endTime - startTime) / 1ms) + "ms)";
}

Promise<MemoryStats> cleanupAssets(std::string location, Unload unload, Collect collect) {
    MemoryStats stats{
        std::move(location), TimeUtil::now(), {}, collect == Collect::Garbage, unload == Unload::UnusedAssets,
        bytesInUse()};
    Promise<MemoryStats> done;
    auto finish = [stats, done]() mutable {
        // Trimming comes before both measurements, so that memAfter shows the memory given back
        // and endTime includes the work.
        if (stats.garbageCollected) malloc_trim(0);
        stats.endTime = TimeUtil::now();
        stats.memAfter = bytesInUse();
        done.resolve(std::move(stats));
    };
    if (unload == Unload::UnusedAssets)
        World::current().post(finish);
    else
        finish();
    return done;
}

std::string getOwnerString(const Node* node) {
    std::string path;
    // Each parent's name goes in front of the path so far. The limit also ends the walk on very
    // deep trees; a null node gives an empty string.
    for (int level = 0; node && level < 50; ++level, node = node->parent())
        path = node->name() + (path.empty() ? "" : "::") + path;
    return path;
}

}
