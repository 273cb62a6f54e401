#pragma once
#include "debug/memory/DebugMemoryBase.h"

namespace Game {

// A named group of objects, counted by their types, the largest types first.
class DebugMemoryGroup : public DebugMemoryBase {
public:
    struct GroupItem {
        std::string groupType;
        int totalItems = 0;
        std::int64_t totalBytes = 0;
        void addItem(std::int64_t numBytes) { ++totalItems, totalBytes += numBytes; }
    };

    // Without a list the group only has its name.
    DebugMemoryGroup(std::string groupName, std::optional<std::vector<LiveObject>> items);

    const std::vector<GroupItem>& groups() const { return groupList; }
    std::int64_t bytes() const { return totalBytes; }

    std::string getOverallSummaryString() const;  // a single line
    std::string getDetailedListString() const;    // the next two lists together
    std::string getGroupListString() const;
    std::string getItemListString() const;  // the largest items first

private:
    struct Item {
        LiveObject object;
        std::int64_t bytes;
        std::string type;
    };
    std::string figures() const;

    std::string groupName;
    std::optional<std::vector<Item>> debugMemoryItems;
    std::int64_t totalBytes = 0;
    std::vector<GroupItem> groupList;
};

// An object in a graph that shows which object needs which.
class DebugObjectReference : public DebugMemoryBase {
public:
    using Map = std::map<LiveObject, DebugObjectReference>;

    explicit DebugObjectReference(LiveObject object) : myObject(std::move(object)) { (void)myObject.id(); }

    void needs(const LiveObject& other) { objectsWeNeed.insert(other); }
    void isNeededBy(const LiveObject& other) { objectsThatNeedUs.insert(other); }
    const std::set<LiveObject>& getNeededByList() const { return objectsThatNeedUs; }

    bool isInstanceId(std::int32_t id) const { return myObject.id() == id; }
    bool needsInstanceId(std::int32_t id) const { return has(objectsWeNeed, id); }
    bool neededByInstanceId(std::int32_t id) const { return has(objectsThatNeedUs, id); }
    bool knowsAbout(std::int32_t id) const { return isInstanceId(id) || needsInstanceId(id) || neededByInstanceId(id); }

    // True for a node that is gone, and for any other object that nobody needs, because it is about to go.
    bool isDestroyed() const;
    std::int32_t getInstanceId() const { return myObject.id(); }
    const LiveObject& getObject() const { return myObject; }
    std::string getItemName() const { return getLoomObjectString(myObject); }
    std::int64_t getItemSize();  // the size when it was first asked for

    std::string getItemSizeString() { return getSizeString(getItemSize()); }
    std::string getDestroyedString() const { return isDestroyed() ? "(destroyed)" : "(alive)"; }
    std::string getNeedsString() const;
    std::string getOthersWhoNeedUsString() const;
    std::string ToString();

private:
    static bool has(const std::set<LiveObject>& objects, std::int32_t id);

    LiveObject myObject;
    std::set<LiveObject> objectsWeNeed, objectsThatNeedUs;
    std::optional<std::int64_t> itemSize;
};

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
