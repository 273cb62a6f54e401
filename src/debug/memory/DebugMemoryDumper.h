#pragma once
#include "debug/memory/DebugMemoryGroup.h"
#include "debug/memory/DebugObjectReference.h"

namespace Game {

// Tells what the game holds in memory, after it has let go of all that nobody needs. It holds up the frame.
class DebugMemoryDumper : public Object, public DebugMemoryBase {
public:
    static constexpr std::size_t mostLetters = 9'999;  // of what `dump` gives; its file is whole

    DebugMemoryDumper();
    const std::string fileName;  // with the time at which this was made

    Promise<std::string> dump();  // makes the report anew
    Promise<> cleanupMemory();    // the two steps of it
    Promise<> dumpMemory();
    // The report as it is now, into the game's data folder. Brings the whole path.
    Promise<std::string> writeDumpFile() const;
    const std::string& report() const { return dumpString; }

    static std::string getDumpFileString(const std::vector<DebugMemoryGroup>& groups);
    static std::vector<LiveObject> getAllLoadedResources();  // but for those that reports leave out

    // Who needs whom, for whoever looks for what keeps an object.
    static std::vector<Node*> getRootSceneNodes();  // those that stay when a scene is left come last
    static std::vector<Node*> getAllSceneNodes(const std::vector<Node*>& roots);  // each before its children
    static void addObjectReference(DebugObjectReference::Map& map, const LiveObject& thisObject,
                                   const LiveObject& dependsOnThis);

private:
    std::string dumpString;
};

}
