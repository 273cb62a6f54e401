#pragma once
#include "engine/input/Input.h"
#include "engine/interface/PointerInput.h"
#include "presentation/PlayParts.h"

namespace Game {

// Whether the player wants to go on: a finger has come down in this frame, away from all buttons. Never in a replay.
inline bool isCourseTouched(engine::World& world) {
    const auto& modes = PlayParts::current().modes;
    if (modes && modes->isReplay()) return false;
    auto& input = world.part<engine::Input>();
    return std::ranges::any_of(input.pointers(), [&](const auto& pointer) {
        return input.wentDown(pointer) && !world.part<engine::PointerInput>().isOverInterface(pointer.id);
    });
}

}
