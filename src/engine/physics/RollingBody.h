#pragma once
#include "engine/physics/ColliderComponents.h"

namespace engine {

// A ball that bounces and rolls by itself: on the exact sweeps of its world's PhysicsScene, so that it neither falls
// through seams nor loses speed at them. Its node has a SphereCollider, whose size and material count. While it is
// kinematic only its node's own moves carry it. The scene steps it with each fixed step of the world, or by hand.
class RollingBody : public Component {
public:
    float mass = 1, drag = 0, angularDrag = 0.05f;  // the drags: part of the speed that goes each second
    bool isKinematic = false;
    LayerMask layers = allLayers;  // that stop it

    Vec3 velocity, angularVelocity;  // feet and radians a second

    // Acts during the next step alone.
    void addForce(const Vec3& force) { pendingForce += force; }

    struct Collision {
        const Collider& other;
        Vec3 point, normal;
        float impulse;
    };
    // Once when it begins to touch a collider, and once when it enters a trigger.
    Event<const Collision&> collisionEntered;
    Event<const Collider&> triggerEntered;

private:
    friend class PhysicsScene;
    void enabled() override;
    void disabled() override;
    void fixedUpdate() override;
    void step(PhysicsScene& scene, float time);
    void bounce(const ColliderHit& hit, float radius);
    void findTriggers(PhysicsScene& scene, const Vec3& from, const Vec3& to, float radius);

    Vec3 pendingForce, lastPosition;
    std::vector<const Collider*> touched, touchedBefore, inside;
};

}
