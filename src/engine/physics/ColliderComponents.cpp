/*
 * Ties components on nodes to colliders in the world's PhysicsScene. Enabling adds a collider and
 * puts the component on the scene's followed list; withdrawing undoes both. In between, follow
 * compares the node with what was last seen and calls refresh when its place is new. refresh ends
 * in the virtual shapeInto, where each subclass turns its fields and the node's matrix into a
 * world-space mesh or a segment with a radius.
 */
#include "engine/physics/ColliderComponents.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"

namespace engine {

namespace {

const ComponentClass<MeshCollider> meshCollider("MeshCollider");
const ComponentClass<BoxCollider> boxCollider("BoxCollider");
const ComponentClass<SphereCollider> sphereCollider("SphereCollider");
const ComponentClass<CapsuleCollider> capsuleCollider("CapsuleCollider");

float lengthOf(const Vec4& axis) { return glm::length(Vec3(axis)); }
// The first three columns are the node's axes in the world, so their lengths are its scales: with
// 1, 2 and 3 a radius of 0.5 becomes 1.5.
float largestScale(const Mat4& place) { return std::max({lengthOf(place[0]), lengthOf(place[1]), lengthOf(place[2])}); }

}

void ColliderComponent::enabled() {
    scene = &world().part<PhysicsScene>();
    shape = &scene->add(node().name());
    shape->owner = this;
    scene->followed.push_back(this);
    refresh();
}

// Runs from disabled and again from the destructor; the exchange leaves shape null, so the second
// call does nothing.
void ColliderComponent::withdraw() {
    if (!shape) return;
    std::erase(scene->followed, this);
    scene->remove(*std::exchange(shape, nullptr));
}

void ColliderComponent::refresh() {
    if (!shape) return;
    shape->material = material.empty() ? nullptr : &PhysicMaterial::named(material);
    shape->setTrigger(trigger);
    shape->setLayer(node().layer);
    seenMoves = node().moves();
    seenPlace = node().worldMatrix();
    shapeInto(*shape, seenPlace);
}

// Needs a shape, which holds for whatever is on the followed list. The layer is compared by
// itself, before a node that has not moved ends the check.
void ColliderComponent::follow() {
    if (node().layer != shape->layer()) shape->setLayer(node().layer);
    if (node().moves() == seenMoves) return;
    seenMoves = node().moves();
    if (node().worldMatrix() != seenPlace) refresh();  // shaping ground anew takes milliseconds
}

void ColliderComponent::describe(Fields<ColliderComponent>& f) {
    f.optional("material", &ColliderComponent::material);
    f.optional("trigger", &ColliderComponent::trigger);
}

void MeshCollider::describe(Fields<MeshCollider>& f) {
    f.inherit<ColliderComponent>();
    f.optional("mesh", &MeshCollider::mesh);
    f.optional("convex", &MeshCollider::convex);
}

void MeshCollider::shapeInto(Collider& collider, const Mat4& place) const {
    auto& source = world().part<CollisionMeshes>();
    if (!shape && loadedMesh != mesh) {  // once, however often the node goes and comes
        loaded = source.load ? source.load(mesh, convex) : nullptr;
        // Noted even when nothing was loaded, so a missing mesh is not looked for again at each
        // refresh.
        loadedMesh = mesh;
    }
    auto& found = shape ? shape : loaded;
    if (!found) logError("MeshCollider " + node().path() + ": no mesh \"" + mesh + "\"");
    // With the identity matrix colliders share one mesh; elsewhere placed builds a copy with its
    // own tree.
    collider.setShape(found && place != Mat4(1) ? found->placed(place) : found);
}

void BoxCollider::describe(Fields<BoxCollider>& f) {
    f.inherit<ColliderComponent>();
    f.optional("center", &BoxCollider::center);
    f.optional("size", &BoxCollider::size);
}

void BoxCollider::shapeInto(Collider& collider, const Mat4& place) const {
    collider.setShape(CollisionMesh::box(center, size)->placed(place));
}

void SphereCollider::describe(Fields<SphereCollider>& f) {
    f.inherit<ColliderComponent>();
    f.optional("center", &SphereCollider::center);
    f.optional("radius", &SphereCollider::radius);
}

float SphereCollider::worldRadius() const { return radius * largestScale(node().worldMatrix()); }

void SphereCollider::shapeInto(Collider& collider, const Mat4& place) const {
    Vec3 centre = place * Vec4(center, 1);
    collider.setShape(centre, centre, radius * largestScale(place));
}

void CapsuleCollider::describe(Fields<CapsuleCollider>& f) {
    f.inherit<ColliderComponent>();
    f.optional("center", &CapsuleCollider::center);
    f.optional("radius", &CapsuleCollider::radius);
    f.optional("height", &CapsuleCollider::height);
}

void CapsuleCollider::shapeInto(Collider& collider, const Mat4& place) const {
    float worldRadius = radius * std::max(lengthOf(place[0]), lengthOf(place[2]));
    // Half the segment between the round ends, in node units: height 2, radius 0.5 and scales 1,
    // 2, 1 give 1 - 0.5 / 2 = 0.75, which is 1.5 in the world and 2 with the round end. A capsule
    // shorter than its round ends becomes a ball.
    float half = std::max(height * 0.5f - worldRadius / std::max(lengthOf(place[1]), 1e-5f), 0.0f);
    collider.setShape(Vec3(place * Vec4(center - up * half, 1)), Vec3(place * Vec4(center + up * half, 1)),
                      worldRadius);
}

}
