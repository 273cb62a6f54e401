/*
 * Draws a hole's borders, the edges of its grounds and marks over its trees as child nodes that
 * hold lines. The update watches one switch on the hole and acts when it changes: on, it builds
 * the lines once; off, it destroys them. Borders come as places on the map and get their height
 * from the drawn ground, while edges of grounds come from the collider meshes and keep their own
 * height. Lines don't follow later changes of the hole until they are switched off and on again.
 */
#include "presentation/course/HoleLines.h"

#include "engine/physics/ColliderComponents.h"
#include "engine/picture/LineRenderer.h"
#include "physics/course/Hole.h"
#include "physics/course/PlantColliders.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<HoleLines> holeLinesClass("HoleLines");

namespace {

constexpr float overGround = 1;  // feet

struct Pen {
    Node& parent;
    const GroundHeights& heights;

    void line(std::vector<Vec3> points, const Color& color, float width = 3) const {
        auto& line = Node::create("Line", &parent).add<LineRenderer>();
        line.setPoints(std::move(points));
        line.ownMaterial().setColor("color", color);
        line.width = 0;
        line.leastWidth = width;
    }
    // Puts points along each stretch at most 15 feet apart: 40 feet make int(2.67) + 1 = 3 steps
    // of 13.3 feet. The added 1 also keeps two equal places from dividing by zero.
    void way(const std::vector<Vec2>& places, const Color& color, float width) const {
        constexpr float step = 15;  // feet: between two places the ground may rise
        std::vector<Vec3> points;
        for (std::size_t i = 0; i + 1 < places.size(); ++i) {
            const Vec2 from = places[i], apart = places[i + 1] - from;
            const int steps = int(glm::length(apart) / step) + 1;
            for (int j = 0; j <= steps; ++j) {
                const Vec2 at = from + apart * (float(j) / float(steps));
                points.push_back({at.x, heights.at(at) + overGround, at.y});
            }
        }
        line(std::move(points), color, width);
    }
    void outline(std::vector<Vec2> places, const Color& color, float width) const {
        // The first place comes again at the end to close the outline; an empty one has no front
        // to take.
        if (!places.empty()) places.push_back(places.front());
        way(places, color, width);
    }
};

// The edges that only one triangle has, each run of them as one line.
std::vector<std::vector<Vec3>> bordersOf(const Mesh& mesh) {
    using Key = std::array<int, 3>;  // in hundredths of a foot: parts of a mesh have their own points
    // Rounded places stand for corners, since two parts that touch have different indices for the
    // same place and their common edge would else count as a border.
    const auto keyOf = [&](std::uint32_t corner) {
        const Vec3 point = glm::round(mesh.points[corner] * 100.0f);
        return Key{int(point.x), int(point.y), int(point.z)};
    };
    std::map<std::pair<Key, Key>, Vec3> edges;  // with the place of their beginning
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3)
        for (std::size_t j = 0; j < 3; ++j) {
            const auto from = mesh.corners[i + j], to = mesh.corners[i + (j + 1) % 3];
            // Neighbours wound the same way run along their common edge in opposite directions. So
            // the second one finds the edge reversed and takes it out, and what remains at the end
            // belongs to one triangle.
            if (!edges.erase({keyOf(to), keyOf(from)})) edges[{keyOf(from), keyOf(to)}] = mesh.points[from];
        }
    std::vector<std::vector<Vec3>> lines;
    while (!edges.empty()) {
        auto& line = lines.emplace_back();
        for (auto edge = edges.begin(); edge != edges.end();) {
            // Copied, because the edge is erased before its end is looked for.
            const Key next = edge->first.second;
            line.push_back(edge->second + up * overGround);
            edges.erase(edge);
            // The smallest second key finds the first edge that begins at this end, if there is
            // one. Each round erases an edge, so the walk ends even where borders touch in a
            // point.
            edge = edges.lower_bound({next, Key{INT_MIN, INT_MIN, INT_MIN}});
            if (edge != edges.end() && edge->first.first != next) edge = edges.end();
        }
        line.push_back(line.front());
    }
    return lines;
}

void drawGrounds(const Pen& pen, const Node& terrain) {
    static const std::map<std::string_view, Color> colors{{"Bunker", Palette::sand},       {"Green", Palette::dew},
                                                          {"Fairway", Palette::litMown},   {"Water", Palette::sky},
                                                          {"RoughDeep", Palette::heather}, {"Tee", Palette::cream}};
    for (const MeshCollider* ground : terrain.findAllBelow<MeshCollider>()) {
        // The last part of the mesh's name chooses the colour: "a/b/Green" gives "Green". Without
        // a slash rfind gives npos, and npos + 1 is 0, so the whole name is taken. Grounds that
        // have no colour here are left out.
        const auto color = colors.find(ground->mesh.substr(ground->mesh.rfind('/') + 1));
        const auto model = color == colors.end() ? nullptr : terrain.world().part<Models>().find(ground->mesh);
        if (!model) continue;
        for (auto& border : bordersOf(model->mesh)) pen.line(std::move(border), color->second, 1.5f);
    }
}

void drawTrunks(const Pen& pen, const Node& trees) {
    const Vec3 over(0, 60, 0), aside(3, 0, 0);  // feet: crowns would hide it from above
    for (const PlantColliders* plants : trees.findAllBelow<PlantColliders>())
        if (const auto mesh = trees.world().part<PlantFiles>().load(plants->mesh))
            for (const Vec3& foot : mesh->points)
                pen.line({foot + over - aside, foot + over + aside}, Palette::darkBrass);
}

}

void HoleLines::update() {
    const Hole* hole = node().findAbove<Hole>();
    const bool isWanted = hole && hole->HoleBoundaryManager && hole->HoleBoundaryManager->RenderBounds;
    // The exchange stores the new wish and gives back the old one, so nothing is built twice while
    // the switch stays on.
    if (isWanted == std::exchange(isDrawn, isWanted)) return;
    if (isWanted) return draw();
    while (!node().children().empty()) node().children().back()->destroy();
}

// Called from update alone, which has found the hole and its BoundaryManager before.
void HoleLines::draw() {
    const Hole& hole = *node().findAbove<Hole>();
    const BoundaryManager& borders = *hole.HoleBoundaryManager;
    const Pen pen{node(), node().findAbove<HoleScenery>()->picture()->heights()};
    const auto draw = [&](const Ref<Boundary>& border, const Color& color, float width) {
        if (border) pen.outline(border->VertexData, color, width);
    };
    draw(borders.OuterBoundary, Color(), 5);
    pen.way(borders.GetOuterBoundaryCenterline(), Color(), 1.5f);
    draw(borders.cameraBoundary, Palette::brass, 3);
    draw(borders.PlayableFairway, Palette::flag, 3);
    for (const auto& hazard : borders.Hazards) draw(hazard, Palette::sky, 4);
    for (const auto& green : borders.NonPlayableGreens) draw(green, Palette::flag, 3);
    if (hole.TerrainRoot) drawGrounds(pen, *hole.TerrainRoot);
    if (hole.TreesRoot) drawTrunks(pen, *hole.TreesRoot);
}

}
