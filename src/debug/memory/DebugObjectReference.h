#pragma once
#include "debug/memory/DebugMemoryBase.h"

namespace Game {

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

}
