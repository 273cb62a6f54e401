/*
 * Appends pieces of a download to a file without holding up the caller. add() collects them in
 * memory and normally lets a background task write them; the first failure is kept for failure()
 * to report. Two locks share the work: `disk` lets one writer at a time through, and `inUse`
 * guards the memory briefly.
 */
#include "assets/PartFile.h"

#include <fstream>

#include "engine/async/Background.h"
#include "engine/files/Folder.h"

namespace Game {

static constexpr std::size_t mostWaiting = 8'000'000;  // bytes; if more are waiting for the disk, the frame waits too

static void append(const std::filesystem::path& path, std::string_view content) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file.write(content.data(), std::streamsize(content.size()));
    // Closing writes out the buffer, so some errors show only after it.
    file.close();
    if (!file) throw FileError("cannot write to " + path.filename().string(), {errno, std::generic_category()});
}

void PartFile::add(std::string_view piece) {
    bool isBehind = false;
    {
        std::lock_guard lock(inUse);
        waiting += piece;
        isBehind = waiting.size() > mostWaiting;
    }
    if (isBehind || !world.settings().usesThreads) return write();
    ++tasks;
    inBackground(world, [self = shared_from_this()] {
        self->write();
        --self->tasks;
    }).orTold();
}

// Writes all waiting pieces in their order, whichever thread comes first.
void PartFile::write() {
    // Taken before the pieces are, so that a later batch cannot overtake an earlier one.
    std::lock_guard writing(disk);
    std::string pieces;
    {
        std::lock_guard lock(inUse);
        pieces = std::exchange(waiting, {});
        // After a failure further pieces are dropped, because the file would have a gap.
        if (pieces.empty() || firstFailure) return;
    }
    try {
        append(path, pieces);
    } catch (...) {
        std::lock_guard lock(inUse);
        firstFailure = Failure::current();
    }
}

Failure PartFile::failure() {
    std::lock_guard lock(inUse);
    return firstFailure;
}

void PartFile::stop() {
    {
        std::lock_guard lock(inUse);
        waiting.clear();
    }
    // Waits until a write in progress has ended.
    std::lock_guard written(disk);
}

}
