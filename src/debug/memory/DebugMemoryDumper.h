#pragma once
#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// Stands for anything that the game holds: a node, a component, or something that was loaded. It does not keep the
// object alive.
class LiveObject {
public:
    LiveObject() = default;  // stands for no object
    explicit LiveObject(Node& node) : place(node), sort(Sort::Node) {}
    explicit LiveObject(Component& component) : part(component), sort(Sort::Component) {}
    explicit LiveObject(std::shared_ptr<const LoadedThing> thing) : thing(std::move(thing)), sort(Sort::Loaded) {}

    // All nodes and components of a world, active or not, then everything that this process has loaded. Each node comes
    // before its components and children. Takes some milliseconds.
    static std::vector<LiveObject> all(const World& world);

    bool isNode() const { return sort == Sort::Node; }
    bool isComponent() const { return sort == Sort::Component; }
    bool exists() const;
    Node* node() const { return place.get(); }
    Component* component() const { return part.get(); }
    const LoadedThing* loaded() const { return thing.get(); }

    std::string name() const;      // empty if it has none, or is gone
    std::string typeName() const;  // its name in blueprints, if it has one
    std::int64_t bytes() const;    // only the object itself, without what it points to; 0 if it is gone

    // Given when it is first asked for. All LiveObjects of the same object have the same id; 0 means no object.
    std::int32_t id() const;
    friend bool operator<(const LiveObject& a, const LiveObject& b) { return a.id() < b.id(); }
    friend bool operator==(const LiveObject& a, const LiveObject& b) { return a.id() == b.id(); }

private:
    enum class Sort { None, Node, Component, Loaded };
    const Object* object() const;

    Ref<Node> place;
    Ref<Component> part;
    std::shared_ptr<const LoadedThing> thing;
    Sort sort = Sort::None;
    mutable std::int32_t number = 0;  // kept once it was asked for, even when the object is gone
};

// The base of the testers' memory reports, which formats what they write.
class DebugMemoryBase {
public:
    static std::string getSizeString(std::int64_t bytes);  // 9 letters wide: "   1.50KB"
    static std::string getIdString(std::int32_t id);       // "0000002A"

    // Gives the node's name, type, place and id.
    static std::string getSceneNodeString(Node* node);
    static std::string getComponentString(Component* component);
    static std::string getLoomObjectString(const LiveObject& object);
    static std::string getOwnerString(const Node* node);

    // The group under which a report counts the object: the first that fits, or "Object".
    static std::string getInterestingTypeFromObject(const LiveObject& object);
    // Leaves out rectangles: every element of the interface has one, and they would bury the rest.
    static bool isIgnoreObjectType(const LiveObject& object);

protected:
    static std::string padded(const std::string& text, std::size_t width);  // filled up with blanks in front
};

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
