/*
 * Keeps one process-wide list, keyed by address, of the things that are loaded. begins adds an
 * entry, ends removes it, isCalled renames it, and all hands out shared entries that may outlast
 * their removal. One mutex guards the list as well as the changing fields of each entry.
 */
#include "engine/object/LoadedThing.h"

namespace engine {

namespace {

struct ThingList {
    std::mutex mutex;
    std::unordered_map<const void*, std::shared_ptr<LoadedThing>> things;
    std::uint64_t made = 0;
};

// Never ends, since some of them go with the last globals.
ThingList& loadedThings() {
    static auto* list = new ThingList;
    return *list;
}

}

void LoadedThing::begins(const void* thing, Kind kind, Bytes bytes, std::string name) {
    ThingList& list = loadedThings();
    std::lock_guard lock(list.mutex);
    list.things[thing].reset(new LoadedThing(thing, kind, bytes, std::move(name), ++list.made));
}

void LoadedThing::ends(const void* thing) {
    ThingList& list = loadedThings();
    std::lock_guard lock(list.mutex);
    const auto found = list.things.find(thing);
    if (found == list.things.end()) return;
    // Whoever still holds the entry from all() reads from here on that the thing is gone and takes
    // 0 bytes.
    found->second->thing = nullptr;
    list.things.erase(found);
}

void LoadedThing::isCalled(const void* thing, std::string name) {
    ThingList& list = loadedThings();
    std::lock_guard lock(list.mutex);
    if (const auto found = list.things.find(thing); found != list.things.end()) found->second->title = std::move(name);
}

std::vector<std::shared_ptr<const LoadedThing>> LoadedThing::all() {
    std::vector<std::shared_ptr<const LoadedThing>> found;
    {
        ThingList& list = loadedThings();
        std::lock_guard lock(list.mutex);
        for (const auto& [at, thing] : list.things) found.push_back(thing);
    }
    // The map has no order of its own; age is const, so reading it needs no lock.
    std::ranges::sort(found, {}, [](const auto& thing) { return thing->age; });
    return found;
}

std::string LoadedThing::name() const {
    std::lock_guard lock(loadedThings().mutex);
    return title;
}

bool LoadedThing::exists() const {
    std::lock_guard lock(loadedThings().mutex);
    return thing != nullptr;
}

// Whatever ends on another thread waits for the answer.
std::int64_t LoadedThing::bytes() const {
    std::lock_guard lock(loadedThings().mutex);
    // measure must call nothing here that locks: the mutex is not recursive.
    return thing ? measure(thing) : 0;
}

}
