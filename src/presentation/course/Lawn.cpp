/*
 * Turns the lanes below a lawn's node into what is shown of them. The felt goes by laneOf into a
 * LawnScene in world places, which the HoleScenery gets as a function to call with the number of
 * points its picture shall have. Rails, pads, pools and bumpers become nodes of their own below
 * each lane, made at once in showLane.
 */
#include "presentation/course/Lawn.h"

#include "engine/world/World.h"
#include "physics/course/Hole.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/course/LaneMesh.h"

namespace Game {

static const ComponentClass<Lawn> lawnClass("Lawn");

void Lawn::describe(Fields<Lawn>& f) {
    f.inherit<LawnPlan>();
    f("post", &Lawn::post);
}

static LawnScene::Lane laneOf(const MiniGolfLane& lane) {
    constexpr float belowRail = 0.1f;  // so that no gap is seen along its foot
    LawnScene::Lane made;
    const Node& node = lane.node();
    auto add = [&](const Vec3& point, const Vec3& normal) {
        made.points.push_back(node.toWorld(point));
        made.normals.push_back(node.rotation() * normal);
        made.ways.push_back({point.z, point.x});
        return std::uint32_t(made.points.size() - 1);
    };
    std::vector<Vec2> loop;
    for (const auto& edge : lane.edges()) {
        // The felt reaches under the rail, but the outline keeps the true edge, since LawnScene
        // measures distances from it.
        loop.push_back(edge.from + edge.fromAside * belowRail);
        const Vec3 corner = node.toWorld({edge.from.x, 0, edge.from.y});
        made.outline.push_back({corner.x, corner.z});
    }
    // The pools follow as further loops, to be left open: their water lies below the felt.
    std::vector<std::vector<Vec2>> loops{std::move(loop)};
    for (const auto& pool : lane.pools) loops.push_back(pool.corners());
    for (Vec2 place : trianglesInside(loops)) made.corners.push_back(add({place.x, 0, place.y}, up));
    for (const auto& hump : lane.humps) {
        // A net counts its corners from 0, so they are moved on by the points already there.
        const HumpNet net(hump);
        const auto first = std::uint32_t(made.points.size());
        for (std::size_t i = 0; i < net.points.size(); ++i) add(net.points[i], net.normals[i]);
        for (std::uint32_t corner : net.corners) made.corners.push_back(first + corner);
    }
    return made;
}

void Lawn::started() {
    auto* scenery = node().get<HoleScenery>();
    const auto* hole = node().get<Hole>();
    if (!scenery || !hole || !world().part<Graphics>().hasDevice()) return;
    LawnScene scene{*this, node().position(), -hole->sunDirection(), {}};
    // Must come before showLane, which adds the bumpers' shades to it.
    bumperShades.emplace(world());
    for (const auto* lane : node().findAllBelow<MiniGolfLane>()) {
        // The lawn lies overLawn below the lane. The last lane decides, so all of them need one
        // height; without lanes the node's own height stays.
        scene.middle.y = lane->node().position().y - MiniGolfLane::overLawn;
        scene.lanes.push_back(laneOf(*lane));
        showLane(*lane);
    }
    // The function owns its scene, with a copy of the plan, so it needs nothing of this component
    // when it runs.
    scenery->show(name(), [scene = std::move(scene)](int points) { return scene.make(points); });
}

void Lawn::showLane(const MiniGolfLane& lane) {
    auto& renderer = Node::create("Rails", &lane.node()).add<MeshRenderer>();
    renderer.setModel(std::make_shared<Model>(laneMesh(lane)));
    renderer.setMaterialName({"minigolf/lane"});
    for (const auto& bumper : lane.bumpers) {
        Node& shown = post.instantiate(&lane.node());
        shown.setLocalPosition({bumper.x, 0, bumper.z});
        auto& brass = shown.getOrAdd<MeshRenderer>();
        brass.setModel(std::make_shared<Model>(postMesh(bumper.radius)));
        brass.setMaterialName({"minigolf/lane"});
        // A ball whose middle is one radius up, so it just touches the felt.
        bumperShades->balls.push_back({lane.node().toWorld({bumper.x, bumper.radius, bumper.z}), bumper.radius});
    }
}

}
