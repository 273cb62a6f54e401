#include "debug/memory/DebugMemoryDumper.h"

#include "core/AssetUtil.h"
#include "core/time/TimeUtil.h"
#include "engine/async/Background.h"
#include "engine/files/Folder.h"

namespace Game {

static constexpr std::size_t nameWidth = 30, countWidth = 5;  // letters

DebugMemoryGroup::DebugMemoryGroup(std::string name, std::optional<std::vector<LiveObject>> items)
    : groupName(std::move(name)) {
    groupName.resize(std::max(groupName.size(), nameWidth), ' ');
    if (!items) return;
    debugMemoryItems.emplace();
    for (LiveObject& object : *items) {
        const std::int64_t bytes = object.bytes();
        const std::string type = getInterestingTypeFromObject(object);
        auto group = std::ranges::find(groupList, type, &GroupItem::groupType);
        if (group == groupList.end()) group = groupList.insert(group, {type});
        group->addItem(bytes);
        totalBytes += bytes;
        debugMemoryItems->push_back({std::move(object), bytes, type});
    }
    std::ranges::sort(groupList, [](const GroupItem& a, const GroupItem& b) {
        return std::tie(b.totalBytes, b.totalItems, a.groupType) < std::tie(a.totalBytes, a.totalItems, b.groupType);
    });
    std::ranges::stable_sort(*debugMemoryItems, std::greater(), &Item::bytes);
}

std::string DebugMemoryGroup::figures() const {
    return "(size=" + getSizeString(totalBytes) +
           ")(count=" + padded(std::to_string(debugMemoryItems ? debugMemoryItems->size() : 0), countWidth) + ")";
}

std::string DebugMemoryGroup::getOverallSummaryString() const { return "\t" + groupName + " :: " + figures(); }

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

static std::string listOf(const std::string& title, const std::set<LiveObject>& objects) {
    if (objects.empty()) return "";
    std::string text = "\n\t" + title;
    for (const LiveObject& object : objects) text += "(" + DebugMemoryBase::getIdString(object.id()) + ")";
    return text;
}

bool DebugObjectReference::has(const std::set<LiveObject>& objects, std::int32_t id) {
    return std::ranges::find(objects, id, &LiveObject::id) != objects.end();
}

bool DebugObjectReference::isDestroyed() const {
    return myObject.isNode() ? !myObject.exists() : objectsThatNeedUs.empty();
}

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

DebugMemoryDumper::DebugMemoryDumper()
    : fileName("debugmemdump-" + TimeUtil::instantToSimpleDateTimeString(TimeUtil::now()) + ".txt") {}

Promise<std::string> DebugMemoryDumper::dump() {
    dumpString.clear();
    return cleanupMemory().then(this, [this] { return dumpMemory(); }).then(this, [this] {
        return dumpString.substr(0, mostLetters);
    });
}

Promise<> DebugMemoryDumper::cleanupMemory() {
    return AssetUtil::cleanupAssets("Debug Memory Dumper", AssetUtil::Unload::UnusedAssets, AssetUtil::Collect::Garbage)
        .then(this, [this](const AssetUtil::MemoryStats& stats) { dumpString += stats.ToString() + "\n"; });
}

Promise<> DebugMemoryDumper::dumpMemory() {
    dumpString += getDumpFileString({DebugMemoryGroup("All Loaded Resources", getAllLoadedResources())});
    return Promise<>::resolved();
}

Promise<std::string> DebugMemoryDumper::writeDumpFile() const {
    const Folder& folder = World::current().part<DataFolder>();
    return inBackground(World::current(), [folder, fileName = fileName, text = dumpString + "\n"] {
        folder.write(fileName, text);
        return folder.at(fileName).string();
    });
}

std::string DebugMemoryDumper::getDumpFileString(const std::vector<DebugMemoryGroup>& groups) {
    std::string text = "Overall Summary: =============================================================\n";
    for (const auto& group : groups) text += group.getOverallSummaryString() + "\n";
    text += "DETAILS: =====================================================================\n";
    for (const auto& group : groups) text += group.getDetailedListString();
    return text;
}

std::vector<LiveObject> DebugMemoryDumper::getAllLoadedResources() {
    std::vector<LiveObject> objects = LiveObject::all(World::current());
    std::erase_if(objects, isIgnoreObjectType);
    return objects;
}

std::vector<Node*> DebugMemoryDumper::getRootSceneNodes() {
    std::vector<Node*> roots = World::current().roots();
    std::ranges::stable_partition(roots, [](const Node* root) { return !root->isKeptOnSceneLoad(); });
    return roots;
}

static void addHierarchy(Node& node, std::unordered_set<Node*>& known, std::vector<Node*>& destination) {
    if (!known.insert(&node).second) return;
    destination.push_back(&node);
    for (Node* child : node.children()) addHierarchy(*child, known, destination);
}

std::vector<Node*> DebugMemoryDumper::getAllSceneNodes(const std::vector<Node*>& roots) {
    std::vector<Node*> nodes;
    std::unordered_set<Node*> known;
    for (Node* root : roots) addHierarchy(*root, known, nodes);
    return nodes;
}

void DebugMemoryDumper::addObjectReference(DebugObjectReference::Map& map, const LiveObject& thisObject,
                                           const LiveObject& dependsOnThis) {
    map.try_emplace(thisObject, thisObject).first->second.needs(dependsOnThis);
    map.try_emplace(dependsOnThis, dependsOnThis).first->second.isNeededBy(thisObject);
}

}
