#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Background.h"

namespace Game {

// Does work on another thread that is too slow for a frame. The promise settles on the main thread, in a later frame.
class TaskManager : public SceneBehaviourSingleton<TaskManager> {
public:
    template <class F>
    auto submitTask(F action) {
        return inBackground(world(), std::move(action));
    }
    void invokeOnLoomThread(std::function<void()> action) { world().post(std::move(action)); }  // from any thread
};

}
