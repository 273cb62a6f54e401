#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Cleans up memory at big changes: between the menu and the game, and between holes. Assets are freed by themselves as
// soon as nobody uses them. This waits for the objects that were destroyed in the frame, and gives the freed memory
// back to the system.
namespace AssetUtil {

struct MemoryStats {
    std::string location;
    Instant startTime{}, endTime{};
    bool garbageCollected = false, resourcesUnloaded = false;
    std::int64_t memBefore = 0, memAfter = 0;  // bytes in use

    std::int64_t memReleased() const { return memBefore - memAfter; }
    std::string ToString() const;
    static std::string getSizeString(std::int64_t bytes);  // "1023B", "1.50KB", "1.00MB"
};

enum class Unload { Nothing, UnusedAssets };
enum class Collect { Nothing, Garbage };
// Resolves at once if there is nothing to unload.
Promise<MemoryStats> cleanupAssets(std::string location, Unload unload, Collect collect);

std::int64_t bytesInUse();                     // used by the whole game
std::string getOwnerString(const Node* node);  // "Hole::Flag::Cloth"; at most the 50 lowest names

}

}
