/*
 * Produces the memory dump: after a cleanup of unused assets it lists the live objects, without
 * interface elements, grouped by type and sorted by size. LiveObject finds and identifies the
 * objects, DebugMemoryBase formats them, and DebugMemoryGroup adds up their sizes when it is
 * constructed. DebugMemoryDumper gathers the text in dumpString, to which the cleanup and the
 * listing append in turn. The dump must therefore have finished before writeDumpFile is called,
 * which writes what the string holds at that moment. Apart from this, DebugObjectReference records
 * which object needs which, from both ends.
 */
#include "debug/memory/DebugMemoryDumper.h"

#include <cxxabi.h>
#include <malloc.h>

#include "core/AssetUtil.h"
#include "core/time/TimeUtil.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/async/Background.h"
#include "engine/files/Folder.h"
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
        auto& [known, id] = ofObjects[&object];
        // The reference to a dead object yields null, so a newcomer at a reused address fails this
        // test just as a fresh entry does. If last is 41, it gets 42.
        if (known.get() != &object) known = &object, id = ++last;
        return id;
    }
    std::int32_t of(const std::shared_ptr<const LoadedThing>& thing) {
        auto& [known, id] = ofThings[thing.get()];
        // Comparing the locked pointer, not the bare address, tells a living thing from a dead one
        // whose address was taken over.
        if (known.lock() != thing) known = thing, id = ++last;
        return id;
    }
    // The counter is left alone here, so the id of a dropped entry is not given out again.
    void forgetTheDead() {
        std::erase_if(ofObjects, [](const auto& entry) { return !entry.second.first; });
        std::erase_if(ofThings, [](const auto& entry) { return entry.second.first.expired(); });
    }

private:
    std::unordered_map<const Object*, std::pair<Ref<const Object>, std::int32_t>> ofObjects;
    std::unordered_map<const LoadedThing*, std::pair<std::weak_ptr<const LoadedThing>, std::int32_t>> ofThings;
    std::int32_t last = 0;
};

// Goes depth first: a node, its components, then the subtree of each child in turn. The recursion
// is as deep as the node tree.
void collect(Node& node, std::vector<LiveObject>& found) {
    if (!node.isAlive()) return;
    found.emplace_back(node);
    for (const auto& component : node.components())
        if (component->isAlive()) found.emplace_back(*component);
    for (Node* child : node.children()) collect(*child, found);
}

// The registered name wins. Only a class without one is named after its C++ type, with the
// namespaces cut off.
std::string classOf(const Component& component) {
    if (const auto* known = findComponentClass(typeid(component))) return known->name;
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(component).name(), nullptr, nullptr, &status), std::free);
    // When demangling fails, name holds null and must not be read, so the raw type name stands in
    // for it.
    const std::string whole = status == 0 ? name.get() : typeid(component).name();
    return whole.substr(whole.rfind(':') + 1);
}

// Nodes and components are allocated one by one, so the heap knows the size of each.
std::int64_t heapBytes(const void* begin) { return std::int64_t(malloc_usable_size(const_cast<void*>(begin))); }

}

std::vector<LiveObject> LiveObject::all(const World& world) {
    // The ids belong to the current world, even if another world is being listed.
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
    // The names are looked up by the kind of the loaded thing, so their order has to follow the
    // order of the kinds.
    static constexpr const char* ofLoaded[] = {"Texture", "Mesh", "AudioClip", "Font", "ShaderProgram"};
    if (thing) return entryFor(thing->kind(), ofLoaded);
    if (part) return classOf(*part);
    // The kind is remembered apart from the reference, so a node that has gone still reports Node,
    // while a component that has gone reports Object.
    return sort == Sort::Node ? "Node" : "Object";
}

std::int64_t LiveObject::bytes() const {
    if (thing) return thing->bytes();
    if (place) return heapBytes(place.get());
    // The cast to void finds the start of the most derived object, which malloc_usable_size needs.
    // The result is what the heap set aside, which can be more than the class asked for.
    return part ? heapBytes(dynamic_cast<const void*>(part.get())) : 0;
}

std::int32_t LiveObject::id() const {
    // The number is cached on the first successful call. The sets of handles are ordered by it, so
    // it must not change while a handle is in a set, not even when the object dies.
    if (number || !exists()) return number;
    auto& ids = World::current().part<ObjectIds>();
    return number = thing ? ids.of(thing) : ids.of(*object());
}

// A null ownerKey leaves out the owner, as for loaded things. A loaded texture named Grass with id
// 42 gives (name=Grass)(type=Texture)(instanceId=0000002A).
static std::string described(const LiveObject& object, const char* nameless, const char* ownerKey, const Node* owner) {
    const std::string name = object.name();
    return "(name=" + (name.empty() ? nameless : name) + ")(type=" + object.typeName() + ")" +
           (ownerKey ? std::string("(") + ownerKey + "=" + DebugMemoryBase::getOwnerString(owner) + ")" : "") +
           "(instanceId=" + DebugMemoryBase::getIdString(object.id()) + ")";
}

std::string DebugMemoryBase::padded(const std::string& text, std::size_t width) {
    return std::string(width - std::min(width, text.size()), ' ') + text;
}

std::string DebugMemoryBase::getSizeString(std::int64_t bytes) {
    return padded(AssetUtil::MemoryStats::getSizeString(bytes), 9);
}

std::string DebugMemoryBase::getIdString(std::int32_t id) { return formatted("%08X", unsigned(id)); }

std::string DebugMemoryBase::getOwnerString(const Node* node) { return AssetUtil::getOwnerString(node); }

std::string DebugMemoryBase::getSceneNodeString(Node* node) {
    if (!node) return "SceneNode: <null>";
    // The handle made here has no number yet, but the shared table gives it the id that the node
    // already has.
    return "SceneNode: " + described(LiveObject(*node), "none", "ownership", node);
}

std::string DebugMemoryBase::getComponentString(Component* component) {
    if (!component) return "Component: <null>";
    return "Component: " + described(LiveObject(*component), "no name", "owner", &component->node());
}

std::string DebugMemoryBase::getLoomObjectString(const LiveObject& object) {
    if (object.isNode()) return getSceneNodeString(object.node());
    if (object.isComponent()) return getComponentString(object.component());
    return object.exists() ? "Object: " + described(object, "none", nullptr, nullptr) : "Object: <null>";
}

// Renderers and cameras are ordinary components here, but the report has groups of their own for them.
std::string DebugMemoryBase::getInterestingTypeFromObject(const LiveObject& object) {
    Component* component = object.component();
    // Nodes and loaded things are grouped by their type name. The tests below need a living
    // component, because they look at its actual type.
    if (!component) return object.isComponent() ? "Object" : object.typeName();
    const auto isJust = [component](const std::type_info& type) { return typeid(*component) == type; };
    if (dynamic_cast<Picture*>(component)) return "Image";
    if (isJust(typeid(ClipPlayer))) return "ClipPlayer";
    if (dynamic_cast<Animator*>(component)) return "Animator";
    if (isJust(typeid(ParticleSystem))) return "ParticleSystem";
    if (dynamic_cast<MeshRenderer*>(component)) return "MeshRenderer";
    return isJust(typeid(Camera)) ? "Camera" : "Component";
}

bool DebugMemoryBase::isIgnoreObjectType(const LiveObject& object) {
    return dynamic_cast<Element*>(object.component()) != nullptr;
}

static constexpr std::size_t nameWidth = 30, countWidth = 5;  // letters

// Without a list, debugMemoryItems stays unset and the group has no details at all. An empty list
// still gets its headings, with counts of 0.
DebugMemoryGroup::DebugMemoryGroup(std::string name, std::optional<std::vector<LiveObject>> items)
    : groupName(std::move(name)) {
    // Only ever pads, so that the columns of the summary line up, and never cuts a longer name.
    // "All Loaded Resources" has 20 letters and gets ten blanks.
    groupName.resize(std::max(groupName.size(), nameWidth), ' ');
    if (!items) return;
    debugMemoryItems.emplace();
    for (LiveObject& object : *items) {
        const std::int64_t bytes = object.bytes();
        const std::string type = getInterestingTypeFromObject(object);
        auto group = std::ranges::find(groupList, type, &GroupItem::groupType);
        // The insertion returns the place of the new group, so the next line works the same
        // whether the group was found or made.
        if (group == groupList.end()) group = groupList.insert(group, {type});
        group->addItem(bytes);
        totalBytes += bytes;
        // The object is moved away here, so its size and type have to be read before. The stored
        // figures stay as they were at this moment, even if the object goes later.
        debugMemoryItems->push_back({std::move(object), bytes, type});
    }
    std::ranges::sort(groupList, [](const GroupItem& a, const GroupItem& b) {
        // The swapped sides put the largest size first, then the highest count, then the names in
        // alphabetical order. With equal sizes, a group of 5 items comes before one of 3.
        return std::tie(b.totalBytes, b.totalItems, a.groupType) < std::tie(a.totalBytes, a.totalItems, b.groupType);
    });
    // Largest first. The stable sort leaves items of equal size in the order of the given list.
    std::ranges::stable_sort(*debugMemoryItems, std::greater(), &Item::bytes);
}

std::string DebugMemoryGroup::figures() const {
    return "(size=" + getSizeString(totalBytes) +
           ")(count=" + padded(std::to_string(debugMemoryItems ? debugMemoryItems->size() : 0), countWidth) + ")";
}

std::string DebugMemoryGroup::getOverallSummaryString() const { return "\t" + groupName + " :: " + figures(); }

// Both parts end in a blank line, which sets the groups apart from the items and from the next
// group's details.
std::string DebugMemoryGroup::getDetailedListString() const {
    return debugMemoryItems ? getGroupListString() + getItemListString() : "";
}

std::string DebugMemoryGroup::getGroupListString() const {
    std::string text =
        "\t" + groupName + " :: GROUPS (group count=" + padded(std::to_string(groupList.size()), countWidth) + ")\n";
    for (const GroupItem& group : groupList)
        text += "\t\t(size=" + getSizeString(group.totalBytes) +
                ")(count=" + padded(std::to_string(group.totalItems), countWidth) + ") ---> " + group.groupType + "\n";
    return text + "\n";
}

std::string DebugMemoryGroup::getItemListString() const {
    std::string text = "\t" + groupName + " :: ALL ITEMS " + figures() + "\n";
    if (debugMemoryItems)
        for (const Item& item : *debugMemoryItems)
            text += "\t\t (" + getSizeString(item.bytes) + ") --> (category=" + item.type + ")" +
                    getLoomObjectString(item.object) + "\n";
    return text + "\n";
}

// The ids come out in rising order, because the set is sorted by them. An empty set gives no text,
// not even the title.
static std::string listOf(const std::string& title, const std::set<LiveObject>& objects) {
    if (objects.empty()) return "";
    std::string text = "\n\t" + title;
    for (const LiveObject& object : objects) text += "(" + DebugMemoryBase::getIdString(object.id()) + ")";
    return text;
}

// Goes through the objects one by one, because the set is ordered by whole handles and cannot be
// asked for a bare id.
bool DebugObjectReference::has(const std::set<LiveObject>& objects, std::int32_t id) {
    return std::ranges::find(objects, id, &LiveObject::id) != objects.end();
}

// A node counts as destroyed once it no longer exists. Anything else counts as destroyed as soon
// as no object is recorded as needing it, even if it still exists.
bool DebugObjectReference::isDestroyed() const {
    return myObject.isNode() ? !myObject.exists() : objectsThatNeedUs.empty();
}

// Measured on the first call and then kept, so later calls give the same size even if the object
// has gone. If the first call comes after that, the size is 0 for good.
std::int64_t DebugObjectReference::getItemSize() {
    if (!itemSize) itemSize = myObject.bytes();
    return *itemSize;
}

std::string DebugObjectReference::getNeedsString() const { return listOf("We need =", objectsWeNeed); }
std::string DebugObjectReference::getOthersWhoNeedUsString() const {
    return listOf("Others who need us = ", objectsThatNeedUs);
}

std::string DebugObjectReference::ToString() {
    return "DebugObjectReference: (myObject=" + getItemName() + ")(size=" + getItemSizeString() + ")" +
           getDestroyedString() + getNeedsString() + getOthersWhoNeedUsString() + ")";
}

// The name is set once with the time of construction, so repeated writes by one dumper go to the
// same file name.
DebugMemoryDumper::DebugMemoryDumper()
    : fileName("debugmemdump-" + TimeUtil::instantToSimpleDateTimeString(TimeUtil::now()) + ".txt") {}

// The cleanup runs first, so that unused assets do not show up as live ones. Only the returned
// text is cut to mostLetters; dumpString keeps the whole text for the file. A second dump must not
// start before this one is done, as both would use the same string.
Promise<std::string> DebugMemoryDumper::dump() {
    dumpString.clear();
    return cleanupMemory().then(this, [this] { return dumpMemory(); }).then(this, [this] {
        return dumpString.substr(0, mostLetters);
    });
}

// The figures of the cleanup become the first line of the dump, ahead of the summary.
Promise<> DebugMemoryDumper::cleanupMemory() {
    return AssetUtil::cleanupAssets("Debug Memory Dumper", AssetUtil::Unload::UnusedAssets, AssetUtil::Collect::Garbage)
        .then(this, [this](const AssetUtil::MemoryStats& stats) { dumpString += stats.ToString() + "\n"; });
}

// The work is done before it returns. The promise is already resolved and only serves the chain in
// dump.
Promise<> DebugMemoryDumper::dumpMemory() {
    dumpString += getDumpFileString({DebugMemoryGroup("All Loaded Resources", getAllLoadedResources())});
    return Promise<>::resolved();
}

Promise<std::string> DebugMemoryDumper::writeDumpFile() const {
    const Folder& folder = World::current().part<DataFolder>();
    // The work runs in the background, so it gets its own copies and does not touch the dumper.
    // Capturing folder copies the Folder itself, not the reference. What is later added to
    // dumpString does not reach this file.
    return inBackground(World::current(), [folder, fileName = fileName, text = dumpString + "\n"] {
        folder.write(fileName, text);
        return folder.at(fileName).string();
    });
}

// All summaries come before any details, so a cut at mostLetters takes the end of the item lists
// first.
std::string DebugMemoryDumper::getDumpFileString(const std::vector<DebugMemoryGroup>& groups) {
    std::string text = "Overall Summary: =============================================================\n";
    for (const auto& group : groups) text += group.getOverallSummaryString() + "\n";
    text += "DETAILS: =====================================================================\n";
    for (const auto& group : groups) text += group.getDetailedListString();
    return text;
}

std::vector<LiveObject> DebugMemoryDumper::getAllLoadedResources() {
    std::vector<LiveObject> objects = LiveObject::all(World::current());
    // Only the Element components go. The nodes that carry them stay in the list.
    std::erase_if(objects, isIgnoreObjectType);
    return objects;
}

std::vector<Node*> DebugMemoryDumper::getRootSceneNodes() {
    std::vector<Node*> roots = World::current().roots();
    // Puts the roots that go away with their scene first and the kept ones last, each part in its
    // former order. The list is a copy, so the world's own order does not change.
    std::ranges::stable_partition(roots, [](const Node* root) { return !root->isKeptOnSceneLoad(); });
    return roots;
}

static void addHierarchy(Node& node, std::unordered_set<Node*>& known, std::vector<Node*>& destination) {
    // A node that is already known ends the walk here, and its children are not visited again.
    if (!known.insert(&node).second) return;
    destination.push_back(&node);
    for (Node* child : node.children()) addHierarchy(*child, known, destination);
}

std::vector<Node*> DebugMemoryDumper::getAllSceneNodes(const std::vector<Node*>& roots) {
    std::vector<Node*> nodes;
    // Shared by the walks from all roots, so a root that is listed twice, or that lies below
    // another, appears once, where it was first met. The roots must not be null.
    std::unordered_set<Node*> known;
    for (Node* root : roots) addHierarchy(*root, known, nodes);
    return nodes;
}

// Records one link from both ends: thisObject needs dependsOnThis, and dependsOnThis is needed by
// thisObject. An entry is made only for an object that the map does not have yet, so further calls
// add to the links already there.
void DebugMemoryDumper::addObjectReference(DebugObjectReference::Map& map, const LiveObject& thisObject,
                                           const LiveObject& dependsOnThis) {
    map.try_emplace(thisObject, thisObject).first->second.needs(dependsOnThis);
    map.try_emplace(dependsOnThis, dependsOnThis).first->second.isNeededBy(thisObject);
}

}
