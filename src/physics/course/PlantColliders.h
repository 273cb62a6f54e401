#pragma once
#include <string>

#include "engine/physics/PhysicsScene.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Trunks that stop a ball and leaves that it falls through, for all trees of a hole. They stand in the file of the
// drawn ones.
class PlantColliders : public Component {
public:
    std::string mesh;  // path of the file with the mesh "Plants"

    static void describe(Fields<PlantColliders>& f) { f("mesh", &PlantColliders::mesh); }

private:
    void enabled() override;
    void disabled() override;
    void add(const char* material, int layer, const Vec3& from, const Vec3& to, float radius);

    std::vector<Collider*> colliders;
};

}
