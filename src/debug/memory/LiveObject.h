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

}
