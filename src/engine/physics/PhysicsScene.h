#pragma once
#include <atomic>

#include "engine/physics/Collider.h"

namespace engine {

// All colliders of a world, and the questions that balls ask. Any number of threads may ask at once while none changes
// it.
class PhysicsScene {
public:
    PhysicsScene() = default;
    PhysicsScene& operator=(PhysicsScene&&) = delete;

    // An empty collider on layer 0: give it a shape. It belongs to the scene until it is removed.
    Collider& add(std::string name = {});
    Collider& add(std::string name, std::shared_ptr<const CollisionMesh> mesh, std::string_view material, int layer);
    void remove(Collider& collider);

    Vec3 gravity{0, -32.174f, 0};  // feet per second, each second

    // Takes over where the nodes of collider components stand now. Call it before a question when nodes may have moved;
    // it costs some nanoseconds a collider.
    void refresh();

    // Bodies move with each fixed step of the world, or only when they are told to.
    bool stepsByItself = true;
    void step(float time);

    // The nearest hit of a ray or of a moving sphere; the direction has length 1. What the sphere touches from the
    // start counts, with distance 0, unless it moves away from there.
    bool rayCast(const Vec3& origin, const Vec3& direction, float length, LayerMask layers, ColliderHit& hit) const;
    bool sphereCast(const Vec3& origin, float radius, const Vec3& direction, float length, LayerMask layers,
                    ColliderHit& hit) const;
    // Spheres, capsules and convex meshes are solid, other meshes only a skin.
    bool overlapsSphere(const Vec3& centre, float radius, LayerMask layers) const;
    std::vector<const Collider*> overlapping(const Vec3& centre, float radius, LayerMask layers) const;
    // Against this collider alone, whatever its layer.
    static bool rayCast(const Collider& collider, const Vec3& origin, const Vec3& direction, float length,
                        ColliderHit& hit);

private:
    friend class Collider;
    friend class ColliderComponent;
    friend class RollingBody;
    friend class Surroundings;

    // Calls visit(collider) for those that touch the box, until it returns true.
    template <class Visit>
    bool within(const Box& box, LayerMask layers, Visit&& visit) const;
    bool cast(const Sweep& sweep, LayerMask layers, ColliderHit& hit) const;
    static void test(const Collider& collider, const Sweep& sweep, ColliderHit& hit);
    static bool overlaps(const Collider& collider, const Vec3& centre, float radius);
    static bool isSeen(const Collider& collider, LayerMask layers) {
        return collider.enabled && !collider.trigger && (layers & maskOf(collider.layer()));
    }
    void changed(Collider& collider);
    void prepare() const;

    std::vector<std::unique_ptr<Collider>> colliders;
    std::vector<class ColliderComponent*> followed;
    std::vector<class RollingBody*> bodies;
    int added = 0;
    std::uint64_t revision = 1;  // grows with every change

    // Most colliders stay where they are and stand in a tree. Those that came or changed since it was made are looked
    // at one by one, until there are many and it is made anew.
    static constexpr std::size_t mostLoose = 32;
    mutable BoxTree tree;
    mutable std::vector<Collider*> inTree, loose;
    mutable std::atomic<bool> isPrepared = true;
    mutable std::mutex preparing;
};

template <class Visit>
bool PhysicsScene::within(const Box& box, LayerMask layers, Visit&& visit) const {
    prepare();
    auto ask = [&](const Collider* collider) {
        return collider && collider->enabled && (layers & maskOf(collider->layerNumber)) &&
               box.overlaps(collider->around) && visit(*collider);
    };
    for (auto* collider : loose)
        if (ask(collider)) return true;
    return tree.within(box, layers, [&](int leaf) {
        for (int item : tree.leaves()[leaf])
            if (item != BoxTree::noItem && ask(inTree[item])) return true;
        return false;
    });
}

}
