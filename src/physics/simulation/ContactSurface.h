#pragma once
#include <deque>

#include "engine/physics/Collider.h"
#include "physics/ground/PhysicsTuning.h"

namespace Game {

// What a simulation needs to know of a material that the ball touches, worked out once.
struct ContactSurface {
    TerrainType type = TerrainType::Tee;
    const TerrainParameters* terrain = nullptr;
    bool isWater = false, isGreen = false;
    bool isSmooth = false;  // the blended normals of its mesh count, not those of single triangles
    bool isKnown = false;
};

// One for each simulation. Must not outlive the tuning data.
class ContactSurfaces {
public:
    explicit ContactSurfaces(std::shared_ptr<const PhysicsTuning> tuning) : tuning(std::move(tuning)) {}
    const ContactSurface& of(const PhysicMaterial* material);

private:
    std::shared_ptr<const PhysicsTuning> tuning;
    // By the material's number + 1, the first for colliders without one; never move.
    std::deque<ContactSurface> surfaces;
};

}
