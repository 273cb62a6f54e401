#pragma once
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Cleaning up at the big changes: from the menu into the game, between holes. Assets are freed as soon as nobody has
// them; this waits for what was destroyed in this frame, and gives the freed memory back to the system.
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
// Without anything to unload it resolves at once.
Promise<MemoryStats> cleanupAssets(std::string location, Unload unload, Collect collect);

std::int64_t bytesInUse();                     // by the whole game
std::string getOwnerString(const Node* node);  // "Hole::Flag::Cloth"; the 50 lowest names

}

}
