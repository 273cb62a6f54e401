#pragma once
#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

// One of all things that the game holds: a node, a component, or something that was loaded. It keeps none of them
// alive.
class LiveObject {
public:
    LiveObject() = default;  // none
    explicit LiveObject(Node& node) : place(node), sort(Sort::Node) {}
    explicit LiveObject(Component& component) : part(component), sort(Sort::Component) {}
    explicit LiveObject(std::shared_ptr<const LoadedThing> thing) : thing(std::move(thing)), sort(Sort::Loaded) {}

    // The nodes and components of a world, active or not, each node before what is on and in it; then all that this
    // process has loaded. Takes some milliseconds.
    static std::vector<LiveObject> all(const World& world);

    bool isNone() const { return sort == Sort::None; }
    bool isNode() const { return sort == Sort::Node; }
    bool isComponent() const { return sort == Sort::Component; }
    bool exists() const;
    Node* node() const { return place.get(); }
    Component* component() const { return part.get(); }
    const LoadedThing* loaded() const { return thing.get(); }

    std::string name() const;      // empty when it has none, or is gone
    std::string typeName() const;  // as blueprints call it, where they know it
    std::int64_t bytes() const;    // of itself, without what it owns elsewhere; 0 when it is gone

    // Given when somebody first asks for it, and the same for all that stand for that object; 0 for none.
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
    mutable std::int32_t number = 0;  // once it was asked for; it outlives the object
};

}
