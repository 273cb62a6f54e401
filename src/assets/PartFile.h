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

// The file that a download fills, piece by piece. Other threads write the pieces, because a busy disk would hold up the
// frame for milliseconds. It must be owned by a shared pointer, so that it lives until everything is written.
class PartFile : public std::enable_shared_from_this<PartFile> {
public:
    PartFile(World& world, std::filesystem::path path) : world(world), path(std::move(path)) {}

    void add(std::string_view piece);
    bool isWriting() const { return tasks > 0; }
    Failure failure();  // after a failure nothing more is written
    void stop();        // drops pieces that are not being written yet, and waits for the others

private:
    void write();

    World& world;
    const std::filesystem::path path;
    std::atomic<int> tasks = 0;
    std::mutex disk;   // locked while a piece is written
    std::mutex inUse;  // protects the members below
    std::string waiting;
    Failure firstFailure;
};

}
