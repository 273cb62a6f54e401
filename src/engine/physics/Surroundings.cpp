/*
 * Answers short sphere sweeps from a private copy of the triangles near the ball, and passes long
 * ones to the scene. A sweep that leaves the copied region, or that comes after a change of scene,
 * revision or layers, gathers the region anew first. Colliders without a mesh are kept as pointers
 * and tested after the triangles.
 */
#include "engine/physics/Surroundings.h"

#include <climits>

namespace engine {

static constexpr float longestSweep = 2.5f;  // feet; a ball that is faster leaves the region too soon to gain from it
static constexpr float margin = 1;           // feet beyond the first sweep

void Surroundings::gather(const PhysicsScene& from, const Box& around, LayerMask wanted) {
    scene = &from, revision = from.revision, layers = wanted, region = around;
    bodies.clear();
    grounds.clear();
    packets.clear();
    from.within(region, layers, [&](const Collider& collider) {
        if (collider.isTrigger()) return false;
        if (!collider.mesh()) {
            bodies.push_back(&collider);
            return false;
        }
        Ground ground{&collider, int(packets.size()), 0};
        // Starts as if full, so that each collider opens a packet of its own and its packets lie
        // in one run. Six triangles take two packets, and the last two places are cleared.
        int filled = 4;
        collider.mesh()->within(region, [&](const TrianglePacket& packet) {
            for (int near = packet.near(region); near; near &= near - 1) {
                int place = std::countr_zero(unsigned(near));
                if (filled == 4) packets.emplace_back(), filled = 0;
                packets.back().take(filled++, packet, place);
            }
        });
        ground.packetCount = int(packets.size()) - ground.firstPacket;
        if (!ground.packetCount) return false;
        for (; filled < 4; ++filled) packets.back().clear(filled);
        grounds.push_back(ground);
        return false;
    });
}

bool Surroundings::sphereCast(const PhysicsScene& from, const Vec3& origin, float radius, const Vec3& direction,
                              float length, LayerMask wanted, ColliderHit& hit) {
    if (length > longestSweep) return from.sphereCast(origin, radius, direction, length, wanted, hit);
    Sweep sweep{origin, direction, length, radius};
    Box way = sweep.box(length).grown(1e-4f);
    // This check comes before any stored pointer is used, since a removed collider may be gone. A
    // ball that rolls 0.2 feet a sweep in one direction gets about five more sweeps from one
    // gathering.
    if (scene != &from || revision != from.revision || layers != wanted || !region.contains(way))
        gather(from, way.grown(margin), wanted);
    hit = {};
    hit.distance = length;
    for (auto& ground : grounds) {
        // Settles equal distances by the collider's number, so that the order of gathering does
        // not matter.
        bool isFirst = !hit.collider || ground.collider->number < hit.collider->number;
        CollisionMesh::Hit found{hit.distance, isFirst ? INT_MAX : -1};
        bool isHit = false;
        for (int i = 0; i < ground.packetCount; ++i) {
            const TrianglePacket& packet = packets[ground.firstPacket + i];
            isHit |= sweepPacket(packet, packet.near(way), sweep, found);
        }
        if (isHit) hit = {ground.collider, found.point, found.normal, found.distance, found.triangle};
    }
    for (auto* body : bodies) PhysicsScene::test(*body, sweep, hit);
    if (hit.collider) return true;
    // The distance served as the limit of the search; a miss must not hand it out.
    hit = {};
    return false;
}
}
