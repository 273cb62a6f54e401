/*
 * Settles promises and runs what hangs on them. Settling only records the result; runReactions()
 * then calls the reactions in the order they were attached, and each may hand back a further
 * promise whose reactions are due. A callback's outcome goes to its target promise: its own value,
 * the result of a promise it returned, or the exception it threw. A rejection that nothing was
 * attached to is reported to the current world.
 */
#include "engine/async/Promise.h"

#include <atomic>

#include "engine/log/Log.h"
#include "engine/object/Object.h"
#include "engine/world/World.h"

namespace engine {

static std::atomic<int> pendingNow = 0;
int waitingPromises() { return pendingNow; }

std::string Failure::message() const {
    if (!error) return "no failure";
    if (auto* exception = as<std::exception>()) return exception->what();
    return "an unknown exception";
}

namespace detail {

PromiseCore::PromiseCore(std::string name) : name(std::move(name)) {
    static std::atomic<int> lastId = 0;
    id = ++lastId;
    ++pendingNow;
}

PromiseCore::~PromiseCore() {
    // A promise leaves the count once, either here or in settle().
    if (state == PromiseState::Pending) --pendingNow;
    while (first) first = std::move(first->next);  // one by one: a long row must not end in deep recursion
}

void PromiseCore::attach(std::unique_ptr<Reaction> reaction) {
    // Set even for a reaction that is already dropped, so a rejection is not reported as unhandled
    // just because the owner is gone.
    isHandled = true;
    if (reaction->isDropped) return;
    (last ? last->next : first) = std::move(reaction);
    last = last ? last->next.get() : first.get();
    // On a settled promise the reaction runs at once, before attach() returns. This needs a core
    // that is held by a shared pointer.
    if (state != PromiseState::Pending) runReactions(shared_from_this());
}

// Changes the state but runs no reactions; the caller has to pass the promise to runReactions().
// The first result stands, and a second one is only logged.
bool PromiseCore::settle(PromiseState to, Failure why) {
    if (state != PromiseState::Pending) {
        logWarning("promise " + std::to_string(id) + " " + name + " was settled twice" +
                   (why ? ": " + why.message() : ""));
        return false;
    }
    state = to;
    --pendingNow;
    failure = std::move(why);
    progressListeners.clear();
    return true;
}

// Depth first, as nested calls would do it, but on a list of our own: what a callback settles comes before the next
// callback.
void PromiseCore::runReactions(PromisePointer settled) {
    // Used as a stack: if A has callbacks 1 and 2, and 1 settles B, then B lies on top and its
    // reactions run before 2.
    std::vector<PromisePointer> open;
    open.push_back(std::move(settled));
    while (!open.empty()) {
        // A copy, because the list may move its entries when it grows, and the promise must
        // outlive its reaction.
        PromisePointer source = open.back();
        if (!source->first) {
            if (source->state == PromiseState::Rejected && !source->isHandled)
                if (World* world = World::currentOrNone()) world->rejected(source);
            open.pop_back();
            continue;
        }
        std::unique_ptr<Reaction> reaction = std::move(source->first);
        // Taken off the row before it runs, so that a callback can attach more to the same promise
        // without disturbing it.
        source->first = std::move(reaction->next);
        if (!source->first) source->last = nullptr;
        if (reaction->isDropped) continue;
        reaction->isRunning = true;
        PromisePointer next = reaction->run(*source);
        reaction.reset();
        if (next) open.push_back(std::move(next));
    }
}

void PromiseCore::reportProgress(float progress) {
    if (state != PromiseState::Pending) return;
    // The listeners are taken out while they are called, so that one may add others. Those that
    // return false are removed, and the rest go back ahead of the new ones.
    auto listeners = std::move(progressListeners);
    std::erase_if(listeners, [progress](auto& listener) { return !listener(progress); });
    progressListeners.insert(progressListeners.begin(), listeners.begin(), listeners.end());
}

// Settles `target` as `source` was settled.
static PromisePointer copyResult(PromiseCore& source, const PromisePointer& target) {
    if (source.state == PromiseState::Rejected) return rejectData(target, source.failure);
    // Null tells runReactions() that there is nothing further to run for a target settled before.
    if (target->state != PromiseState::Pending) return nullptr;
    target->copyValue(source);
    target->settle(PromiseState::Resolved);
    return target;
}

namespace {

// Hands a result on to another promise, without a function and without an owner.
class Forward final : public Reaction {
public:
    explicit Forward(PromisePointer target) : Reaction(nullptr), target(std::move(target)) {}
    PromisePointer run(PromiseCore& source) override { return copyResult(source, target); }
    void drop() override { target.reset(); }

private:
    PromisePointer target;
};

class Callback final : public Reaction {
public:
    Callback(When when, Object* owner, Function function, PromisePointer target)
        : Reaction(owner), when(when), function(std::move(function)), target(std::move(target)) {}
    ~Callback() override { unbind(); }  // the function may hold the owner, which ends with it

    PromisePointer run(PromiseCore& source) override {
        // A callback for the other outcome is skipped and the result passes through, so a failure
        // travels down a chain until something handles it.
        if (when == When::Resolved && source.state == PromiseState::Rejected) return copyResult(source, target);
        if (when == When::Rejected && source.state == PromiseState::Resolved) return copyResult(source, target);
        try {
            PromisePointer inner = function.call(function.closure.get(), source, *target);
            // Such a callback cannot change the result unless it throws; a promise that it returns
            // is not waited for.
            if (when == When::Settled) return copyResult(source, target);
            if (!inner)
                return target->state == PromiseState::Pending && target->settle(PromiseState::Resolved) ? target
                                                                                                        : nullptr;
            // A returned promise that is still open settles the target later through a Forward.
            // One already settled is copied at once and marked as handled, because its failure now
            // goes on in the target.
            if (inner->state == PromiseState::Pending) return follow(*inner, target), nullptr;
            inner->isHandled = true;
            return copyResult(*inner, target);
        } catch (...) {
            return rejectData(target, Failure::current());
        }
    }
    // The members are emptied first and the locals end last, when this object is no longer
    // touched.
    void drop() override {  // the captures may hold the promise that this hangs on, and end it
        [[maybe_unused]] auto captures = std::move(function.closure);
        [[maybe_unused]] auto result = std::move(target);
    }

private:
    When when;
    Function function;
    PromisePointer target;
};

}

void follow(PromiseCore& source, const PromisePointer& target) { source.attach(std::make_unique<Forward>(target)); }

void attach(PromiseCore& source, When when, Object* owner, bool isOwned, Function function, PromisePointer target) {
    auto reaction = std::make_unique<Callback>(when, owner, std::move(function), std::move(target));
    // isOwned tells a callback whose owner has already ended from one that never had an owner;
    // only the first is ended here.
    if (isOwned && !reaction->isBound()) reaction->ownerEnded();
    source.attach(std::move(reaction));
}

}

// Each step is started only once the one before has resolved. The first rejection rejects the
// whole and no later step starts; an empty list resolves at once. The steps are shared, since they
// must last until the final callback has run.
static void runStep(std::shared_ptr<std::vector<std::function<Promise<>()>>> steps, std::size_t index,
                    Promise<> whole) {
    if (index == steps->size()) return whole.resolve();
    (*steps)[index]()
        .then(detached([=] { runStep(steps, index + 1, whole); }))
        .catchError(detached([whole](const Failure& failure) { whole.reject(failure); }));
}

Promise<> inSequence(std::vector<std::function<Promise<>()>> steps) {
    Promise<> whole;
    runStep(std::make_shared<std::vector<std::function<Promise<>()>>>(std::move(steps)), 0, whole);
    return whole;
}

}
