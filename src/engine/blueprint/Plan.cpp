/*
 * Joins flat plans and reaches fields of built objects by path. One plan is copied into another by
 * raising its indices by the lengths that the vectors had before, so that links between nodes,
 * parts and calls stay right. Setting and getting share one walk, which unwraps optionals,
 * pointers and list entries up to the object that has the last field. On top of it, a built field
 * checks that its owner still lives before it touches the object.
 */
#include "engine/blueprint/Plan.h"

namespace engine {

// A specialization has to be declared before the first use that needs it, so it stands above
// nodeRecord(). Values go through the getters and setters of Node, not straight to its memory.
template <>
struct detail::DescriptionOf<Node> {
    static void describe(Fields<Node>& f) {
        f.property("active", &Node::isActive, &Node::setActive);
        f.property("layer", &Node::layerTitle, &Node::setLayerTitle);
        f.property("position", &Node::localPosition, &Node::setLocalPosition);
        f.property("rotation", &Node::localAngles, &Node::setLocalAngles);
        f.property("scale", &Node::localScale, &Node::setLocalScale);
    }
};

namespace blueprint {

const RecordType& nodeRecord() { return static_cast<const RecordType&>(typeOf<Node>()); }

// `inner` needs at least one node, as its first one is taken for the root. Both bases are read
// before anything is appended.
int Plan::embed(const Plan& inner, int parent, Scope scope) {
    int nodeBase = int(nodes.size()), partBase = int(parts.size());
    int scopeBase = scope == Scope::Shared ? scopes - 1 : scopes;
    // With 3 scopes here, an own embed turns inner scope 0 into 3 and 1 into 4. A shared one keeps
    // 0 as 0 and turns 1 into 3. -1 stays -1 both ways.
    auto shifted = [&](int old) { return old < 0 ? -1 : old == 0 && scope == Scope::Shared ? 0 : old + scopeBase; };
    for (NodePlan node : inner.nodes) {
        node.parent = node.parent < 0 ? parent : node.parent + nodeBase;
        node.scope = shifted(node.scope), node.alsoScope = shifted(node.alsoScope),
        node.innerScope = shifted(node.innerScope);
        node.nodeBase += nodeBase, node.partBase += partBase;
        nodes.push_back(std::move(node));
    }
    for (PartPlan part : inner.parts) {
        part.node += nodeBase;
        part.isOwn = part.isOwn && scope == Scope::Shared;
        parts.push_back(std::move(part));
    }
    // The copy shares the memory of its Value with the inner plan; just the positions are new.
    auto move = [&](Action action) {
        action.target = action.target.moved(nodeBase, partBase);
        if (action.reference) action.reference = action.reference->moved(nodeBase, partBase);
        return action;
    };
    for (const Action& action : inner.actions) actions.push_back(move(action));
    for (Listener listener : inner.listeners) {
        listener.event = listener.event.moved(nodeBase, partBase);
        for (Call& call : listener.calls) call.node += nodeBase, call.part = call.part < 0 ? -1 : call.part + partBase;
        listeners.push_back(std::move(listener));
    }
    for (StatePlan state : inner.states) {
        state.node += nodeBase;
        for (Action& change : state.changes) change = move(change);
        states.push_back(std::move(state));
    }
    for (OpenCall call : inner.openCalls) {
        call.event = call.event.moved(nodeBase, partBase);
        call.node += nodeBase;
        openCalls.push_back(std::move(call));
    }
    // Taken after the loops above, since push_back may move the nodes elsewhere.
    NodePlan& root = nodes[nodeBase];
    if (scope == Scope::Own) {
        // `scopes` still has the old count, the very number that inner scope 0 was shifted to;
        // raised any earlier, it would miss the names inside. The root's own name goes to scope 0
        // of this plan.
        root.innerScope = scopes, root.scope = 0;
        root.exposures = std::make_shared<Exposures>(inner.exposures);
        root.nodeBase = nodeBase, root.partBase = partBase, root.innerCount = int(inner.nodes.size());
        // 0 would be the root, which has just got scope 0, and -1 means that nothing may be
        // written inside.
        if (int content = inner.exposures.childrenInto; content > 0) nodes[content + nodeBase].alsoScope = 0;
    }
    scopes += inner.scopes;
    isInterface |= inner.isInterface;
    return nodeBase;
}

namespace {

// Into what a field holds, until there is a record or the entry itself.
struct Spot {
    const Type* type;
    void* value;
};

// An optional list with index 2 takes two rounds: the optional is filled if empty, then entry 2 is
// placed, and the loop goes on with the type of that entry.
Spot open(Spot spot, int index) {
    while (true) {
        switch (spot.type->kind) {
            case Type::Kind::Optional: {
                auto& optional = static_cast<const OptionalType&>(*spot.type);
                void* value = const_cast<void*>(optional.get(spot.value));
                spot = {&optional.value(), value ? value : optional.emplace(spot.value)};
                break;
            }
            case Type::Kind::Pointer: {
                auto& pointer = static_cast<const PointerType&>(*spot.type);
                void* value = const_cast<void*>(pointer.get(spot.value));
                spot = {&pointer.pointee(), value ? value : pointer.make(spot.value)};
                break;
            }
            case Type::Kind::List: {
                if (index < 0) return spot;
                auto& list = static_cast<const ListType&>(*spot.type);
                spot = {&list.element(), list.place(spot.value, std::size_t(index))};
                // The index is used up: a list found inside the entry is returned whole.
                index = -1;
                break;
            }
            default: return spot;
        }
    }
}

}

const Type& Path::type() const {
    const Type* type = &steps.back().field->type();
    if (steps.back().index >= 0) type = &static_cast<const ListType&>(*type).element();
    return *type;
}

// A path of one step gives the object itself. As getAt comes through here too, even reading fills
// what is empty on the way.
void* follow(void* object, const Path& path) {
    for (std::size_t i = 0; i + 1 < path.steps.size(); ++i) {
        const Field& field = *path.steps[i].field;
        object = open({&field.type(), field.in(object)}, path.steps[i].index).value;
    }
    return object;
}

void* placeAt(void* object, const Path& path) {
    const Path::Step& last = path.steps.back();
    void* place = last.field->in(follow(object, path));
    return last.index < 0 ? place
                          : static_cast<const ListType&>(last.field->type()).place(place, std::size_t(last.index));
}

void setAt(void* object, const Path& path, const void* value) {
    const Path::Step& last = path.steps.back();
    // A whole field goes through its set(), so a property runs its setter. An entry of a list has
    // none and is copied into place.
    if (last.index < 0)
        last.field->set(follow(object, path), value);
    else
        path.type().copy(placeAt(object, path), value);
}

void getAt(void* object, const Path& path, void* value) {
    const Path::Step& last = path.steps.back();
    if (last.index < 0) return last.field->get(follow(object, path), value);
    // What was built as an entry of a list may have been removed since.
    auto& list = static_cast<const ListType&>(last.field->type());
    // When the entry is gone, `value` keeps what the caller had in it; for read() that is a
    // freshly constructed value.
    const bool isThere = std::size_t(last.index) < list.count(last.field->in(follow(object, path)));
    if (isThere) path.type().copy(value, placeAt(object, path));
}

bool BuiltField::is(const BuiltField& other) const {
    auto isSame = [](const Path::Step& a, const Path::Step& b) { return a.field == b.field && a.index == b.index; };
    return object == other.object && std::ranges::equal(path.steps, other.path.steps, isSame);
}

void BuiltField::write(const Value& value) const {
    if (!owner) return;
    setAt(object, path, value.place.get());
    // A property's setter has already seen the new value. A plain member changes silently, so its
    // component is told, and only after the value is in place.
    if (path.steps.back().field->isProperty()) return;
    if (auto* component = dynamic_cast<Component*>(owner.get())) component->fieldsChanged();
}

Value BuiltField::read() const {
    Value value(path.type());
    if (owner) getAt(object, path, value.place.get());
    return value;
}

}

}
