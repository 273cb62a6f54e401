/*
 * Lists what is alive in a world and turns each object into text for the memory reports.
 * LiveObject::all walks the node trees and then adds the loaded things, giving handles that look
 * up name, type and size when asked. Ids come from one ObjectIds table kept as a part of the
 * current world, so separate handles to one object agree. The string functions build on these
 * handles and write a <null> text for an object that is absent or gone.
 */
#include "debug/memory/DebugMemoryBase.h"

#include <cxxabi.h>
#include <malloc.h>

#include "core/AssetUtil.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/interface/Picture.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "engine/text/PlainText.h"

namespace Game {

namespace {

// The ids that have been given out. An address cannot serve as an id, because another object may later have the same
// address.
class ObjectIds {
public:
    std::int32_t of(const Object& object) {
        // A new address gets an entry with a null reference, so the test below fails and hands out
        // an id. The same happens when the old object has died and another took its address. Ids
        // start at 1, which leaves 0 for no object.
        auto& [known, id] = ofObjects[&object];
        if (known.get() != &object) known = &object, id = ++last;
        return id;
    }
    std::int32_t of(const std::shared_ptr<const LoadedThing>& thing) {
        auto& [known, id] = ofThings[thing.get()];
        if (known.lock() != thing) known = thing, id = ++last;
        return id;
    }
    void forgetTheDead() {
        std::erase_if(ofObjects, [](const auto& entry) { return !entry.second.first; });
        std::erase_if(ofThings, [](const auto& entry) { return entry.second.first.expired(); });
    }

private:
    std::unordered_map<const Object*, std::pair<Ref<const Object>, std::int32_t>> ofObjects;
    std::unordered_map<const LoadedThing*, std::pair<std::weak_ptr<const LoadedThing>, std::int32_t>> ofThings;
    std::int32_t last = 0;
};

// A dead node ends the walk at that point, so its components and its whole subtree are left out
// with it.
void collect(Node& node, std::vector<LiveObject>& found) {
    if (!node.isAlive()) return;
    found.emplace_back(node);
    for (const auto& component : node.components())
        if (component->isAlive()) found.emplace_back(*component);
    for (Node* child : node.children()) collect(*child, found);
}

std::string classOf(const Component& component) {
    if (const auto* known = findComponentClass(typeid(component))) return known->name;
    int status = 0;
    // The demangler returns memory from malloc, so it has to be released with free and not with
    // delete.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, &status), std::free);
    const std::string whole = status == 0 ? name.get() : typeid(component).name();
    // Without a colon rfind gives npos, and npos + 1 wraps to 0, so the whole name stays.
    // Game::Tree becomes Tree.
    return whole.substr(whole.rfind(':') + 1);
}

// Nodes and components are allocated one by one, so the heap knows the size of each.
std::int64_t heapBytes(const void* begin) { return std::int64_t(malloc_usable_size(const_cast<void*>(begin))); }

}

std::vector<LiveObject> LiveObject::all(const World& world) {
    // Keeps the table from growing with each report. Objects that still live keep their ids.
    World::current().part<ObjectIds>().forgetTheDead();
    std::vector<LiveObject> found;
    for (Node* root : world.roots()) collect(*root, found);
    for (auto& thing : LoadedThing::all()) found.emplace_back(std::move(thing));
    return found;
}

// For a loaded thing this gives null, because part is empty then. Callers therefore look at thing
// first.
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
    return sort == Sort::Node ? "Node" : "Object";
}

std::int64_t LiveObject::bytes() const {
    if (thing) return thing->bytes();
    if (place) return heapBytes(place.get());
    // The heap only knows the address where the allocation began. A Component pointer may point
    // into the middle of an object with several bases, and the cast to void gives the start of the
    // whole object.
    return part ? heapBytes(dynamic_cast<const void*>(part.get())) : 0;
}

std::int32_t LiveObject::id() const {
    // An id once given outlasts the object, so handles that were compared before keep their order.
    // A handle first asked after the object is gone gives 0 and equals every other handle with 0.
    if (number || !exists()) return number;
    auto& ids = World::current().part<ObjectIds>();
    return number = thing ? ids.of(thing) : ids.of(*object());
}

static std::string described(const LiveObject& object, const char* nameless, const char* ownerKey, const Node* owner) {
    const std::string name = object.name();
    return "(name=" + (name.empty() ? nameless : name) + ")(type=" + object.typeName() + ")" +
           (ownerKey ? std::string("(") + ownerKey + "=" + DebugMemoryBase::getOwnerString(owner) + ")" : "") +
           "(instanceId=" + DebugMemoryBase::getIdString(object.id()) + ")";
}

std::string DebugMemoryBase::padded(const std::string& text, std::size_t width) {
    // The min keeps the unsigned subtraction from wrapping: text longer than width comes back
    // uncut. A text of 6 letters at width 9 gets three blanks.
    return std::string(width - std::min(width, text.size()), ' ') + text;
}

std::string DebugMemoryBase::getSizeString(std::int64_t bytes) {
    return padded(AssetUtil::MemoryStats::getSizeString(bytes), 9);
}

std::string DebugMemoryBase::getIdString(std::int32_t id) { return formatted("%08X", unsigned(id)); }

std::string DebugMemoryBase::getOwnerString(const Node* node) { return AssetUtil::getOwnerString(node); }

std::string DebugMemoryBase::getSceneNodeString(Node* node) {
    if (!node) return "SceneNode: <null>";
    return "SceneNode: " + described(LiveObject(*node), "none", "ownership", node);
}

std::string DebugMemoryBase::getComponentString(Component* component) {
    if (!component) return "Component: <null>";
    return "Component: " + described(LiveObject(*component), "no name", "owner", &component->node());
}

// The kind outlasts the object, so a handle whose node has gone still takes the first branch and
// passes null on.
std::string DebugMemoryBase::getLoomObjectString(const LiveObject& object) {
    if (object.isNode()) return getSceneNodeString(object.node());
    if (object.isComponent()) return getComponentString(object.component());
    return object.exists() ? "Object: " + described(object, "none", nullptr, nullptr) : "Object: <null>";
}

// Renderers and cameras are ordinary components here, but the report has groups of their own for them.
std::string DebugMemoryBase::getInterestingTypeFromObject(const LiveObject& object) {
    Component* component = object.component();
    if (!component) return object.isComponent() ? "Object" : object.typeName();
    // Compares the exact type, so a class derived from Camera counts as Component, while the
    // dynamic_cast tests also take derived classes.
    const auto isJust = [component](const std::type_info& type) { return typeid(*component) == type; };
    if (dynamic_cast<Picture*>(component)) return "Image";
    if (isJust(typeid(ClipPlayer))) return "ClipPlayer";
    if (dynamic_cast<Animator*>(component)) return "Animator";
    if (isJust(typeid(ParticleSystem))) return "ParticleSystem";
    if (dynamic_cast<MeshRenderer*>(component)) return "MeshRenderer";
    return isJust(typeid(Camera)) ? "Camera" : "Component";
}

bool DebugMemoryBase::isIgnoreObjectType(const LiveObject& object) {
    // The cast gives null for a null pointer, so nodes and loaded things are not ignored.
    return dynamic_cast<Element*>(object.component()) != nullptr;
}

}
