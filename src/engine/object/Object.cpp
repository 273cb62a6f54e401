#include "engine/object/Object.h"

#include <atomic>

namespace engine {

namespace {

std::atomic<int> boundNow = 0;

// Slots are used again but never freed, so that a Ref may outlive everything. Objects of different worlds share them.
struct SlotPool {
    std::mutex mutex;
    std::vector<detail::RefSlot*> free;
    std::deque<detail::RefSlot> all;
};

SlotPool& slots() {
    static auto* pool = new SlotPool;
    return *pool;
}

}

// Where asserts are off: it costs what needed the object, not the whole game.
void detail::throwMissing(const char* reader) {
    throw std::logic_error(std::string("a destroyed or missing object was used: ") + reader);
}

detail::RefSlot* Object::refSlot() const {
    if (slot) return slot;
    SlotPool& pool = slots();
    std::lock_guard lock(pool.mutex);
    if (pool.free.empty()) return slot = &pool.all.emplace_back();
    slot = pool.free.back();
    pool.free.pop_back();
    return slot;
}

void Object::endLife() {
    alive = false;
    if (slot) {
        SlotPool& pool = slots();
        std::lock_guard lock(pool.mutex);
        ++slot->generation;
        pool.free.push_back(std::exchange(slot, nullptr));
    }
    while (bonds) {
        Bond* bond = bonds;
        bond->unbind();
        bond->ownerEnded();
    }
}

Bond::Bond(Object* wanted) {
    if (!wanted || !wanted->isAlive()) return;
    owner = wanted;
    ++boundNow;
    next = owner->bonds;
    if (next) next->previous = this;
    owner->bonds = this;
}

void Bond::unbind() {
    if (!owner) return;
    (previous ? previous->next : owner->bonds) = next;
    if (next) next->previous = previous;
    owner = nullptr;
    previous = next = nullptr;
    --boundNow;
}

int waitingCallbacks() { return boundNow; }

}
