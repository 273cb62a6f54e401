#pragma once
#include "engine/physics/PhysicsScene.h"

namespace engine {

// Remembers the ground around a rolling ball, so that its next steps need no search. One for each ball; used by one
// thread at a time.
class Surroundings {
public:
    // The same answer as scene.sphereCast, several times faster while the sweeps are short and near to each other.
    bool sphereCast(const PhysicsScene& scene, const Vec3& origin, float radius, const Vec3& direction, float length,
                    LayerMask layers, ColliderHit& hit);

private:
    void gather(const PhysicsScene& scene, const Box& region, LayerMask layers);

    const PhysicsScene* scene = nullptr;
    std::uint64_t revision = 0;
    LayerMask layers = 0;
    Box region;
    std::vector<const Collider*> bodies;  // round ones
    struct Ground {
        const Collider* collider;
        int firstPacket, packetCount;
    };
    std::vector<Ground> grounds;
    std::vector<TrianglePacket> packets;
};

}
