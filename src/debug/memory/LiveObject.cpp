/*
 * Gives nodes, components and loaded things a common way to be listed, named, measured and told
 * apart. Ids come from a table held by the current world, which checks that an entry still means
 * the same object before it uses its number again. Each LiveObject then keeps its own id.
 */
#include "debug/memory/LiveObject.h"

#include <cxxabi.h>
#include <malloc.h>

namespace Game {

namespace {

// The ids that have been given out. An address cannot serve as an id, because another object may later have the same
// address.
class ObjectIds {
public:
    std::int32_t of(const Object& object) {
        auto& [known, id] = ofObjects[&object];
        // A new entry holds no reference, and one left by a dead object does not match either, so
        // both get a fresh number. The first is 1, which leaves 0 for no object.
        if (known.get() != &object) known = &object, id = ++last;
        return id;
    }
    std::int32_t of(const std::shared_ptr<const LoadedThing>& thing) {
        auto& [known, id] = ofThings[thing.get()];
        // An expired entry locks to null, which differs from the thing asked about, so a reused
        // address gets a new id.
        if (known.lock() != thing) known = thing, id = ++last;
        return id;
    }
    void forgetTheDead() {
        // Only entries go; `last` keeps counting, so a forgotten id is not given out again.
        std::erase_if(ofObjects, [](const auto& entry) { return !entry.second.first; });
        std::erase_if(ofThings, [](const auto& entry) { return entry.second.first.expired(); });
    }

private:
    std::unordered_map<const Object*, std::pair<Ref<const Object>, std::int32_t>> ofObjects;
    std::unordered_map<const LoadedThing*, std::pair<std::weak_ptr<const LoadedThing>, std::int32_t>> ofThings;
    std::int32_t last = 0;
};

void collect(Node& node, std::vector<LiveObject>& found) {
    // A dead node is left out together with everything below it.
    if (!node.isAlive()) return;
    found.emplace_back(node);
    for (const auto& component : node.components())
        if (component->isAlive()) found.emplace_back(*component);
    for (Node* child : node.children()) collect(*child, found);
}

std::string classOf(const Component& component) {
    if (const auto* known = findComponentClass(typeid(component))) return known->name;
    int status = 0;
    // The demangled name is allocated with malloc, so it must be released with free.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, &status), std::free);
    const std::string whole = status == 0 ? name.get() : typeid(component).name();
    // Keeps what follows the last colon: "Game::Ball" gives "Ball". Without a colon, rfind gives
    // npos, and adding 1 wraps to 0, which keeps the whole name.
    return whole.substr(whole.rfind(':') + 1);
}

// Nodes and components are allocated one by one, so the heap knows the size of each.
std::int64_t heapBytes(const void* begin) { return std::int64_t(malloc_usable_size(const_cast<void*>(begin))); }

}

std::vector<LiveObject> LiveObject::all(const World& world) {
    World::current().part<ObjectIds>().forgetTheDead();
    std::vector<LiveObject> found;
    for (Node* root : world.roots()) collect(*root, found);
    for (auto& thing : LoadedThing::all()) found.emplace_back(std::move(thing));
    return found;
}

const Object* LiveObject::object() const {
    return sort == Sort::Node ? static_cast<const Object*>(place.get()) : static_cast<const Object*>(part.get());
}

bool LiveObject::exists() const { return thing ? thing->exists() : object() != nullptr; }

std::string LiveObject::name() const {
    if (thing) return thing->name();
    if (place) return place->name();
    return part ? part->name() : "";
}

std::string LiveObject::typeName() const {
    static constexpr const char* ofLoaded[] = {"Texture", "Mesh", "AudioClip", "Font", "ShaderProgram"};
    if (thing) return entryFor(thing->kind(), ofLoaded);
    if (part) return classOf(*part);
    // A component that is gone ends up here as "Object", while a gone node is still called "Node".
    return sort == Sort::Node ? "Node" : "Object";
}

std::int64_t LiveObject::bytes() const {
    if (thing) return thing->bytes();
    if (place) return heapBytes(place.get());
    // The cast finds the start of the whole object, which the heap needs; a pointer to a base
    // class may point inside it.
    return part ? heapBytes(dynamic_cast<const void*>(part.get())) : 0;
}

std::int32_t LiveObject::id() const {
    // An object that went before its id was asked for gives 0 and so equals no object.
    // DebugObjectReference therefore asks in its constructor.
    if (number || !exists()) return number;
    auto& ids = World::current().part<ObjectIds>();
    return number = thing ? ids.of(thing) : ids.of(*object());
}

}
