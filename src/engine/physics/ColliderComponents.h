#pragma once
#include "engine/physics/PhysicsScene.h"
#include "engine/world/Component.h"

namespace engine {

// Puts a shape at its node into the world's PhysicsScene while it is active, on the node's layer.
class ColliderComponent : public Component {
public:
    ~ColliderComponent() override { withdraw(); }

    std::string material;  // name of a PhysicMaterial
    bool trigger = false;

    // None while inactive.
    Collider* collider() const { return shape; }
    // Takes over what changed here or in the node's place. PhysicsScene::refresh looks after the place by itself.
    void refresh();

    static void describe(Fields<ColliderComponent>& f);

protected:
    void enabled() override;
    void disabled() override { withdraw(); }
    virtual void shapeInto(Collider& collider, const Mat4& place) const = 0;

private:
    friend class PhysicsScene;
    void follow();
    void withdraw();

    Collider* shape = nullptr;
    PhysicsScene* scene = nullptr;
    std::uint32_t seenMoves = 0;
    Mat4 seenPlace;
};

// Where the paths of collision meshes lead: to the content's .glb files. A part of the world.
struct CollisionMeshes {
    explicit CollisionMeshes(World& world);
    std::function<std::shared_ptr<const CollisionMesh>(const std::string& path, bool isConvex)> load;
};

class MeshCollider final : public ColliderComponent {
public:
    std::string mesh;                            // path of a mesh
    bool convex = false;                         // closed and without dents: solid
    std::shared_ptr<const CollisionMesh> shape;  // instead of the path

    static void describe(Fields<MeshCollider>& f);

private:
    void shapeInto(Collider& collider, const Mat4& place) const override;
    mutable std::shared_ptr<const CollisionMesh> loaded;  // from the path
    mutable std::string loadedMesh;
};

class BoxCollider final : public ColliderComponent {
public:
    Vec3 center{0}, size{1};

    static void describe(Fields<BoxCollider>& f);

private:
    void shapeInto(Collider& collider, const Mat4& place) const override;
};

class SphereCollider final : public ColliderComponent {
public:
    Vec3 center{0};
    float radius = 0.5f;  // grows with the largest scale of the node

    float worldRadius() const;
    static void describe(Fields<SphereCollider>& f);

private:
    void shapeInto(Collider& collider, const Mat4& place) const override;
};

class CapsuleCollider final : public ColliderComponent {
public:
    Vec3 center{0};
    float radius = 0.5f, height = 2;  // upright in the node; the round ends count as height

    static void describe(Fields<CapsuleCollider>& f);

private:
    void shapeInto(Collider& collider, const Mat4& place) const override;
};

}
