#pragma once
#include <tuple>

#include "engine/object/Object.h"
#include "engine/world/World.h"

namespace Game {

// What a camera could leave behind: callbacks, promises, nodes without a parent. The same before and after it.
using Leavings = std::tuple<int, int, std::size_t>;
inline Leavings leavingsIn(const engine::World& world) {
    return {engine::waitingCallbacks(), engine::waitingPromises(), world.roots().size()};
}

}
