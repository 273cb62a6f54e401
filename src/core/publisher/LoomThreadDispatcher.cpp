/*
 * Hands actions to the world's own thread through its queue. `Invoke` returns without waiting for
 * a posted action, while `InvokeAndWait` blocks until it has run.
 */
#include "core/publisher/LoomThreadDispatcher.h"

#include <future>

#include "engine/world/World.h"

namespace Tarnwick::LoomThreadDispatcher {

using engine::World;

void Invoke(std::function<void()> action, When when) {
    World& world = World::current();
    if (when == When::AtOnceOnMainThread && world.isOnOwnThread())
        action();
    else
        world.post(std::move(action));
}

void InvokeAndWait(const std::function<void()>& action) {
    World& world = World::current();
    if (world.isOnOwnThread()) return action();
    auto task = std::make_shared<std::packaged_task<void()>>(action);
    std::future<void> done = task->get_future();
    world.post([task] { (*task)(); });
    // Waits in short steps to notice an ending world, whose queue would leave this thread waiting
    // forever.
    while (done.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready)
        if (world.isEnding()) throw std::runtime_error("the game ends: its main thread runs nothing more");
    done.get();
}

}
