#pragma once
#include "engine/async/Failure.h"
#include "engine/object/Object.h"

// A result that comes later. A Promise is a handle: copies stand for the same result, and each of them can settle it.
//
//     service->load(id).then(this, [this](const Picture& picture) { show(picture); });
//
// - Settling runs the callbacks at once, in order, inside the settling call; attaching to a settled promise runs the
//   callback inside the attaching call. A second settle is ignored and logged.
// - Callbacks name their owner first. When it is destroyed, the callback and its captures are dropped, and the promise
//   that `then` returned never settles. Without an owner only lambdas without captures compile; detached(...) says that
//   a lambda captures values only.
// - A throw in a callback rejects the promise that `then` returned, and only that one.
// - Rejections that nobody handled are found at the end of the frame: see World::onUnhandledRejection.
// - Belongs to the thread of its world; work of other threads comes back through World::post or inBackground.
namespace engine {

enum class PromiseState { Pending, Resolved, Rejected };

template <class T = void>
class Promise;

template <class F>
struct Detached {
    F function;
};
template <class F>
Detached<F> detached(F function) {
    return {std::move(function)};
}

namespace detail {

class PromiseCore;
using PromisePointer = std::shared_ptr<PromiseCore>;

// One callback. `run` gives the promise that it has settled, so that long chains do not deepen the stack.
class Reaction : public Bond {
public:
    explicit Reaction(Object* owner) : Bond(owner) {}
    virtual PromisePointer run(PromiseCore& source) = 0;
    virtual void drop() = 0;  // forgets captures and what would come after them; may delete this
    void ownerEnded() override {
        isDropped = true;
        if (!isRunning) drop();
    }
    std::unique_ptr<Reaction> next;
    bool isDropped = false, isRunning = false;
};

class PromiseCore : public std::enable_shared_from_this<PromiseCore> {
public:
    explicit PromiseCore(std::string name = {});
    virtual ~PromiseCore();

    virtual void copyValue(const PromiseCore& source) = 0;  // of a resolved one of the same type
    void attach(std::unique_ptr<Reaction> reaction);
    bool settle(PromiseState to, Failure failure = {});  // changes the state only; false when it had one
    static void runReactions(PromisePointer settled);    // and those of all promises that they settle
    void reportProgress(float progress);

    PromiseState state = PromiseState::Pending;
    bool isHandled = false;  // somebody listens, and is answerable for the failure
    int id;
    Failure failure;
    std::string name;
    std::vector<std::function<bool(float)>> progressListeners;  // false: the owner is gone

private:
    std::unique_ptr<Reaction> first;
    Reaction* last = nullptr;
};

template <class T>
using Stored = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

template <class T>
struct PromiseData : PromiseCore {
    using PromiseCore::PromiseCore;
    void copyValue(const PromiseCore& source) override {
        value.emplace(*static_cast<const PromiseData&>(source).value);
    }
    std::optional<Stored<T>> value;
};

template <class T>
struct Unwrapped {
    using type = T;
    static constexpr bool isPromise = false;
};
template <class T>
struct Unwrapped<Promise<T>> {
    using type = T;
    static constexpr bool isPromise = true;
};

// Callbacks may take the value or leave it.
template <class F, class T>
decltype(auto) callWith(F& function, PromiseData<T>& source) {
    if constexpr (std::is_void_v<T>)
        return function();
    else if constexpr (std::is_invocable_v<F&, const T&>)
        return function(std::as_const(*source.value));
    else
        return function();
}
template <class F, class T>
using ResultOf = std::remove_cvref_t<decltype(callWith(std::declval<F&>(), std::declval<PromiseData<T>&>()))>;

template <class F>
decltype(auto) callWithFailure(F& function, const Failure& failure) {
    if constexpr (std::is_invocable_v<F&, const Failure&>)
        return function(failure);
    else
        return function();
}

// When `target` is open, gives it a value and resolves it.
template <class U>
PromisePointer resolveData(const std::shared_ptr<PromiseData<U>>& target, auto&&... value) {
    if (target->state != PromiseState::Pending) return nullptr;
    target->value.emplace(std::forward<decltype(value)>(value)...);
    target->settle(PromiseState::Resolved);
    return target;
}
inline PromisePointer rejectData(const PromisePointer& target, Failure failure) {
    return target->settle(PromiseState::Rejected, std::move(failure)) ? target : nullptr;
}
void follow(PromiseCore& source, const PromisePointer& target);  // settles `target` as `source` is or will be

enum class When { Resolved, Rejected, Settled };

// The function of one `then` and its kin. Thousands of them are compiled, so only what needs its type is a template: to
// destroy it, and to call it. `call` puts what the function gives into `target`, or returns the promise that it gave.
struct Function {
    using Call = PromisePointer (*)(void* function, PromiseCore& source, PromiseCore& target);
    std::unique_ptr<void, void (*)(void*)> closure;
    Call call;
};

template <class U>
PromisePointer keepResult(PromiseCore& target, auto&& call) {
    using R = std::remove_cvref_t<decltype(call())>;
    auto& data = static_cast<PromiseData<U>&>(target);
    if constexpr (Unwrapped<R>::isPromise) {
        return call().core();
    } else if constexpr (!std::is_void_v<R>) {
        decltype(auto) result = call();
        if (data.state == PromiseState::Pending) data.value.emplace(std::forward<decltype(result)>(result));
    } else {
        call();
        if constexpr (!std::is_void_v<U>)
            return std::make_shared<PromiseData<U>>();  // never settles: there is no value
        else
            data.value.emplace();
    }
    return nullptr;
}

template <When when, class T, class U, class F>
Function functionOf(F function) {
    Function::Call call = [](void* closure, PromiseCore& source, [[maybe_unused]] PromiseCore& target) {
        F& function = *static_cast<F*>(closure);
        if constexpr (when == When::Resolved) {
            return keepResult<U>(
                target, [&]() -> decltype(auto) { return callWith(function, static_cast<PromiseData<T>&>(source)); });
        } else if constexpr (when == When::Rejected) {
            return keepResult<U>(target, [&]() -> decltype(auto) { return callWithFailure(function, source.failure); });
        } else {
            function();
            return PromisePointer();
        }
    };
    return {{new F(std::move(function)), [](void* closure) { delete static_cast<F*>(closure); }}, call};
}

// With isOwned the callback is dropped at once when the owner is gone already.
void attach(PromiseCore& source, When when, Object* owner, bool isOwned, Function function, PromisePointer target);

// What may be called without an owner that could end before.
template <class F>
F ownerless(F callback) {
    static_assert(std::is_empty_v<F> || std::is_pointer_v<F>,
                  "name the owner first: then(this, ...); or say detached(...) for captured values");
    return callback;
}
template <class F>
F ownerless(Detached<F> callback) {
    return std::move(callback.function);
}

}

template <class T>
class Promise {
public:
    using Value = T;

    Promise() : Promise(std::string()) {}
    explicit Promise(std::string name) : data(std::make_shared<detail::PromiseData<T>>(std::move(name))) {}
    static Promise resolved(auto&&... value) {
        Promise promise;
        promise.resolve(std::forward<decltype(value)>(value)...);
        return promise;
    }
    static Promise rejected(Failure failure) {
        Promise promise;
        promise.reject(std::move(failure));
        return promise;
    }

    PromiseState state() const { return data->state; }
    bool isPending() const { return data->state == PromiseState::Pending; }
    bool isResolved() const { return data->state == PromiseState::Resolved; }
    bool isRejected() const { return data->state == PromiseState::Rejected; }
    const detail::Stored<T>& value() const { return *data->value; }  // of a resolved one
    const Failure& failure() const { return data->failure; }         // of a rejected one
    int id() const { return data->id; }                              // distinct for each promise of the process
    const std::string& name() const { return data->name; }

    void resolve(auto&&... value) const {
        if (isPending())
            run(detail::resolveData(data, std::forward<decltype(value)>(value)...));
        else
            data->settle(PromiseState::Resolved);
    }
    void reject(Failure failure) const { run(detail::rejectData(data, std::move(failure))); }
    // Where several may settle it, such as a window's buttons and its end: the first one does.
    void resolveIfPending(auto&&... value) const {
        if (isPending()) resolve(std::forward<decltype(value)>(value)...);
    }
    void rejectIfPending(Failure failure) const {
        if (isPending()) reject(std::move(failure));
    }
    // Settles this one as the other will be.
    void follow(const Promise& other) const { detail::follow(*other.data, data); }

    // Gives a promise of the callback's result. A failure passes by the callback and goes on to that promise.
    template <class F>
    auto then(Object* owner, F callback) const {
        return attachThen(owner, true, std::move(callback));
    }
    template <class F>
    auto then(F callback) const {
        return attachThen(nullptr, false, detail::ownerless(std::move(callback)));
    }

    // For failures only. The callback takes (const Failure&) or nothing and gives a T, a Promise<T> or, of a
    // Promise<void>, nothing; a value passes by. Of a Promise<T> a callback without a result ends the chain.
    template <class F>
    auto catchError(Object* owner, F callback) const {
        return attach<detail::When::Rejected, T>(owner, true, std::move(callback));
    }
    template <class F>
    auto catchError(F callback) const {
        return attach<detail::When::Rejected, T>(nullptr, false, detail::ownerless(std::move(callback)));
    }

    // These end a failure that nobody has to hear of; their names tell the reason. What follows goes on as if all were
    // well. After a Promise<T> nothing follows, since there is no value.
    Promise ifPossible() const {
        return catchError([] {});
    }  // all does without: a picture, a note to the server
    Promise orTold() const {
        return catchError([] {});
    }  // the player was told by what failed, or called it off

    // In both cases; value or failure go on to the promise returned.
    template <class F>
    Promise finally(Object* owner, F callback) const {
        return attach<detail::When::Settled, T>(owner, true, std::move(callback));
    }
    template <class F>
    Promise finally(F callback) const {
        return attach<detail::When::Settled, T>(nullptr, false, detail::ownerless(std::move(callback)));
    }

    // The end of a chain: as `then`, but nothing follows.
    template <class F>
    void done(Object* owner, F callback) const {
        (void)then(owner, std::move(callback));
    }

    // From 0 to 1, while pending.
    void reportProgress(float progress) const { data->reportProgress(progress); }
    template <class F>
    void progress(Object* owner, F callback) const {
        data->progressListeners.push_back(
            [owner = Ref<Object>(owner), callback = std::move(callback)](float progress) mutable {
                if (owner) callback(progress);
                return bool(owner);
            });
    }

    friend bool operator==(const Promise& a, const Promise& b) { return a.data == b.data; }
    const std::shared_ptr<detail::PromiseData<T>>& core() const { return data; }

private:
    static void run(detail::PromisePointer settled) {
        if (settled) detail::PromiseCore::runReactions(std::move(settled));
    }
    template <detail::When when, class U, class F>
    Promise<U> attach(Object* owner, bool isOwned, F callback) const {
        Promise<U> derived;
        detail::attach(*data, when, owner, isOwned, detail::functionOf<when, T, U>(std::move(callback)),
                       derived.core());
        return derived;
    }
    template <class F>
    auto attachThen(Object* owner, bool isOwned, F callback) const {
        using U = typename detail::Unwrapped<detail::ResultOf<F, T>>::type;
        return attach<detail::When::Resolved, U>(owner, isOwned, std::move(callback));
    }

    std::shared_ptr<detail::PromiseData<T>> data;
};

// Resolves when all have, with their values in order; rejects with the first failure.
template <class T>
auto allOf(const std::vector<Promise<T>>& promises) {
    using List = std::conditional_t<std::is_void_v<T>, std::monostate, std::vector<detail::Stored<T>>>;
    using Result = std::conditional_t<std::is_void_v<T>, void, List>;
    struct Progress {
        std::vector<std::optional<detail::Stored<T>>> values;
        std::size_t open;
    };
    Promise<Result> all;
    auto progress = std::make_shared<Progress>(Progress{{}, promises.size()});
    progress->values.resize(promises.size());
    auto finish = [all, progress] {
        if constexpr (std::is_void_v<T>)
            all.resolve();
        else {
            List values;
            for (auto& value : progress->values) values.push_back(std::move(*value));
            all.resolve(std::move(values));
        }
    };
    if (promises.empty()) return finish(), all;
    for (std::size_t i = 0; i < promises.size(); ++i)
        promises[i]
            .then(detached([progress, finish, i](const auto&... value) {
                progress->values[i].emplace(value...);
                if (--progress->open == 0) finish();
            }))
            .catchError(detached([all](const Failure& failure) { all.rejectIfPending(failure); }));
    return all;
}

// Settles in the same way as the first of them that settles.
template <class T>
Promise<T> firstOf(const std::vector<Promise<T>>& promises) {
    Promise<T> first;
    for (auto& promise : promises)
        promise.then(detached([first](const auto&... value) { first.resolveIfPending(value...); }))
            .catchError(detached([first](const Failure& failure) { first.rejectIfPending(failure); }));
    return first;
}

// Starts each when the one before has resolved; a failure ends the row.
Promise<> inSequence(std::vector<std::function<Promise<>()>> steps);

}
