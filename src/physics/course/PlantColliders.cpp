/*
 * Gives the plants of a hole simple shapes for the ball to hit. When enabled, the component reads
 * the points of the "Plants" mesh and adds, for each tree of a known kind, a capsule for the trunk
 * and one for each shelf of leaves. The physics scene holds the colliders; the component keeps
 * pointers to them so that it can remove them when disabled.
 */
#include "physics/course/PlantColliders.h"

#include "engine/log/Log.h"
#include "engine/world/World.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static const ComponentClass<PlantColliders> plantCollidersClass("PlantColliders");

namespace {

// Close to the shelves that are drawn. Feet, for a tree of scale 1.
struct Shelf {
    // Measured from the foot of the tree, before its turn and scale.
    Vec3 bottom;
    float radius, height;
};
struct TreeShape {
    float trunkHeight, trunkRadius;  // no trunk when 0
    std::vector<Shelf> shelves;
};

const TreeShape& treeShape(int kind) {
    static const TreeShape shapes[] = {
        {23,
         0.9f,
         {{{1, 12.5f, 0}, 10.6f, 7},
          {{-5.5f, 18.5f, 3}, 9, 8},
          {{5, 21.5f, -2.5f}, 9.6f, 8.5f},
          {{-3, 23.5f, -5}, 8, 7.5f},
          {{-0.5f, 29.5f, 0.5f}, 9, 8.5f}}},
        {14,
         0.8f,
         {{{0, 9.5f, 0}, 6.3f, 7.2f},
          {{0.3f, 17, 0.2f}, 6.9f, 8},
          {{-0.3f, 24.8f, -0.2f}, 6.5f, 8},
          {{0.2f, 32.4f, 0.3f}, 5.6f, 7.8f},
          {{-0.1f, 39.6f, 0}, 4.4f, 7.6f},
          {{0, 46.2f, 0}, 2.8f, 7.8f}}},
        {34,
         1,
         {{{2.4f, 34.5f, 0}, 11.5f, 7.5f},
          {{-8.2f, 26, 2.5f}, 7.6f, 5},
          {{10, 28, -2}, 7.8f, 5.2f},
          {{3.5f, 21.8f, 4}, 5.5f, 3.8f}}},
        {0, 0, {{{0, -0.3f, 0}, 5.2f, 4.3f}}},
    };
    // Not checked here: kind must be 0 to 3, which enabled() ensures before it asks.
    return shapes[kind];
}

}

void PlantColliders::add(const char* material, int layer, const Vec3& from, const Vec3& to, float radius) {
    Collider& collider = world().part<PhysicsScene>().add(name());
    collider.material = &PhysicMaterial::named(material);
    collider.owner = this;
    collider.setLayer(layer);
    collider.setShape(from, to, radius);
    colliders.push_back(&collider);
}

// Null means that there is no file, which enabled() logs. A file without a mesh named "Plants"
// gives an empty mesh, and that counts as a hole without plants.
std::shared_ptr<const Mesh> PlantFiles::read(const Content& content, const std::string& path) {
    auto file = content.read("meshes/" + path + ".glb");
    if (!file) return nullptr;
    for (Mesh& mesh : readMeshes(*file))
        if (mesh.name == "Plants") return std::make_shared<Mesh>(std::move(mesh));
    return std::make_shared<Mesh>();
}

PlantFiles::PlantFiles(World& world)
    : load([&content = world.part<Content>()](const std::string& path) { return read(content, path); }) {}

void PlantColliders::enabled() {
    auto plants = world().part<PlantFiles>().load(mesh);
    if (!plants) return logError("no mesh \"" + mesh + "\" for the trees' colliders");
    if (plants->points.empty()) return;
    const int trunks = layerNamed(GolfGameLayers::LAYER_TRUNK_PHYSICS),
              leaves = layerNamed(GolfGameLayers::LAYER_FOLIAGE_PHYSICS);
    // Each list has one number per point, at the same index.
    const auto &kinds = plants->numbers.at("_KIND"), &turns = plants->numbers.at("_TURN"),
               &scales = plants->numbers.at("_SCALE");
    for (std::size_t i = 0; i < plants->points.size(); ++i) {
        constexpr int golden = 100, grove = 4;  // groves stand out of reach
        // The hundreds are dropped, so 203 is treated as kind 3. The remainder of a negative
        // number stays negative, hence the check for less than 0.
        const int kind = int(kinds[i]) % golden;
        if (kind < 0 || kind >= grove) continue;
        const TreeShape& shape = treeShape(kind);
        const Vec3 foot = plants->points[i];
        const Quat turn = rotation(turns[i], engine::up);
        const float scale = scales[i];
        if (shape.trunkHeight > 0)
            add("Trunk", trunks, foot, foot + engine::up * (shape.trunkHeight * scale), shape.trunkRadius * scale);
        // A flat dome is a lying capsule as thick as the dome is high, crossing the one below.
        bool isAcross = false;
        for (const Shelf& shelf : shape.shelves) {
            // The first shelf of kind 0, with radius 10.6 and height 7, gives a capsule of radius
            // 3.5 and a reach of 7.1 to either side. Its ends then lie 7.1 + 3.5 = 10.6 from the
            // middle, as wide as the shelf. The smaller of the two values keeps reach from falling
            // below 0 on shelves higher than wide.
            const float radius = std::min(shelf.height / 2, shelf.radius), reach = shelf.radius - radius;
            const Vec3 along = (isAcross ? engine::right : engine::forward) * reach,
                       middle = shelf.bottom + engine::up * radius;
            // The shelf is turned and scaled about the foot, so shelves that stand off the trunk
            // go round with the tree.
            add("Foilage", leaves, foot + turn * (middle - along) * scale, foot + turn * (middle + along) * scale,
                radius * scale);
            isAcross = !isAcross;
        }
    }
}

void PlantColliders::disabled() {
    // Leaves the list empty, so enabling again starts afresh and no pointer to a removed collider
    // remains.
    while (!colliders.empty()) {
        world().part<PhysicsScene>().remove(*colliders.back());
        colliders.pop_back();
    }
}

}
