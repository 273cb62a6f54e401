/*
 * Runs coroutines in slices. A routine given to a list runs at once to its first wait, and the
 * list enters itself in the world's RoutineSchedule; later passes go through stepAll, which checks
 * the wait kept in the root's promise and, once it is over, resumes the innermost routine. Ended
 * entries are marked dead and erased by sweep when no step of the list is under way. What a
 * routine throws ends it alone and goes to World::report.
 */
#include "engine/async/Routine.h"

#include "engine/world/World.h"

namespace engine {

using Kind = Routine::Wait::Kind;

// A loop instead of nested resumes, so that the stack does not grow with awaited routines.
bool Routine::step() {
    auto& root = handle.promise();
    for (root.isPaused = false; !root.isPaused;) {
        Handle current = root.leaf;
        current.resume();
        if (!current.done()) continue;
        // The started routine itself is done: await_resume throws what it left in `error`. An
        // awaited one hands over to its parent instead, whose own await_resume throws there.
        if (current == handle) {
            await_resume();
            return false;
        }
        root.leaf = current.promise().parent;
    }
    return true;
}

detail::WaitAwaiter nextFrame() {  // one that starts in `update` must not run twice in this frame
    return detail::WaitAwaiter({Kind::Frame, double(World::current().time.frame + 1)});
}
detail::WaitAwaiter endOfFrame() { return detail::WaitAwaiter({Kind::EndOfFrame}); }
// Game time 10.0 and a wait of 0.05 give a deadline of 10.05; the first pass at or after it
// resumes, and the overshoot is not made up.
detail::WaitAwaiter wait(Seconds gameTime) {
    return detail::WaitAwaiter({Kind::GameTime, World::current().time.game + gameTime.count()});
}
detail::WaitAwaiter waitReal(Seconds realTime) {
    return detail::WaitAwaiter({Kind::RealTime, World::current().time.real + realTime.count()});
}
detail::WaitAwaiter until(std::function<bool()> condition) {
    return detail::WaitAwaiter({Kind::Condition, 0, std::move(condition)});
}

// Kept on the heap, so that an Entry& held by a step stays good when its routine starts another
// and `entries` grows.
struct RoutineList::Entry {
    RoutineId id;
    Routine routine;
    bool isDead = false, isStepping = false;
};

// Parts end in the reverse order of their making: made here, the schedule outlives each part that has a list.
RoutineList::RoutineList(World& world) : world(world) { world.part<RoutineSchedule>(); }
RoutineList::RoutineList() : RoutineList(World::current()) {}

RoutineList::~RoutineList() {
    stopAll();
    // Set to null, not erased: RoutineSchedule::step may be walking `lists` by index.
    if (isListed) std::ranges::replace(world.part<RoutineSchedule>().lists, this, nullptr);
}

RoutineId RoutineList::start(Routine routine) {
    auto made = std::make_unique<Entry>(Entry{++lastId, std::move(routine)});
    Entry& entry = *made;
    entries.push_back(std::move(made));
    if (!isListed) world.part<RoutineSchedule>().lists.push_back(this), isListed = true;
    RoutineId id = step(entry) ? entry.id : 0;
    sweep();
    return id;
}

// Routines are neither moved nor destroyed while any of this list is being stepped.
bool RoutineList::step(Entry& entry) {
    ++stepping;
    entry.isStepping = true;
    try {
        if (!entry.routine.step()) entry.isDead = true;
    } catch (...) {
        entry.isDead = true;
        world.report(Failure::current(), "a routine");
    }
    entry.isStepping = false;
    --stepping;
    return !entry.isDead;
}

void RoutineList::stop(RoutineId id) {
    for (auto& entry : entries) {
        if (entry->id != id || entry->isDead) continue;
        entry->isDead = true;
        // A coroutine that is executing must not be destroyed, so it is halted and goes with the
        // sweep after its step.
        if (entry->isStepping)
            entry->routine.halt();
        else
            entry->routine = Routine();  // runs its clean-up now
        return;
    }
}

void RoutineList::stopAll() {
    for (std::size_t i = 0; i < entries.size(); ++i) stop(entries[i]->id);
    sweep();
}

bool RoutineList::isRunning(RoutineId id) const {
    return std::ranges::any_of(entries, [id](auto& entry) { return entry->id == id && !entry->isDead; });
}

void RoutineList::sweep() {
    if (stepping == 0) std::erase_if(entries, [](auto& entry) { return entry->isDead; });
}

void RoutineList::stepAll(bool atEndOfFrame) {
    // Keeps sweep from erasing under the index when a routine in this loop calls start or stopAll.
    // As `count` is fixed, routines started here wait for a later pass.
    ++stepping;
    for (std::size_t i = 0, count = entries.size(); i < count; ++i) {
        Entry& entry = *entries[i];
        if (entry.isDead || entry.isStepping) continue;
        const Routine::Wait& wait = entry.routine.waitsFor();
        if ((wait.kind == Kind::EndOfFrame) != atEndOfFrame) continue;
        try {
            if (wait.kind == Kind::Frame && double(world.time.frame) < wait.until) continue;
            if (wait.kind == Kind::GameTime && world.time.game < wait.until) continue;
            if (wait.kind == Kind::RealTime && world.time.real < wait.until) continue;
            if (wait.kind == Kind::Condition && !wait.isOver()) continue;
        } catch (...) {
            stop(entry.id);
            world.report(Failure::current(), "a routine's condition");
            continue;
        }
        step(entry);
    }
    --stepping;
    sweep();
}

void RoutineSchedule::step(bool atEndOfFrame) {
    for (std::size_t i = 0, count = lists.size(); i < count; ++i)
        if (lists[i]) lists[i]->stepAll(atEndOfFrame);
    // Empty lists leave and enter again with their next start; null ones stand for lists that were
    // destroyed.
    std::erase_if(lists, [](RoutineList* list) {
        if (list && list->entries.empty()) list->isListed = false;
        return !list || !list->isListed;
    });
}

}
