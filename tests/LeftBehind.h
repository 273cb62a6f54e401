#pragma once
#include <malloc.h>

#include <cstdlib>
#include <span>

#include "engine/world/Node.h"

// For tests that do the same thing again and again, and check that nothing of it stays in memory.
namespace Game {

// The heap memory that the program holds, to a few kB. A thread keeps some freed blocks of each small size, and they
// count as held: here it always keeps all that it may.
inline std::int64_t bytesOfHeap() {
    constexpr std::size_t largestKept = 1032, blocksKept = 7;
    for (std::size_t size = 24; size <= largestKept; size += 16) {
        void* volatile blocks[blocksKept];  // or the compiler leaves them out
        for (auto& block : blocks) block = std::malloc(size);
        for (auto& block : blocks) std::free(block);
    }
    const auto heap = mallinfo2();
    return std::int64_t(heap.uordblks + heap.hblkhd);
}

// Counts these nodes and all below them, such as `world.roots()`.
inline int countNodes(std::span<engine::Node* const> nodes) {
    int count = int(nodes.size());
    for (const engine::Node* node : nodes) count += countNodes(node->children());
    return count;
}

}
