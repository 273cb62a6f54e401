#include "debug/memory/DebugMemoryDumper.h"

#include "core/AssetUtil.h"
#include "core/time/TimeUtil.h"
#include "engine/async/Background.h"
#include "engine/files/Folder.h"

namespace Game {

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
