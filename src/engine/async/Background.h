#pragma once
#include <stop_token>

#include "engine/async/Promise.h"

namespace engine {

class World;

namespace detail {
// Runs `work` on a thread of the pool and `finish` on the world's own; `finish` is destroyed there too.
void runInBackground(World& world, std::stop_token cancel, std::function<void()> work, std::function<void()> finish);
void finishBackgroundWork(World& world);  // returns once there is none
}

// Runs work on another thread and settles the promise on this one, with the value or the exception. The work sees this
// world as its current one. Cancelled work that has not begun is left out, and then the promise never settles; work in
// progress asks the token itself. A world waits for its work before it ends.
template <class F>
auto inBackground(World& world, F work, std::stop_token cancel = {}) {
    using R = std::invoke_result_t<F&>;
    struct Task {
        explicit Task(F work) : work(std::move(work)) {}
        F work;
        std::optional<detail::Stored<R>> value;
        Failure failure;
    };
    Promise<R> promise;
    auto task = std::make_shared<Task>(std::move(work));
    Task* running = task.get();  // kept alive by `finish`
    detail::runInBackground(
        world, cancel,
        [running] {
            try {
                if constexpr (std::is_void_v<R>)
                    running->work(), running->value.emplace();
                else
                    running->value.emplace(running->work());
            } catch (...) {
                running->failure = Failure::current();
            }
        },
        [promise, task = std::move(task)] {
            if (task->failure)
                promise.reject(task->failure);
            else if constexpr (std::is_void_v<R>)
                promise.resolve();
            else
                promise.resolve(std::move(*task->value));
        });
    return promise;
}

}
