#pragma once
#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/async/Failure.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// The file that a download fills, one piece after the other. They are written beside the frame: a busy disk would hold it
// for milliseconds. Owned by a shared pointer, which the writing shares.
class PartFile : public std::enable_shared_from_this<PartFile> {
public:
    PartFile(World& world, std::filesystem::path path) : world(world), path(std::move(path)) {}

    void add(std::string_view piece);
    bool isWriting() const { return tasks > 0; }
    Failure failure();  // after one nothing more is written
    void stop();        // forgets what is not on its way to the disk, and waits for what is

private:
    void write();

    World& world;
    const std::filesystem::path path;
    std::atomic<int> tasks = 0;
    std::mutex disk;   // held while a piece is written
    std::mutex inUse;  // for what follows
    std::string waiting;
    Failure firstFailure;
};

}
