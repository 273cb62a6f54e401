/*
 * Keeps the tree of nodes: its links, active flags, components and places, and the steps by which
 * it comes to life and ends. A tree is either built without a world and then handed to awaken, or
 * changed while it lives, where changes take effect at once. Flags and links are set before hooks
 * run, because a hook may change the same tree. Destroyed nodes go to the world's doomed list and
 * stay in memory for their last hooks. World matrices are worked out when asked for and kept until
 * something above or the node itself moves.
 */
#include "engine/world/Node.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

Node& Node::create(std::string name, Node* parent) { return awaken(build(std::move(name)), parent); }

Node::~Node() {
    // Routines go first, while the components and children that they may refer to still exist.
    for (auto& part : parts) part->routines.reset();
    for (Node* node : below) delete node;
}

std::string Node::path() const { return above ? above->path() + "/" + title : title; }

// --- the tree

std::vector<Node*>& Node::siblings() const { return above ? above->below : owner->rootNodes; }

std::size_t Node::siblingIndex() const { return std::size_t(std::ranges::find(siblings(), this) - siblings().begin()); }

// The index is the place it ends up at, and too large a one means the last. In A B C D, moving A
// to 2 gives B C A D; moving D to 1 gives A D B C.
void Node::setSiblingIndex(std::size_t index) {
    if (!isAlive()) return;
    auto& all = siblings();
    auto from = std::ranges::find(all, this), to = all.begin() + std::min(index, all.size() - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    if (above && above->watcher) above->watcher->childrenChanged();
}

// A root needs `owner` set before this, since siblings() then reads the world's list.
void Node::link(Node* parent) {
    above = parent;
    siblings().push_back(this);
    if (above && above->watcher) above->watcher->childrenChanged();
}

void Node::unlink() {
    auto& all = siblings();
    all.erase(std::ranges::find(all, this));
    if (above && above->watcher) above->watcher->childrenChanged();
}

void Node::setParent(Node* parent, Keep keep) {
    assert((!parent || !parent->isInside(*this)) && "a node cannot stand inside itself");
    if (parent == above || !isAlive()) return;
    if (parent && !parent->isAlive()) return destroy();
    // Both must be read before unlink, while `above` is still the old parent.
    Mat4 old = worldMatrix();
    Quat facing = rotation();
    unlink();
    link(parent);
    placed();  // an element finds its place below the new parent, before it is moved from there
    if (keep == Keep::WorldPlace) {
        // The last column is the position, the lengths of the others are the scale. Below an
        // unturned parent at x = 10 with scale 2, a node of scale 1 at x = 14 gets local x 2 and
        // scale 0.5.
        Mat4 local = parent ? glm::inverse(parent->worldMatrix()) * old : old;
        place = Vec3(local[3]);
        size = {glm::length(Vec3(local[0])), glm::length(Vec3(local[1])), glm::length(Vec3(local[2]))};
        turn = parent ? glm::inverse(parent->rotation()) * facing : facing;
        placed();
    }
    // The new parent may be active where the old one was not, or the reverse.
    refreshActive();
}

bool Node::isInside(const Node& other) const {
    for (const Node* node = this; node; node = node->above)
        if (node == &other) return true;
    return false;
}

// "Flag/Cloth" is cut at 4: a node titled "Flag" is asked for its child "Cloth". If that fails,
// the search goes on, so a later sibling also named "Flag" can still match.
Node* Node::find(std::span<Node* const> among, std::string_view path) {
    std::size_t slash = path.find('/');
    for (Node* node : among) {
        if (node->title != path.substr(0, slash)) continue;
        if (slash == path.npos) return node;
        if (Node* found = node->child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Node::setLayerBelow(int wanted) {
    layer = wanted;
    for (Node* node : below) node->setLayerBelow(wanted);
}

// --- being active

void Node::setActive(bool isActive) {
    if (std::exchange(ownActive, isActive) != isActive) refreshActive();
}

// Sets the flags of the whole tree first, then calls the hooks: each hook sees everything in its new state.
// Pointers stay good meanwhile, since nothing is deleted before the end of the frame.
void Node::refreshActive() {
    if (!owner) return;
    std::vector<Component*> changed;
    auto refresh = [&changed](auto& self, Node& node) -> void {
        bool isNow = node.ownActive && node.isAlive() && (!node.above || node.above->treeActive);
        // What lies below depends on this flag and on its own, so an unchanged node ends the
        // descent.
        if (isNow == node.treeActive) return;
        node.treeActive = isNow;
        for (auto& part : node.parts) changed.push_back(part.get());
        for (Node* child : node.below) self(self, *child);
    };
    refresh(refresh, *this);
    for (Component* part : changed) part->updateLive();
}

// --- components

void Node::attach(std::unique_ptr<Component> made, const RecordType* record, std::uint8_t frameHooks) {
    Component& part = *made;
    part.owner = this;
    part.record = record;
    part.frameHooks = frameHooks;
    parts.push_back(std::move(made));
    // While a tree is being built the component is just stored, and awaken calls its hooks later.
    // On a dead node it is ended at once and never sees created().
    if (!owner) return;
    if (!isAlive()) return part.endLife();
    part.wasCreated = true;
    owner->guarded("created", [&] { part.created(); });
    part.updateLive();
}

Component& Node::add(const ComponentInfo& info) {
    auto made = info.create();
    Component& part = *made;
    attach(std::move(made), info.record(), info.frameHooks);
    return part;
}

void Node::sendTyped(std::string_view name, const std::type_info* type, const void* argument) const {
    struct Call {
        Component* part;
        const Method* method;
    };
    // The receivers are gathered first, because a called method may add or destroy components and
    // so change `parts`. One destroyed by an earlier call is skipped below.
    std::vector<Call> calls;
    for (auto& part : parts)
        if (part->record && part->isAlive())
            if (const Method* method = part->record->get().method(name)) calls.push_back({part.get(), method});
    for (auto& [part, method] : calls) {
        if (!part->isAlive()) continue;
        // A method without a parameter accepts any call and the argument is dropped. Otherwise the
        // types must be identical: an int sent to a method that takes a float is logged, not
        // converted.
        bool fits = !method->argument || (type && *method->argument().info == *type);
        // `record` describes the whole object; dynamic_cast finds where it begins.
        if (fits)
            (*method)(dynamic_cast<void*>(part), method->argument ? argument : nullptr);
        else
            logWarning(path() + ": " + std::string(name) + " was sent an argument that it does not take");
    }
}

// --- destroying

// Callbacks and routines let go of what they hold here, and that may add to this tree or destroy parts of it. Nothing
// that is dead already leaves its place.
void Node::endLives() {
    endLife();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        Component& part = *parts[i];
        part.endLife();
        if (part.routines) part.routines->stopAll();
        owner->leave(part);
    }
    // The size is read again each round, so children added meanwhile are ended too.
    for (std::size_t i = 0; i < below.size(); ++i) below[i]->endLives();
}

void Node::destroy() {
    if (!isAlive()) return;
    // Marks this node dead first, so a destroy() called again from a callback returns at once.
    // Children stay linked below it and are deleted along with it.
    endLives();
    unlink();
    owner->doomedNodes.emplace_back(this);
}

void Node::destroyChildren() {
    // Each destroy() below unlinks its node from `below`, which is what brings the loop to its
    // end.
    if (!isAlive()) return;  // neither are they
    while (!below.empty()) below.back()->destroy();
}

// --- the place

void Node::moved() {
    ++moveCount;
    if (isMatrixOld) return;  // then all inside are old too
    isMatrixOld = true;
    for (Node* node : below) node->moved();
}

// Asks the parent first, so no matrix is fresh below an old one; moved() relies on that when it
// stops early. Scale applies first, then turn, then place: with scale 2 and place x = 5, unturned,
// the local point x = 1 lands at x = 7.
const Mat4& Node::worldMatrix() const {
    if (isMatrixOld) {
        Mat4 local = glm::mat4_cast(turn);
        for (int axis = 0; axis < 3; ++axis) local[axis] *= size[axis];
        local[3] = Vec4(place, 1);
        matrix = above ? above->worldMatrix() * local : local;
        isMatrixOld = false;
    }
    return matrix;
}

// Multiplied up from the turns alone, so scale has no part in it.
Quat Node::rotation() const { return above ? above->rotation() * turn : turn; }
void Node::setPosition(const Vec3& position) { setLocalPosition(above ? above->toLocal(position) : position); }
void Node::setRotation(const Quat& rotation) {
    setLocalRotation(above ? glm::inverse(above->rotation()) * rotation : rotation);
}

// --- building

std::unique_ptr<Node> Node::build(std::string name) { return std::unique_ptr<Node>(new Node(std::move(name))); }

// The raw pointer is owned through `below`; the parent's destructor deletes it.
Node& Node::buildChild(std::string name) {
    assert(!owner && "only inside a tree that is being built");
    Node* node = new Node(std::move(name));
    node->above = this;
    below.push_back(node);
    return *node;
}

Component& Node::buildComponent(const ComponentInfo& info) {
    assert(!owner && "only inside a tree that is being built");
    return add(info);
}

// Brings a built tree to life in passes: world and flags for all nodes, then created(), then
// updateLive(). This way an enabled() called by the last pass finds its neighbours already
// created.
Node& Node::awaken(std::unique_ptr<Node> built, Node* parent) {
    Node& node = *built.release();
    World& world = parent ? parent->world() : World::current();
    bool isDead = parent && !parent->isAlive();
    std::vector<Component*> born;
    auto settle = [&](auto& self, Node& each) -> void {
        each.owner = &world;
        each.treeActive = !isDead && each.ownActive && (!each.above || each.above->treeActive);
        // A matrix read during building did not include the new parent.
        each.isMatrixOld = true;
        for (auto& part : each.parts) born.push_back(part.get());
        for (Node* child : each.below) self(self, *child);
    };
    node.owner = &world;
    node.link(parent);
    settle(settle, node);
    // It is already linked below the dead parent, which will delete it, so it must not go on the
    // doomed list as well.
    if (isDead) return node.endLives(), node;
    for (Component* part : born) {
        // An earlier created() may have destroyed this one.
        if (part->wasCreated || !part->isAlive()) continue;
        part->wasCreated = true;
        world.guarded("created", [part] { part->created(); });
    }
    // Also catches up on activity changes made during the pass above, which updateLive ignored for
    // components not yet created.
    for (Component* part : born) part->updateLive();
    return node;
}

}
