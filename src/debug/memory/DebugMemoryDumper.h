#pragma once
#include "debug/memory/DebugMemoryGroup.h"
#include "debug/memory/DebugObjectReference.h"

namespace Game {

// Reports what the game holds in memory, after it has released everything that nobody needs. The frame has to wait for
// it.
class DebugMemoryDumper : public Object, public DebugMemoryBase {
public:
    static constexpr std::size_t mostLetters = 9'999;  // limit for the result of `dump`; the file has everything

    DebugMemoryDumper();
    const std::string fileName;  // contains the time at which this object was made

    Promise<std::string> dump();  // makes a new report
    Promise<> cleanupMemory();    // the two steps of `dump`
    Promise<> dumpMemory();
    // Writes the current report into the game's data folder. Resolves with the whole path.
    Promise<std::string> writeDumpFile() const;
    const std::string& report() const { return dumpString; }

    static std::string getDumpFileString(const std::vector<DebugMemoryGroup>& groups);
    static std::vector<LiveObject> getAllLoadedResources();  // without types that reports leave out

    // Shows which object needs which other one, to find out what keeps an object alive.
    static std::vector<Node*> getRootSceneNodes();  // nodes that stay when a scene is left come last
    static std::vector<Node*> getAllSceneNodes(const std::vector<Node*>& roots);  // each before its children
    static void addObjectReference(DebugObjectReference::Map& map, const LiveObject& thisObject,
                                   const LiveObject& dependsOnThis);

private:
    std::string dumpString;
};

}
