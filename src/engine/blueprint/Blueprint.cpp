/*
 * Builds a live tree of nodes from a plan that it leaves unchanged, so that one Blueprint can be
 * instantiated many times. Nodes and components are all made first, which turns the plan's indices
 * into pointers; then values, references and texts are set, states filled and listeners
 * subscribed, and last the root is awakened under the parent. Loading goes through the world's
 * Blueprints part.
 */
#include "engine/blueprint/Blueprint.h"

#include "engine/blueprint/KeyedTexts.h"
#include "engine/blueprint/States.h"
#include "engine/log/Log.h"

namespace engine {

using namespace blueprint;

static std::string messageOf(const std::vector<Mistake>& mistakes) {
    std::string text;
    for (auto& mistake : mistakes) text += (text.empty() ? "" : "\n") + mistake.message();
    return text;
}

// The base is initialised before the member, so the message is made before `mistakes` is moved.
BlueprintError::BlueprintError(std::vector<Mistake> mistakes)
    : runtime_error(messageOf(mistakes)), mistakes(std::move(mistakes)) {}

std::shared_ptr<const Blueprint> Blueprint::load(World& world, const std::string& path) {
    return world.part<Blueprints>().load(path);
}

Node& Blueprint::instantiate(Node* parent) const {
    World& world = parent ? parent->world() : World::current();
    KeyedTexts* texts = nullptr;
    std::vector<Node*> nodes(plan.nodes.size());
    std::vector<Component*> parts(plan.parts.size());
    std::vector<void*> objects(plan.parts.size());  // where each component begins
    std::unique_ptr<Node> root;
    // A parent must stand before its children in the plan, since its pointer is read from `nodes`
    // here. Just one node may have a negative parent: `root` holds one.
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const NodePlan& node = plan.nodes[i];
        if (node.parent < 0)
            root = Node::build(node.name), nodes[i] = root.get();
        else
            nodes[i] = &nodes[node.parent]->buildChild(node.name);
    }
    for (std::size_t i = 0; i < parts.size(); ++i) {
        parts[i] = &nodes[plan.parts[i].node]->buildComponent(*plan.parts[i].info);
        // With multiple inheritance a Component* may point into the middle of its object; this
        // cast gives the start, which the paths are applied to.
        objects[i] = dynamic_cast<void*>(parts[i]);
    }
    auto objectOf = [&](const Target& target) -> void* {
        return target.part < 0 ? nodes[target.node] : objects[target.part];
    };
    auto ownerOf = [&](int node, int part) -> Object* {
        if (part >= 0) return parts[part];
        return nodes[node];
    };

    for (const Action& action : plan.actions) {
        void* object = objectOf(action.target);
        const Path& path = action.target.path;
        if (action.reference) {
            static_cast<const ReferenceType&>(path.type())
                .assign(placeAt(object, path), ownerOf(action.reference->node, action.reference->part));
        } else if (action.blueprint) {
            BlueprintRef member(action.blueprint);
            setAt(object, path, &member);
        } else if (action.text) {
            if (!texts) texts = &KeyedTexts::buildOn(*root);
            texts->add({ownerOf(action.target.node, action.target.part), object, path}, *action.text,
                       world.part<TextSource>());
        } else {
            setAt(object, path, action.value.place.get());
        }
    }

    for (const StatePlan& plannedState : plan.states) {
        Node& node = *nodes[plannedState.node];
        // A node with planned states must have its States component by now.
        States* states = node.get<States>();
        States::State state{plannedState.name, {}};
        for (const Action& change : plannedState.changes) {
            Value value(change.target.path.type());
            // Without a planned value the fresh one of that type stays; `text` goes along in
            // either case.
            if (change.value) value.type->copy(value.place.get(), change.value.place.get());
            BuiltField spot{ownerOf(change.target.node, change.target.part), objectOf(change.target),
                            change.target.path};
            state.changes.push_back({std::move(spot), std::move(value), {}, change.text});
        }
        states->states.push_back(std::move(state));
    }

    for (const Listener& listener : plan.listeners) {
        auto& type = static_cast<const EventType&>(listener.event.path.type());
        void* event = placeAt(objectOf(listener.event), listener.event.path);
        for (const Call& call : listener.calls) {
            Object* owner = ownerOf(call.node, call.part);
            if (!call.state.empty()) {
                type.subscribe(event, owner,
                               [node = nodes[call.node], state = call.state](const void*) { setState(*node, state); });
                continue;
            }
            // A call without a state must name a part, since a negative index has no entry in
            // `objects`.
            void* object = objects[call.part];
            // A fixed argument goes before what the event carries: with 3 in the plan and 7
            // carried the method gets 3, without the 3 it gets 7. With no fixed argument, a method
            // that takes none gets null.
            type.subscribe(event, owner, [object, method = call.method, argument = call.argument](const void* carried) {
                (*method)(object, argument ? argument.place.get() : method->argument ? carried : nullptr);
            });
        }
    }
    return Node::awaken(std::move(root), parent);
}

}
