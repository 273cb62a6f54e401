#pragma once
#include <functional>
#include <string_view>

#include "engine/world/World.h"

namespace Game {

// Marks a moment of the start, for the measurement of load times; the analytics put themselves here while they measure.
struct LoadTimes { std::function<void(std::string_view)> split; };

inline void recordSplit(std::string_view moment) {
    if (auto& split = engine::World::current().part<LoadTimes>().split) split(moment);
}

}
