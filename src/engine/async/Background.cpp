/*
 * Runs work on a pool of threads that all worlds share and posts what follows back to the world it
 * came from. Each task is counted in its world before it is queued and counted off once its
 * `finish` is posted, so finishBackgroundWork() can wait for zero. A world that uses no threads
 * does both parts in one posted call.
 */
#include "engine/async/Background.h"

#include <condition_variable>
#include <thread>

#include "engine/world/World.h"

namespace engine {

namespace {

struct Task {
    World* world;
    std::stop_token cancel;
    std::function<void()> work, finish;
};

// Counts what a world has sent away, so that it can wait for it.
struct WorkInProgress {
    void finish() {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return count == 0; });
    }
    void add(int more) {
        std::lock_guard lock(mutex);
        count += more;
        changed.notify_all();
    }
    std::mutex mutex;
    std::condition_variable changed;
    int count = 0;
};

class ThreadPool {
public:
    ThreadPool() {
        // hardware_concurrency() may give 0 when it does not know.
        unsigned count = std::max(2u, std::thread::hardware_concurrency());
        for (unsigned i = 0; i < count; ++i) threads.emplace_back([this](std::stop_token ending) { serve(ending); });
    }
    void add(Task task) {
        {
            std::lock_guard lock(mutex);
            tasks.push_back(std::move(task));
        }
        changed.notify_one();
    }

private:
    void serve(std::stop_token ending) {
        while (true) {
            std::unique_lock lock(mutex);
            // Gives false only when the pool is ending and the queue is empty, so tasks still
            // queued are served first.
            if (!changed.wait(lock, ending, [this] { return !tasks.empty(); })) return;
            Task task = std::move(tasks.front());
            tasks.pop_front();
            lock.unlock();
            World& world = *task.world;
            bool isCancelled = task.cancel.stop_requested();
            if (!isCancelled) {
                World::Scope scope(world);
                task.work();
            }
            // Posted for cancelled work too, so that what `finish` holds ends on the world's
            // thread.
            world.post([finish = std::move(task.finish), isCancelled] {
                if (!isCancelled) finish();
            });
            // The task's captures must be gone before the count falls, as the world may end right
            // after.
            task = Task();
            world.part<WorkInProgress>().add(-1);
        }
    }

    std::mutex mutex;
    std::condition_variable_any changed;
    std::deque<Task> tasks;
    // Declared last, so the threads are joined before the queue and the mutex end.
    std::vector<std::jthread> threads;
};

}

void detail::runInBackground(World& world, std::stop_token cancel, std::function<void()> work,
                             std::function<void()> finish) {
    if (!world.settings().usesThreads) {
        world.post([=] {
            if (cancel.stop_requested()) return;
            work();
            finish();
        });
        return;
    }
    static ThreadPool pool;
    world.part<WorkInProgress>().add(1);
    pool.add({&world, std::move(cancel), std::move(work), std::move(finish)});
}

void detail::finishBackgroundWork(World& world) { world.part<WorkInProgress>().finish(); }
}
