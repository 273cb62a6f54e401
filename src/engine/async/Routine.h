#pragma once
#include <coroutine>

#include "engine/async/Promise.h"
#include "engine/time/Time.h"

// Steps that take several frames, written one below the other:
//     Routine ScoreView::countUp(int score) {
//         for (int shown = 0; shown <= score; ++shown) {
//             label->setText(std::to_string(shown));
//             co_await wait(0.05s);
//         }
//     }
//     startRoutine(countUp(12));
// This compiler gets some co_await statements wrong without a word. Build owning objects, capturing lambdas and lists
// before the statement that awaits; no ?: with class objects in it; take parameters by value.
namespace engine {

class World;

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    // What a routine waits for; looked at once a frame.
    struct Wait {
        enum class Kind : std::uint8_t { Frame, EndOfFrame, GameTime, RealTime, Condition } kind = Kind::Frame;
        double until = 0;
        std::function<bool()> isOver;
    };

    struct promise_type {
        promise_type* root = this;  // of the routine that was started; others are awaited by it
        Handle leaf = Handle::from_promise(*this), parent;
        Wait wait;
        bool isPaused = false;
        std::exception_ptr error;

        template <class... Args>
        explicit promise_type(const Args&...) noexcept {
            static_assert(((!std::is_aggregate_v<Args> || std::is_trivially_copyable_v<Args>)&&...),
                          "give this parameter type a constructor: the compiler destroys it twice otherwise");
        }
        Routine get_return_object() { return Routine(leaf); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() noexcept {}
        void unhandled_exception() noexcept { error = std::current_exception(); }
    };

    explicit Routine(Handle handle = {}) noexcept : handle(handle) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    // Awaited by another routine: runs to its end before that one goes on.
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle awaiting) const noexcept {
        auto& inner = handle.promise();
        inner.parent = awaiting;
        inner.root = awaiting.promise().root;
        inner.root->leaf = handle;
    }
    void await_resume() const {
        if (handle.promise().error) std::rethrow_exception(handle.promise().error);
    }

    const Wait& waitsFor() const { return handle.promise().wait; }
    void halt() noexcept { handle.promise().isPaused = true; }  // from inside: runs on to its next wait, no further
    bool step();  // up to the next wait; false once finished; throws what the routine threw

private:
    Handle handle;
};

namespace detail {
struct WaitAwaiter {
    explicit WaitAwaiter(Routine::Wait wait) : wait(std::move(wait)) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Handle handle) {
        auto& root = *handle.promise().root;
        root.wait = std::move(wait);
        root.isPaused = true;
    }
    void await_resume() const noexcept {}
    Routine::Wait wait;
};

template <class T>
struct PromiseAwaiter {
    explicit PromiseAwaiter(Promise<T> promise) : promise(std::move(promise)) {
        this->promise.core()->isHandled = true;
    }
    bool await_ready() const noexcept { return !promise.isPending(); }
    void await_suspend(Routine::Handle handle) {
        auto& root = *handle.promise().root;
        root.wait = {Routine::Wait::Kind::Condition, 0, [promise = promise] { return !promise.isPending(); }};
        root.isPaused = true;
    }
    T await_resume() const {
        if (promise.isRejected()) promise.failure().rethrow();
        if constexpr (!std::is_void_v<T>) return promise.value();
    }
    Promise<T> promise;
};
}

detail::WaitAwaiter nextFrame();
detail::WaitAwaiter endOfFrame();  // after everything has been drawn
detail::WaitAwaiter wait(Seconds gameTime);
detail::WaitAwaiter waitReal(Seconds realTime);  // also while game time stands still
detail::WaitAwaiter until(std::function<bool()> condition);
template <class T>
detail::PromiseAwaiter<T> operator co_await(const Promise<T>& promise) {
    return detail::PromiseAwaiter<T>(promise);
}

using RoutineId = std::uint32_t;  // 0 is none

// The routines of one owner. In classes that are not components it stands as the last member, so that it ends first.
class RoutineList {
public:
    explicit RoutineList(World& world);
    RoutineList();  // of the current world
    RoutineList& operator=(RoutineList&&) = delete;
    ~RoutineList();

    RoutineId start(Routine routine);  // 0 if it ended at once
    void stop(RoutineId id);
    void stopAll();
    bool isRunning(RoutineId id) const;

private:
    friend class RoutineSchedule;
    struct Entry;
    bool step(Entry& entry);
    void stepAll(bool atEndOfFrame);
    void sweep();

    World& world;
    std::vector<std::unique_ptr<Entry>> entries;
    RoutineId lastId = 0;
    int stepping = 0;
    bool isListed = false;
};

// Steps all lists of a world that have something to do.
class RoutineSchedule {
public:
    void step(bool atEndOfFrame);

private:
    friend class RoutineList;
    std::vector<RoutineList*> lists;
};

}
