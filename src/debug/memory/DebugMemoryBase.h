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

    bool isNone() const { return sort == Sort::None; }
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

}
