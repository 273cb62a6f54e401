/*
 * Builds the collision shapes of a mini-golf lane, and of the lawn around it, from a flat outline
 * and lists of pins, humps, bumpers, pads and pools. edges() turns the outline into short straight
 * pieces, which the felt, the borders and the lawn's cut-outs share, so that their seams meet.
 * trianglesInside() fills such loops and leaves holes where others lie inside them. Flat points
 * are Vec2, whose y is the z of the lane; the felt lies at height 0 in the lane's own space.
 */
#include "physics/ball/MiniGolfLane.h"

#include <algorithm>

#include "engine/math/Functions.h"
#include "engine/physics/ColliderComponents.h"
#include "physics/ball/MiniGolfCourse.h"
#include "physics/ground/Cup.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

static const ComponentClass<MiniGolfLane> miniGolfLane("MiniGolfLane");
static const ComponentClass<MiniGolfGround> miniGolfGround("MiniGolfGround");

namespace {

// A right-angled bend gives 90 / 12 = 7.5, rounded up to 8 pieces.
constexpr float bendStep = 12 * degrees;  // of a curve, for each straight piece
constexpr int cupSides = 24;

float crossOf(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }  // above 0: b lies to the left of a
Vec2 leftOf(Vec2 way) { return {-way.y, way.x}; }
Vec2 turned(Vec2 way, float angle) {  // to the left
    const float s = sine(angle), c = cosine(angle);
    return {way.x * c - way.y * s, way.x * s + way.y * c};
}

// Both the hole in the felt and the cup's wall use these points. If they differed, there would be
// slits or ledges at the rim.
std::vector<Vec2> cupRim(Vec2 middle) {
    std::vector<Vec2> rim;
    for (int i = 0; i < cupSides; ++i) rim.push_back(middle + turned({Cup::radius, 0}, -2 * pi * float(i) / cupSides));
    return rim;
}

struct Surface {
    std::vector<Vec3> points;
    std::vector<std::uint32_t> corners;

    // The corners go round the quad, which is split along a to c. Their order sets the winding of
    // both triangles.
    void quad(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d) {
        const auto first = std::uint32_t(points.size());
        points.insert(points.end(), {a, b, c, d});
        for (std::uint32_t i : {0, 1, 2, 0, 2, 3}) corners.push_back(first + i);
    }
};

std::shared_ptr<const CollisionMesh> levelGround(const std::vector<std::vector<Vec2>>& loops, float height) {
    Surface ground;
    for (Vec2 place : trianglesInside(loops)) {
        ground.corners.push_back(std::uint32_t(ground.points.size()));
        ground.points.push_back({place.x, height, place.y});
    }
    return std::make_shared<CollisionMesh>(std::move(ground.points), std::move(ground.corners));
}

// Below a lane's node, on a layer of its own.
void addMesh(Node& lane, const char* name, const char* layer, const char* material,
             std::shared_ptr<const CollisionMesh> mesh) {
    Node& node = Node::create(name, &lane);
    // Inactive until layer, material and shape are set, so that the collider does not come to life
    // half filled in.
    node.setActive(false);
    node.layer = layerNamed(layer);
    auto& collider = node.add<MeshCollider>();
    collider.material = material;
    collider.shape = std::move(mesh);
    node.setActive(true);
}

}

float MiniGolfLane::Hump::heightAt(Vec2 place) const {
    const Vec2 from = (place - Vec2(x, z)) / radius;
    const float rest = std::max(1 - glm::dot(from, from), 0.0f);
    return height * rest * rest;
}

std::vector<Vec2> MiniGolfLane::Pool::corners() const {
    const float left = x - width / 2, right = x + width / 2, near = z - length / 2, far = z + length / 2;
    return {{left, near}, {left, far}, {right, far}, {right, near}};
}

// Corners with a bend become arcs of straight pieces, the others stay single points. The outline
// is closed: the last corner leads to the first. Its direction matters, because the `aside`
// vectors point to the left of the way and the rails are built on that side.
std::vector<MiniGolfLane::Edge> MiniGolfLane::edges() const {
    std::vector<Edge> edges;
    const std::size_t count = outline.size();
    auto at = [&](std::size_t i) { return Vec2(outline[i % count].x, outline[i % count].z); };
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 in = normalized(at(i) - at(i + count - 1)), out = normalized(at(i + 1) - at(i));
        // The turn is signed, above 0 to the left. A corner without a bend radius, or one that
        // goes straight on, gets no steps and is kept as it is.
        const float turn = arcTangent2(crossOf(in, out), glm::dot(in, out)), radius = outline[i].bend;
        const int steps = radius > 0 ? int(std::ceil(std::abs(turn) / bendStep)) : 0;
        if (steps < 1) {
            edges.push_back({at(i), outline[i].side});
            continue;
        }
        // The arc starts where it touches the incoming side. For a right angle with radius 2 that
        // is 2 * tan(45°) = 2 feet before the corner, so the sides must be long enough for the
        // bends at both ends.
        const Vec2 start = at(i) - in * (radius * tangent(std::abs(turn) / 2));
        const Vec2 middle = start + leftOf(in) * (turn > 0 ? radius : -radius);
        const Side bend = outline[i].side == Side::Open ? Side::Rail : outline[i].side;
        // The points run from 0 to `steps`, one more than the pieces of the arc. The last one
        // begins the straight side after the bend, so it takes the corner's own kind, which may be
        // open although the bend has a rail.
        for (int k = 0; k <= steps; ++k)
            edges.push_back(
                {middle + turned(start - middle, turn * float(k) / float(steps)), k < steps ? bend : outline[i].side});
    }
    auto next = [&](std::size_t i) -> Edge& { return edges[(i + 1) % edges.size()]; };
    for (std::size_t i = 0; i < edges.size(); ++i) edges[i].to = next(i).from;
    for (std::size_t i = 0; i < edges.size(); ++i) {
        const Vec2 here = leftOf(normalized(edges[i].to - edges[i].from)),
                   there = leftOf(normalized(next(i).to - next(i).from));
        // Mitres the joint so that a rail keeps its width round a corner. For (1, 0) and (0, 1)
        // the result is (1, 1), about 1.41 long; on a straight line it is the plain normal. An
        // outline that doubles straight back would divide by 0.
        edges[i].toAside = next(i).fromAside = (here + there) / (1 + glm::dot(here, there));
    }
    return edges;
}

// Cuts the area into strips at the y of each corner. Within a strip there are only trapezoids.
std::vector<Vec2> trianglesInside(const std::vector<std::vector<Vec2>>& loops) {
    constexpr float same = 1e-4f;  // feet
    std::vector<float> levels;
    for (const auto& loop : loops)
        for (Vec2 point : loop) levels.push_back(point.y);
    std::ranges::sort(levels);
    // Drops levels closer than `same` to the last one kept, as they would give strips with next to
    // no height.
    std::erase_if(levels, [last = -INFINITY](float level) mutable {
        if (level - last < same) return true;
        last = level;
        return false;
    });
    std::vector<Vec2> triangles;
    for (std::size_t i = 0; i + 1 < levels.size(); ++i) {
        const float low = levels[i], high = levels[i + 1], between = (low + high) / 2;
        std::vector<std::pair<float, float>> crossings;  // x below and above
        for (const auto& loop : loops)
            for (std::size_t k = 0; k < loop.size(); ++k) {
                const Vec2 a = loop[k], b = loop[(k + 1) % loop.size()];
                // The test is made halfway up the strip, where no corner lies. Level sides drop
                // out here, so the division below never has a zero divisor.
                if ((a.y < between) == (b.y < between)) continue;
                auto xAt = [&](float y) { return a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y); };
                crossings.emplace_back(xAt(low), xAt(high));
            }
        // Sorted by the x halfway up, since two sides that meet at a corner have the same x at
        // that end.
        std::ranges::sort(crossings, {}, [](const auto& one) { return one.first + one.second; });
        // Area lies between the first and second crossing, the third and fourth, and so on. A lane
        // from 0 to 10 with a pool from 4 to 6 has crossings 0, 4, 6 and 10, and so is filled from
        // 0 to 4 and from 6 to 10. Loops must not cross each other, or the pairs would change
        // within a strip.
        for (std::size_t k = 0; k + 1 < crossings.size(); k += 2) {
            const Vec2 a(crossings[k].first, low), b(crossings[k].second, high), c(crossings[k + 1].second, high),
                d(crossings[k + 1].first, low);
            // A strip that narrows to a point at the top or bottom needs one triangle, not two.
            if (c.x - b.x > same) triangles.insert(triangles.end(), {a, b, c});
            if (d.x - a.x > same) triangles.insert(triangles.end(), {a, c, d});
        }
    }
    return triangles;
}

// A middle point and 12 rings of 32 points, 385 in all, each with a normal taken from the height
// function, so that a ball can roll over the flat triangles as over a curve.
HumpNet::HumpNet(const MiniGolfLane::Hump& hump) {
    constexpr int rings = 12;
    constexpr std::uint32_t sides = 32;
    constexpr float beside = 0.02f;
    auto add = [&](Vec2 place) {
        auto slope = [&](Vec2 way) { return hump.heightAt(place + way) - hump.heightAt(place - way); };
        points.push_back({place.x, hump.heightAt(place), place.y});
        // Slopes are measured over 0.02 to either side, hence the 0.04 upwards. On level ground
        // the normal is straight up.
        normals.push_back(normalized(Vec3(-slope({beside, 0}), 2 * beside, -slope({0, beside}))));
    };
    add({hump.x, hump.z});
    for (int ring = 1; ring <= rings; ++ring)
        for (std::uint32_t side = 0; side < sides; ++side)
            add(Vec2(hump.x, hump.z) +
                turned({0, hump.radius * float(ring) / rings}, -2 * pi * float(side) / float(sides)));
    for (std::uint32_t side = 0; side < sides; ++side) {
        const std::uint32_t next = (side + 1) % sides;
        // Point 0 is the middle, and the innermost ring makes a fan round it. Ring 1 starts at
        // index 1, ring 2 at 33.
        corners.insert(corners.end(), {0, 1 + side, 1 + next});
        for (std::uint32_t ring = 1; ring < rings; ++ring) {
            const std::uint32_t in = 1 + (ring - 1) * sides, out = in + sides;
            corners.insert(corners.end(), {in + side, out + side, out + next, in + side, out + next, in + next});
        }
    }
}

void MiniGolfLane::created() {
    addFelt();
    for (const auto& pin : pins)
        if (pin) addCup(node().toLocal(pin->position()));
    addBorder(Side::Rail, "MGWall");
    addBorder(Side::Bank, "MGWallBouncy");
    addBorder(Side::Open, "MGGreen");
    for (const Hump& hump : humps) addHump(hump);
    for (const Bumper& bumper : bumpers) addBumper(bumper);
    for (const Pad& pad : pads) addPad(pad);
    for (const Pool& pool : pools) addPool(pool);
}

void MiniGolfLane::addFelt() {
    // The first loop is the outline; the cups and pools after it become holes through which the
    // ball can drop.
    std::vector<std::vector<Vec2>> loops(1);
    for (const Edge& edge : edges()) loops[0].push_back(edge.from);
    for (const auto& pin : pins) {
        const Vec3 at = pin ? node().toLocal(pin->position()) : Vec3(0);
        if (pin) loops.push_back(cupRim({at.x, at.z}));
    }
    for (const Pool& pool : pools) loops.push_back(pool.corners());
    addMesh(node(), "Felt", GolfGameLayers::LAYER_PLAYABLE_AREA, "MGGreen", levelGround(loops, 0));
}

// A square lawn with the lanes cut out. It asks edges() directly and so does not depend on the
// lanes having built their own shapes. The corners pass through world space, as lanes may be moved
// and turned against the lawn. One height serves the whole mesh, that of the last corner, so all
// lanes must stand equally high over it.
void MiniGolfGround::created() {
    std::vector<std::vector<Vec2>> loops{{{-radius, -radius}, {-radius, radius}, {radius, radius}, {radius, -radius}}};
    float height = 0;
    for (const auto* lane : node().findAllBelow<MiniGolfLane>()) {
        loops.emplace_back();
        for (const auto& edge : lane->edges()) {
            const Vec3 corner =
                node().toLocal(lane->node().toWorld({edge.from.x, -MiniGolfLane::overLawn, edge.from.y}));
            loops.back().push_back({corner.x, corner.z});
            height = corner.y;
        }
    }
    addMesh(node(), "Grass", GolfGameLayers::LAYER_PLAYABLE_AREA, "Fairway", levelGround(loops, height));
}

void MiniGolfLane::addCup(const Vec3& pin) {
    const auto rim = cupRim({pin.x, pin.z});
    Surface wall;
    for (std::size_t i = 0; i < rim.size(); ++i) {
        const Vec2 a = rim[i], b = rim[(i + 1) % rim.size()];
        wall.quad({a.x, -Cup::depth, a.y}, {a.x, 0, a.y}, {b.x, 0, b.y}, {b.x, -Cup::depth, b.y});
    }
    addMesh(node(), "CupSide", GolfGameLayers::LAYER_PLAYABLE_AREA, "CupSide",
            std::make_shared<CollisionMesh>(std::move(wall.points), std::move(wall.corners)));
}

// Rails are on a layer where no camera looks for the ground. Otherwise the camera would jump whenever a ball lies
// beside a rail.
void MiniGolfLane::addBorder(Side side, const char* material) {
    // An open side gets no wall, just a strip level with the felt and a face down to the lawn. It
    // belongs to the playable ground, unlike the rails.
    const float top = side == Side::Open ? 0 : railHeight;
    Surface border;
    auto at = [](Vec2 place, float height) { return Vec3(place.x, height, place.y); };
    for (const Edge& edge : edges()) {
        if (edge.side != side) continue;
        const Vec2 a = edge.from, b = edge.to, c = b + edge.toAside * railWidth, d = a + edge.fromAside * railWidth;
        if (top > 0) border.quad(at(b, -overLawn), at(b, top), at(a, top), at(a, -overLawn));
        border.quad(at(a, top), at(d, top), at(c, top), at(b, top));
        border.quad(at(d, -overLawn), at(d, top), at(c, top), at(c, -overLawn));
    }
    if (border.points.empty()) return;
    addMesh(node(), "Border", top > 0 ? GolfGameLayers::LAYER_TRUNK_PHYSICS : GolfGameLayers::LAYER_PLAYABLE_AREA,
            material, std::make_shared<CollisionMesh>(std::move(border.points), std::move(border.corners)));
}

void MiniGolfLane::addHump(const Hump& hump) {
    HumpNet net(hump);
    addMesh(node(), "Hump", GolfGameLayers::LAYER_PLAYABLE_AREA, "MGGreen",
            std::make_shared<CollisionMesh>(std::move(net.points), std::move(net.corners), std::move(net.normals)));
}

void MiniGolfLane::addBumper(const Bumper& bumper) {
    Node& post = Node::create("Bumper", &node());
    post.layer = GolfGameLayers::trunks();
    post.setLocalPosition({bumper.x, 0, bumper.z});
    auto& collider = post.add<CapsuleCollider>();
    collider.radius = bumper.radius, collider.height = 4, collider.material = "MGBumper";
    // The node was already active when the collider got its values, so they are applied here.
    collider.refresh();
}

// A ball enters it where it touches it. `height` is that of its top over the felt.
static Node& addTrigger(Node& lane, const char* name, std::string_view material, const Vec3& size, float height) {
    Node& node = Node::create(name, &lane);
    node.setActive(false);
    auto& box = node.add<BoxCollider>();
    // The centre follows from the top: a pad 0.2 high with its top at 0.1 is centred at 0 and
    // reaches from -0.1 to 0.1.
    box.center = {0, height - size.y / 2, 0}, box.size = size;
    box.trigger = true, box.material = material;
    // Still inactive, so the caller can place it and add parts before switching it on.
    return node;
}

// It works once a shot. After a time it would depend on how long the device takes to work the shot out.
void MiniGolfLane::addPad(const Pad& pad) {
    Node& node = addTrigger(this->node(), "Pad", MiniGolfBoost::material, {Pad::width, 0.2f, Pad::length}, 0.1f);
    node.setLocalPosition({pad.x, 0, pad.z});
    // For a pad with a fixed direction, the turn also sets where it pushes, since the force
    // follows the node's forward axis.
    node.setLocalRotation(rotation(pad.turn, up));
    auto& boost = node.add<MiniGolfBoost>();
    boost.boostPower = pad.power;
    if (pad.isForAnyWay) boost.boostType = MiniGolfBoost::BoostType::KeepVelocityDirection;
    boost.cooldown = -1;
    node.setActive(true);
}

// The top of the water lies Pool::depth below the felt, so a ball has to drop through the hole in
// the felt before it counts as in the water.
void MiniGolfLane::addPool(const Pool& pool) {
    Node& node = addTrigger(this->node(), "Pool", "Water", {pool.width, 1, pool.length}, -Pool::depth);
    node.setLocalPosition({pool.x, 0, pool.z});
    node.setActive(true);
}

}
