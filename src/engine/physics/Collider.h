#pragma once
#include "engine/object/Object.h"
#include "engine/physics/CollisionMesh.h"
#include "engine/world/Layer.h"

namespace engine {

// What a collider is made of. There is one for each name, it never goes away, and any thread may hold it.
class PhysicMaterial {
public:
    const std::string name;
    const int number;  // counts from 0: an index for tables about materials
    // For rolling bodies: the part of the speed that comes back from a hit, and the grip.
    float bounciness = 0;
    float friction = 0.6f;

    static PhysicMaterial& named(std::string_view name);

    PhysicMaterial& operator=(PhysicMaterial&&) = delete;

private:
    PhysicMaterial(std::string name, int number) : name(std::move(name)), number(number) {}
};

class PhysicsScene;

// A piece of ground, or a round or angular body, that the queries of its scene can hit.
class Collider {
public:
    // What it is in the world; may change at any time.
    std::string name;
    const PhysicMaterial* material = nullptr;
    Ref<Object> owner;  // the node or component that it stands for

    bool isTrigger() const { return trigger; }  // bodies pass through it: casts do not see it, overlaps do
    void setTrigger(bool isTrigger);
    bool isEnabled() const { return enabled; }
    void setEnabled(bool isEnabled);
    int layer() const { return layerNumber; }
    const Box& bounds() const { return around; }
    const CollisionMesh* mesh() const { return shape.get(); }  // none when it is round

    void setLayer(int layer);
    void setShape(std::shared_ptr<const CollisionMesh> mesh);       // in the world's coordinates
    void setShape(const Vec3& from, const Vec3& to, float radius);  // a capsule; a sphere when both ends are one

private:
    friend class PhysicsScene;
    friend class Surroundings;
    Collider(PhysicsScene& scene, int number) : scene(scene), number(number) {}

    PhysicsScene& scene;
    int number;            // in the order in which they came: of two that are as near, the first is hit
    int placeInTree = -1;  // none while it is looked at one by one
    bool enabled = true, trigger = false;
    int layerNumber = 0;
    std::shared_ptr<const CollisionMesh> shape;
    Vec3 from, to;
    float radius = 0;
    Box around;
};

struct ColliderHit {
    const Collider* collider = nullptr;  // lives until it is removed from its scene
    Vec3 point, normal;                  // the surface's own, towards where the query came from
    float distance = 0;
    int triangle = -1;  // of a mesh

    explicit operator bool() const { return collider != nullptr; }
};

}
