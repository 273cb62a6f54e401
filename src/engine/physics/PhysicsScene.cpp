/*
 * Keeps the colliders of a world and answers ray, ball and overlap queries about them. Each
 * collider is found either through a box tree or on the short loose list: a change takes it out of
 * the tree, and once too many are loose, prepare builds the tree anew from all of them. cast
 * searches both and settles ties by the collider's number, so it does not matter where a collider
 * was found. step first brings colliders to their nodes and then moves the rolling bodies.
 */
#include "engine/physics/PhysicsScene.h"

#include <climits>

#include "engine/physics/Collider.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/physics/RollingBody.h"

namespace engine {

PhysicMaterial& PhysicMaterial::named(std::string_view name) {
    static std::mutex lock;
    static std::deque<std::unique_ptr<PhysicMaterial>> all;
    std::lock_guard guard(lock);
    for (auto& material : all)
        if (material->name == name) return *material;
    // The size is read before the list grows, so the first material gets number 0. The list holds
    // pointers, which keeps each material at its address.
    return *all.emplace_back(new PhysicMaterial(std::string(name), int(all.size())));
}

static constexpr float farthest = 1e7f;  // feet; sweeps need an end that can be computed with

void Collider::setEnabled(bool isEnabled) {
    enabled = isEnabled;
    // The box and the layer stay as they are, so the tree can keep the collider; only the revision
    // moves on.
    ++scene.revision;
}

void Collider::setTrigger(bool isTrigger) {
    trigger = isTrigger;
    ++scene.revision;
}

void Collider::setLayer(int layer) {
    layerNumber = layer;
    scene.changed(*this);
}

void Collider::setShape(std::shared_ptr<const CollisionMesh> mesh) {
    shape = std::move(mesh);
    around = shape ? shape->bounds() : Box();
    scene.changed(*this);
}

void Collider::setShape(const Vec3& start, const Vec3& end, float size) {
    shape = nullptr;
    from = start, to = end, radius = size;
    around = Box{glm::min(from, to), glm::max(from, to)}.grown(radius);
    scene.changed(*this);
}

Collider& PhysicsScene::add(std::string name) {
    auto& collider = colliders.emplace_back(new Collider(*this, added++));
    collider->name = std::move(name);
    // A new collider has to be put here by hand, as changed only moves those that were in the
    // tree.
    loose.push_back(collider.get());
    changed(*collider);
    return *collider;
}

Collider& PhysicsScene::add(std::string name, std::shared_ptr<const CollisionMesh> mesh, std::string_view material,
                            int layer) {
    Collider& collider = add(std::move(name));
    collider.material = &PhysicMaterial::named(material);
    collider.layerNumber = layer;
    collider.setShape(std::move(mesh));
    return collider;
}

void PhysicsScene::remove(Collider& collider) {
    // Comes first because it empties the collider's slot in the tree and may put it on the loose
    // list, from which the next line takes it.
    changed(collider);
    std::erase(loose, &collider);
    // Numbers only grow and new colliders go to the end, so the list is sorted by number and a
    // binary search finds the place.
    colliders.erase(std::ranges::lower_bound(colliders, collider.number, {}, [](auto& one) { return one->number; }));
}

void PhysicsScene::refresh() {
    for (auto* component : followed) component->follow();
}

void PhysicsScene::step(float time) {
    refresh();
    // Walks a copy, since a step may change the list. Bodies that have left it meanwhile are
    // skipped, and new ones wait for the next step.
    for (auto* body : std::vector(bodies))
        if (std::find(bodies.begin(), bodies.end(), body) != bodies.end()) body->step(*this, time);
}

void PhysicsScene::changed(Collider& collider) {
    ++revision;
    if (collider.placeInTree >= 0) {
        // The tree keeps its form; queries pass over the null slot until the next rebuild.
        inTree[collider.placeInTree] = nullptr;
        collider.placeInTree = -1;
        loose.push_back(&collider);
    }
    if (loose.size() <= mostLoose) return;
    isPrepared = false;
    // Nothing is lost here: with isPrepared false, prepare collects every collider again from the
    // full list.
    loose.clear();
}

void PhysicsScene::prepare() const {
    if (isPrepared) return;
    std::lock_guard guard(preparing);
    // Another thread may have built the tree while this one waited for the lock.
    if (isPrepared) return;
    inTree.clear();
    loose.clear();
    std::vector<Box> boxes;
    std::vector<LayerMask> layers;
    for (auto& collider : colliders) {
        // The place in inTree is also the item number in the tree's leaves, so boxes, layers and
        // inTree must be filled in step.
        collider->placeInTree = int(inTree.size());
        inTree.push_back(collider.get());
        boxes.push_back(collider->around);
        layers.push_back(maskOf(collider->layerNumber));
    }
    tree = BoxTree(boxes, layers);
    isPrepared = true;
}

void PhysicsScene::test(const Collider& collider, const Sweep& sweep, ColliderHit& hit) {
    // A hit that is as near as the best so far counts only when its collider came first.
    bool isFirst = !hit.collider || collider.number < hit.collider->number;
    if (auto* mesh = collider.shape.get()) {
        // The mesh lets an equally near triangle win only if its number is smaller than the one
        // given. INT_MAX thus lets a collider that came first take a tie, and -1 never does.
        CollisionMesh::Hit found{hit.distance, isFirst ? INT_MAX : -1};
        if (sweep.radius > 0 ? mesh->sweep(sweep, found) : mesh->cast(sweep, found))
            hit = {&collider, found.point, found.normal, found.distance, found.triangle};
        return;
    }
    Vec3 from = collider.from - sweep.origin, to = collider.to - sweep.origin;
    // The ball's radius is added to the collider's, so a point can be swept instead: radii 0.5 and
    // 0.25 meet when the centre is 0.75 from the segment.
    float reach = collider.radius + sweep.radius;
    if (sweep.radius == 0) {  // a ray that starts inside does not see the body
        Vec3 closest = closestOnSegment(Vec3(0), from, to);
        if (glm::dot(closest, closest) <= reach * reach) return;
    }
    Touch touch;
    if (!sweepSegment(from, to, sweep.direction, reach, hit.distance, touch)) return;
    if (touch.distance == hit.distance && !isFirst) return;
    // touch.point lies on the segment inside the body; the collider's own radius along the normal
    // brings it out to the surface.
    hit = {&collider, sweep.origin + touch.point + touch.normal * collider.radius, touch.normal, touch.distance};
}

bool PhysicsScene::cast(const Sweep& sweep, LayerMask layers, ColliderHit& hit) const {
    prepare();
    hit = {};
    hit.distance = sweep.length;
    for (auto* collider : loose)
        if (isSeen(*collider, layers)) test(*collider, sweep, hit);
    tree.along(sweep, layers, hit.distance, [&](int leaf) {
        for (int item : tree.leaves()[leaf])
            if (item != BoxTree::noItem && inTree[item] && isSeen(*inTree[item], layers))
                test(*inTree[item], sweep, hit);
    });
    if (hit.collider) return true;
    // Clears the distance that was set as the limit, so a miss leaves an empty hit.
    hit = {};
    return false;
}

bool PhysicsScene::rayCast(const Vec3& origin, const Vec3& direction, float length, LayerMask layers,
                           ColliderHit& hit) const {
    return cast({origin, direction, length}, layers, hit);
}

bool PhysicsScene::sphereCast(const Vec3& origin, float radius, const Vec3& direction, float length, LayerMask layers,
                              ColliderHit& hit) const {
    // An endless length would spoil the arithmetic of the sweep, so it is cut to farthest.
    return cast({origin, direction, std::min(length, farthest), radius}, layers, hit);
}

bool PhysicsScene::rayCast(const Collider& collider, const Vec3& origin, const Vec3& direction, float length,
                           ColliderHit& hit) {
    hit = {};
    hit.distance = length;
    test(collider, {origin, direction, length}, hit);
    if (hit.collider) return true;
    hit = {};
    return false;
}

bool PhysicsScene::overlaps(const Collider& collider, const Vec3& centre, float radius) {
    if (collider.shape) return collider.shape->overlaps(centre, radius);
    Vec3 closest = closestOnSegment(centre, collider.from, collider.to) - centre;
    float reach = collider.radius + radius;
    return glm::dot(closest, closest) <= reach * reach;
}

bool PhysicsScene::overlapsSphere(const Vec3& centre, float radius, LayerMask layers) const {
    return within(Box{centre, centre}.grown(radius), layers,
                  [&](const Collider& collider) { return overlaps(collider, centre, radius); });
}

std::vector<const Collider*> PhysicsScene::overlapping(const Vec3& centre, float radius, LayerMask layers) const {
    std::vector<const Collider*> found;
    within(Box{centre, centre}.grown(radius), layers, [&](const Collider& collider) {
        if (overlaps(collider, centre, radius)) found.push_back(&collider);
        return false;
    });
    // The search meets colliders in the order of the tree and the loose list, which changes with
    // rebuilds; sorting by number gives callers a steady order.
    std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->number < b->number; });
    return found;
}

}
