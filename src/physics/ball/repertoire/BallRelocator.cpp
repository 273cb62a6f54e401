/*
 * Keeps two lists of points on the ground: places to avoid, taken from nodes on the avoided layers
 * and from sampled hazard outlines, and places worked out from these where a ball may be put. Both
 * are computed ahead, the avoided ones first because the others are built from them. A query then
 * only reads the lists: near an avoided point it answers with the closest relocation point, and on
 * uneven ground it tries further back towards the last launch. Rays cast down into the physics
 * scene decide what is level.
 */
#include "physics/ball/repertoire/BallRelocator.h"

#include <unordered_set>

#include "engine/world/World.h"
#include "physics/ground/Tolerance.h"

namespace Game {

namespace {

// Being squared, it makes places within 0.00001 of a foot count as one.
constexpr float samePlace = 1e-10f;  // squared distance
constexpr float highAbove = 1000;

float squareDistance(const Vec2& a, const Vec2& b) { return glm::dot(a - b, a - b); }

struct Edge {  // without a direction
    Vec2 A, B;
    friend bool operator==(const Edge& a, const Edge& b) {
        auto meet = [](const Vec2& p, const Vec2& q) { return squareDistance(p, q) < samePlace; };
        return (meet(a.A, b.A) && meet(a.B, b.B)) || (meet(a.A, b.B) && meet(a.B, b.A));
    }
};
struct EdgeHash {
    // Both ends are mixed in the same way and XOR ignores their order, so A to B and B to A share
    // a hash, as the == without direction needs.
    std::size_t operator()(const Edge& edge) const {
        std::hash<float> hash;
        return hash(edge.A.x) ^ (hash(edge.A.y) << 2) ^ hash(edge.B.x) ^ (hash(edge.B.y) << 2);
    }
};

// An inactive node ends the walk for its whole subtree, while an active one on another layer is
// passed over and its children are still visited. An obstacle counts as a single point at its
// position, whatever its size.
void addObstacles(const Node& node, LayerMask layers, std::vector<Vec2>& points) {
    if (!node.isActiveInTree()) return;
    if (layers & maskOf(node.layer)) points.push_back(BallRelocator::ToVector2(node.position()));
    for (auto* child : node.children()) addObstacles(*child, layers, points);
}

}

BallRelocator::BallRelocator(World& world, BoundaryManager* boundaries, LayerMask avoidableObjectsLayers,
                             LayerMask terrainRaycastLayers)
    : AvoidableObjectsLayers(avoidableObjectsLayers),
      TerrainRaycastLayers(terrainRaycastLayers),
      world(world),
      boundaries(boundaries) {
    // This runs with the distances as the class declares them. After AvoidanceDistance or a
    // terrain limit is changed, CalculateInitialState has to run again before the stored points
    // follow.
    CalculateInitialState();
}

void BallRelocator::CalculateInitialState() {
    CalculateAvoidancePoints();
    CalculateRelocationPoints();
}

void BallRelocator::CalculateAvoidancePoints() {
    AvoidancePoints.clear();
    for (auto* root : world.roots()) addObstacles(*root, AvoidableObjectsLayers, AvoidancePoints);
    if (!boundaries) return;
    for (auto& hazard : boundaries->Hazards) {
        if (!hazard) continue;
        auto outline = ResampleCurve(hazard->VertexData, AvoidanceDistance);
        AvoidancePoints.insert(AvoidancePoints.end(), outline.begin(), outline.end());
    }
}

// Candidates lie beside the middle of each line between two neighbouring obstacles, and around single ones.
void BallRelocator::CalculateRelocationPoints() {
    RelocationPoints.clear();
    // isSafe reads the boundaries without checking for null, so this return must come before any
    // call to it.
    if (!boundaries) return;
    const float d = AvoidanceDistance;
    std::unordered_set<Edge, EdgeHash> known;
    // Keeps the edges in the order they were found. isSafe turns down candidates close to ones
    // already taken, so the order decides which survive, and a hash set promises none.
    std::vector<Edge> edges;
    auto add = [&](const Vec2& a, const Vec2& b) {
        if (known.insert({a, b}).second) edges.push_back({a, b});
    };
    for (auto& p : AvoidancePoints) {
        for (auto& other : FindPointsInRange(p, 2 * d, AvoidancePoints)) add(p, other);
        // Each pair has p as its middle, so the four pairs give eight candidates around p. With d
        // = 8, the way (8, 0) leads to p + (0, 8.5) and p - (0, 8.5).
        for (auto& way : {Vec2(d, 0), Vec2(0, d), Vec2(d, d), Vec2(d, -d)}) add(p + way, p - way);
    }
    for (auto& edge : edges) {
        if (squareDistance(edge.A, edge.B) < samePlace) continue;
        // The extra half foot takes a candidate out of the avoidance range of the obstacles it
        // came from, as that range includes d itself.
        for (auto& point : PerpendicularPoints(edge.A, edge.B, d + 0.5f))
            if (isSafe(point)) RelocationPoints.push_back(point);
    }
}

// Reads RelocationPoints while CalculateRelocationPoints is still filling it, which thins out the
// candidates. The tests stop at the first failure, so the rays are cast only for points that
// passed the rest. Without an outer boundary no point passes.
bool BallRelocator::isSafe(const Vec2& point) const {
    return !IsNearPoints(point, RelocationPointRejectionDistance, RelocationPoints) &&
           !IsNearPoints(point, AvoidanceDistance, AvoidancePoints) && !IsInHazard(point, boundaries->Hazards) &&
           boundaries->OuterBoundary && boundaries->OuterBoundary->IsPointInPolygon(point) && !IsOnUnevenTerrain(point);
}

std::optional<Vec3> BallRelocator::QueryRelocationPoint(const Vec3& ballPosition,
                                                        const Vec3& lastLaunchPosition) const {
    auto point = QueryRelocationPoint(ToVector2(ballPosition), ToVector2(lastLaunchPosition));
    return point ? std::optional(ToVector3(*point)) : std::nullopt;
}

std::optional<Vec2> BallRelocator::QueryRelocationPoint(const Vec2& ballPosition,
                                                        const Vec2& lastLaunchPosition) const {
    Vec2 flight = normalized(ballPosition - lastLaunchPosition), candidate = ballPosition;
    float back = 0;
    for (std::size_t jump = 0;; ++jump) {
        // Relocation points passed the terrain test when they were computed, so the nearest is
        // returned without another. If there are none, neither is there an answer.
        if (IsNearPoints(candidate, AvoidanceDistance, AvoidancePoints))
            return FindNearestPoint(candidate, RelocationPoints);
        if (jump >= JumpBackDistances.size()) return std::nullopt;
        if (!IsOnUnevenTerrain(candidate)) return candidate;
        // The distances add up: with 3 and 15 the candidates lie 3 and then 18 feet from the ball.
        back += JumpBackDistances[jump];
        candidate = ballPosition - flight * back;
    }
}

bool BallRelocator::IsOnUnevenTerrain(const Vec2& point) const {
    return IsOnUnevenTerrain(world.part<PhysicsScene>(), point, TerrainRadialScanSteps, TerrainScanRadius,
                             TerrainHeightDifferenceLimit, TerrainRaycastLayers);
}

bool BallRelocator::IsOnUnevenTerrain(PhysicsScene& scene, const Vec2& point, unsigned steps, float radius,
                                      float difference, LayerMask layerMask) {
    ColliderHit reference, hit;
    if (!scene.rayCast({point.x + radius, highAbove, point.y}, -up, INFINITY, layerMask, reference)) return true;
    for (unsigned step = 0; step < steps; ++step) {
        // The ring is laid around the reference hit, from highAbove over its height. With 8 steps
        // the turns are 45 degrees, and the one of 180 comes back over the point itself: x + 3 -
        // 3.
        Vec3 offset = rotation(360.0f / float(steps) * float(step), up) * Vec3(radius, highAbove, 0);
        // A miss counts as uneven, so a place whose ring reaches past the ground is turned down.
        if (!scene.rayCast(reference.point + offset, -up, INFINITY, layerMask, hit)) return true;
        if (std::abs(hit.point.y - reference.point.y) >= difference) return true;
    }
    return false;
}

std::vector<Vec2> BallRelocator::FindPointsInRange(const Vec2& point, float range, const std::vector<Vec2>& points) {
    std::vector<Vec2> found;
    for (auto& other : points) {
        float distance = squareDistance(point, other);
        // The lower limit leaves out the point itself, so that CalculateRelocationPoints can ask
        // for the neighbours of a point within its own list. A distance of exactly the range still
        // counts.
        if (distance <= range * range && distance >= samePlace) found.push_back(other);
    }
    return found;
}

std::vector<Vec2> BallRelocator::FindPointsInRange(const Vec2& point, float range, const Quadtree& points) {
    std::vector<Vec2> near;
    // The tree compares rectangles and ignores those that merely touch, so the square is made half
    // a foot wider to keep points at exactly the range. The round test on the centres follows.
    for (auto& item : points.QueryRange(Quadtree::CircleToRect(point, range + 0.5f)))
        near.push_back(item.Bounds.center());
    return FindPointsInRange(point, range, near);
}

bool BallRelocator::IsNearPoints(const Vec2& point, float range, const std::vector<Vec2>& points) {
    return !FindPointsInRange(point, range, points).empty();
}

bool BallRelocator::IsNearPoints(const Vec2& point, float range, const Quadtree& points) {
    return !FindPointsInRange(point, range, points).empty();
}

std::optional<Vec2> BallRelocator::FindNearestPoint(const Vec2& point, const std::vector<Vec2>& points) {
    const Vec2* nearest = nullptr;
    for (auto& other : points)
        if (!nearest || squareDistance(point, other) < squareDistance(point, *nearest)) nearest = &other;
    return nearest ? std::optional(*nearest) : std::nullopt;
}

std::optional<Vec2> BallRelocator::FindNearestPoint(const Vec2& point, const Quadtree& points) {
    auto item = points.NearestNeighbor(point);
    return item ? std::optional(item->Bounds.center()) : std::nullopt;
}

bool BallRelocator::IsInHazard(const Vec2& point, const std::vector<Ref<Boundary>>& hazards) {
    for (auto& hazard : hazards)
        if (hazard && hazard->IsPointInPolygon(point)) return true;
    return false;
}

bool BallRelocator::IsNearOrInHazard(const Vec2& point, float range, const std::vector<Ref<Boundary>>& hazards) {
    // The polygon test is needed beside the distance: deep inside a wide hazard, the nearest edge
    // can be further away than the range.
    for (auto& hazard : hazards)
        if (hazard &&
            (hazard->IsPointInPolygon(point) || glm::distance(hazard->GetNearestBoundaryPoint(point), point) <= range))
            return true;
    return false;
}

// A quarter turn of b - a, as long as the edge: (0, 0) and (4, 0) give (0, 4). Swapping the ends
// flips the sign, which merely swaps the two PerpendicularPoints.
Vec2 BallRelocator::PerpendicularDirection(const Vec2& a, const Vec2& b) { return {a.y - b.y, b.x - a.x}; }

std::array<Vec2, 2> BallRelocator::PerpendicularPoints(const Vec2& a, const Vec2& b, float distance) {
    Vec2 middle = (a + b) * 0.5f, aside = normalized(PerpendicularDirection(a, b)) * distance;
    return {middle + aside, middle - aside};
}

std::vector<Vec2> BallRelocator::ResampleLineSegment(const Vec2& a, const Vec2& b, float stepSize) {
    std::vector<Vec2> points;
    float length = glm::distance(a, b);
    if (length == 0) return points;
    Vec2 direction = (b - a) / length;
    // The step must be above 0. A length of 20 in steps of 8 gives int(2.5) = 2, so points at 0, 8
    // and 16; a length of 16 gives the same three, and the last is b.
    for (int i = 0; i <= int(length / stepSize); ++i) points.push_back(a + direction * (float(i) * stepSize));
    return points;
}

std::vector<Vec2> BallRelocator::ResampleCurve(const std::vector<Vec2>& verts, float stepSize) {
    if (verts.size() < 2) return verts;
    std::vector<Vec2> points;
    auto add = [&](const Vec2& from, const Vec2& to) {
        auto segment = ResampleLineSegment(from, to, stepSize);
        points.insert(points.end(), segment.begin(), segment.end());
    };
    for (std::size_t i = 1; i < verts.size(); ++i) add(verts[i - 1], verts[i]);
    // Two points make a line and not a loop, so the end is added by itself. Longer curves get a
    // last side back to their first corner.
    if (verts.size() == 2)
        points.push_back(verts[1]);
    else
        add(verts.back(), verts.front());
    return points;
}

void BallRelocator::DrawAvoidanceData(DebugShapes& shapes) const {
    // The spheres have the radius that the queries test, so they show the ground that is ruled
    // out.
    for (auto& point : AvoidancePoints)
        shapes.spheres.push_back({ToVector3(point), AvoidanceDistance, Color::rgb(0xffffff)});
}

void BallRelocator::DrawRelocationData(DebugShapes& shapes) const {
    for (auto& point : RelocationPoints) shapes.spheres.push_back({ToVector3(point), 1, Color::rgb(0x00ff00)});
}

void BallRelocator::DrawRelocNearest(DebugShapes& shapes, const Vec2& point) const {
    if (auto nearest = FindNearestPoint(point, RelocationPoints))
        shapes.lines.push_back({ToVector3(point), ToVector3(*nearest), Color::rgb(0xffffff)});
}

}
