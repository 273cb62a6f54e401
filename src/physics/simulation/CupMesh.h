#pragma once
#include "engine/physics/CollisionMesh.h"

namespace Game {

using namespace engine;

// The cup in a green, for balls: a round wall and a floor. The ground has a hole of the same corners around it.
struct CupMesh {
    static constexpr float radius = 0.177f, depth = 0.587f;  // feet
    static constexpr int sides = 24;

    static Vec3 rim(int corner);  // from the middle of the lid
    // The floor alone lies on the layer "Cup" and is made of "CupBottom".
    static std::shared_ptr<const CollisionMesh> wall(const Vec3& lid);
    static std::shared_ptr<const CollisionMesh> floor(const Vec3& lid);
};

}
