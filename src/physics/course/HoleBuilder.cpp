/*
 * Builds the node tree of a hole from the places in its JSON file and gives the root a filled
 * Hole. The tree is put together asleep and awakened at the end, so that Hole finds its sun, tees,
 * pins and lids already set when it starts to work. Meshes are named by paths derived from the
 * same path as the JSON file. Last, the finished tree is sent "showHole" with that path.
 */
#include "physics/course/HoleBuilder.h"

#include <cstdio>

#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/world/World.h"
#include "physics/course/Hole.h"
#include "physics/course/HolePlaces.h"
#include "physics/course/PlantColliders.h"
#include "physics/simulation/GolfGameLayers.h"

namespace Game {

namespace {

// T needs a registered ComponentClass, as the result of the search is used without a check.
template <class T>
T& put(Node& node) {
    return static_cast<T&>(node.buildComponent(*findComponentClass(typeid(T))));
}

// Children "name1", "name2" ... at places.
std::vector<Ref<Node>> putNodes(Node& root, const char* group, const char* name, const std::vector<Vec3>& places) {
    Node& all = root.buildChild(group);
    std::vector<Ref<Node>> nodes;
    for (const Vec3& place : places) {
        Node& node = all.buildChild(name + std::to_string(nodes.size() + 1));
        node.setLocalPosition(place);
        nodes.push_back(node);
    }
    return nodes;
}

// The mesh may be left empty when the caller gives the collider a shape itself, as is done for
// water.
MeshCollider& putCollider(Node& parent, const std::string& name, const char* layer, const std::string& mesh,
                          const char* material) {
    Node& node = parent.buildChild(name);
    node.layer = layerNamed(layer);
    auto& collider = put<MeshCollider>(node);
    collider.mesh = mesh;
    collider.material = material;
    return collider;
}

Ref<Boundary> putBoundary(Node& parent, const char* name, const HolePlaces::Outline& outline) {
    auto& boundary = put<Boundary>(parent.buildChild(name));
    boundary.VertexData = outline;
    boundary.ResetBoundingBox();
    return boundary;
}

std::shared_ptr<const CollisionMesh> waterSurface() {
    constexpr float side = 4000;  // feet from the middle: every lake lies within
    // Two triangles share the diagonal from corner 0 to corner 2 and make a square of 8000 feet at
    // height 0. The order of the corners turns both faces upwards.
    return std::make_shared<CollisionMesh>(
        std::vector<Vec3>{{-side, 0, -side}, {-side, 0, side}, {side, 0, side}, {side, 0, -side}},
        std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
}

}

Node* buildHole(const std::string& course, int number) {
    char file[160];
    // Numbers below ten get a leading zero: hole 7 ends in "hole-07".
    std::snprintf(file, sizeof file, "courses/%s/hole-%02d", course.c_str(), number);
    const std::string path = file;
    auto text = World::current().part<Content>().read(path + ".json");
    // Leaves before a node is built, so there is nothing to take back.
    if (!text) return nullptr;
    const auto places = readJson<HolePlaces>(*text);

    auto root = Node::build("Hole");
    auto& hole = put<Hole>(*root);
    Node& sun = root->buildChild("Sun");
    // The file holds the way towards the sun, but the node's forward is the way the light travels,
    // which Hole::sunDirection() reads.
    sun.setLocalRotation(lookRotation(-places.sun));
    hole.Sun = sun;

    Node& terrain = root->buildChild("TerrainRoot");
    hole.TerrainRoot = terrain;
    // Each name serves three times: for the node, for the end of the mesh's path and for the
    // material.
    for (const char* name : {"Green", "Fringe", "Bunker", "Tee", "Concrete", "Fairway", "RoughShallow", "RoughDeep"})
        putCollider(terrain, name, GolfGameLayers::LAYER_PLAYABLE_AREA, path + "-solid/" + name, name);
    // One surface serves all hazards; a hole without hazards gets none.
    if (!places.hazards.empty())
        putCollider(terrain, "Water", GolfGameLayers::LAYER_WATER_GEO, "", "Water").shape = waterSurface();
    Node& trees = root->buildChild("TreesRoot");
    hole.TreesRoot = trees;
    put<PlantColliders>(trees).mesh = path;

    hole.Tees = putNodes(*root, "Tees", "Tee", places.tees);
    // MowLineDirection is not set here, so the first tee's turn also decides the mow lines in
    // Hole::setupMowLines().
    for (const auto& tee : hole.Tees) tee->setLocalRotation(rotation(places.direction, engine::up));
    hole.Pins = putNodes(*root, "Pins", "Pin", places.pins);
    Node& lids = root->buildChild("Cuplids");
    // One lid is added per pin and in the same order, because Hole::PlaceFlagAtPin() uses one
    // index for both lists.
    for (std::size_t i = 0; i < hole.Pins.size(); ++i) {
        const std::string ending = std::to_string(i + 1);
        Node& pin = *hole.Pins[i];
        // The floor is a box below the cup's depth, and the only thing on its layer.
        constexpr float cupDepth = 0.587f;
        pin.layer = layerNamed(GolfGameLayers::LAYER_CUP);
        auto& floor = put<BoxCollider>(pin);
        floor.size = Vec3(0.5f, 0.4f, 0.5f);
        // The center lies half the box's height below the cup's depth: -0.587 - 0.2 = -0.787,
        // which puts the top at -0.587, where the ball comes to rest.
        floor.center = Vec3(0, -cupDepth - floor.size.y / 2, 0);
        floor.material = "CupBottom";
        putCollider(terrain, "CupSide" + ending, GolfGameLayers::LAYER_PLAYABLE_AREA, path + "-solid/CupSide" + ending,
                    "CupSide");
        putCollider(lids, "Cuplid" + ending, GolfGameLayers::LAYER_PLAYABLE_AREA, path + "-solid/CupLid" + ending,
                    "Green");
        // putCollider() returns the collider and not its node, so the lid just built is fetched as
        // the last child.
        hole.Cuplids.push_back(*lids.children().back());
    }

    hole.FairwayCamLocators = putNodes(*root, "FairwayCamLocators", "Camera", places.fairwayCameras);
    hole.GreenCamLocators = putNodes(*root, "GreenCamLocators", "Camera", places.greenCameras);
    hole.AimerLocatorPoints = places.aimerLocators;

    Node& borders = root->buildChild("HoleBoundaryManager");
    auto& manager = put<BoundaryManager>(borders);
    hole.HoleBoundaryManager = manager;
    manager.OuterBoundary = putBoundary(borders, "OuterBoundary", places.outerBoundary);
    manager.cameraBoundary = putBoundary(borders, "cameraBoundary", places.cameraBoundary);
    // The name takes its number from the list before the new border is in it, so counting starts
    // at 1. The temporary string lives until the whole statement ends, long enough for
    // putBoundary().
    for (const auto& hazard : places.hazards)
        manager.Hazards.push_back(
            putBoundary(borders, ("Hazard" + std::to_string(manager.Hazards.size() + 1)).c_str(), hazard));
    // What is seen of it belongs to the layer above, if there is one.
    if (const auto* scenery = findComponentClass("HoleScenery")) root->buildComponent(*scenery);
    // The root is given away here; from now on only the returned node may be used.
    Node& built = Node::awaken(std::move(root), nullptr);
    built.send("showHole", path);
    return &built;
}

}
