#pragma once
#include <functional>
#include <string>

#include "engine/files/Content.h"
#include "engine/physics/PhysicsScene.h"
#include "engine/picture/Mesh.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Where the plants of a hole stand: a point for each, in the mesh "Plants" of its drawn file. A part of the world.
struct PlantFiles {
    explicit PlantFiles(World& world);
    std::function<std::shared_ptr<const Mesh>(const std::string& path)> load;  // none when there is no such file
    static std::shared_ptr<const Mesh> read(const Content& content, const std::string& path);  // from any thread
};

// Trunks that stop a ball and leaves that it falls through, for all trees of a hole.
class PlantColliders : public Component {
public:
    std::string mesh;  // path for PlantFiles

    static void describe(auto& f) { f("mesh", &PlantColliders::mesh); }

private:
    void enabled() override;
    void disabled() override;
    void add(const char* material, int layer, const Vec3& from, const Vec3& to, float radius);

    std::vector<Collider*> colliders;
};

}
