/*
 * Keeps a hole's outlines and uses them to tell what is out of play and to move points off or
 * across a boundary. World positions are flattened to (x, z), tested against the outlines, and
 * come back as flat points without a height. Relocation builds on the first crossing found along a
 * path, then shifts it by a given distance. An outer or camera outline that is not set yields a
 * fallback, either (0, 0), the given position or an empty list.
 */
#include "physics/ground/BoundaryManager.h"

namespace Game {

static const ComponentClass<Boundary> boundaryClass("Boundary");
static const ComponentClass<BoundaryManager> boundaryManagerClass("BoundaryManager");

void Boundary::ResetBoundingBox() {
    minX = minY = std::numeric_limits<float>::max();
    maxX = maxY = -std::numeric_limits<float>::max();
    for (const Vec2& v : VertexData) {
        minX = std::min(minX, v.x), maxX = std::max(maxX, v.x);
        minY = std::min(minY, v.y), maxY = std::max(maxY, v.y);
    }
}

bool Boundary::IsPointInPolygon(const Vec2& point) const {
    if (IsOutsideBoundingBox(point) || VertexData.empty()) return false;
    bool isInside = false;
    const Vec2* previous = &VertexData.back();
    for (const Vec2& v : VertexData) {
        // Comparing with a strict sign on both ends counts a corner shared by two edges once, and
        // skips level edges, so the division never meets a zero height. A point on the left side
        // of an upright square counts as inside, one on the right side as outside.
        if ((point.y < previous->y) != (point.y < v.y) &&
            point.x < v.x + (point.y - v.y) * (previous->x - v.x) / (previous->y - v.y))
            isInside = !isInside;
        previous = &v;
    }
    return isInside;
}

std::optional<Vec2> Boundary::GetSegmentsIntersectionPoint(const Vec2& p1, const Vec2& p2, const Vec2& p3,
                                                           const Vec2& p4) {
    Vec2 d = p2 - p1, e = p4 - p3;
    float den = Cross2D(d, e);
    if (std::abs(den) <= std::numeric_limits<float>::denorm_min()) return std::nullopt;
    float u = (d.y * (p3.x - p1.x) - d.x * (p3.y - p1.y)) / den;
    // Here t runs along the first segment and u along the second. From (0, 0) to (4, 0) against
    // (1, -1) to (1, 3), den is 16 and both are 0.25, so they meet at (1, 0).
    float t = ((p3.x - p1.x) * e.y - (p3.y - p1.y) * e.x) / den;
    // Written as a negated test so that a NaN is refused too.
    if (!(u >= 0 && u <= 1 && t >= 0 && t <= 1)) return std::nullopt;
    return p1 + t * d;
}

std::optional<Vec2> Boundary::findCrossing(const Vec2& outPoly, const Vec2& inPoly) const {
    // The first edge in the list wins, not the crossing nearest to outPoly; the two can differ
    // where the path cuts the outline several times.
    for (std::size_t i = 0; i < VertexData.size(); ++i)
        if (auto point =
                GetSegmentsIntersectionPoint(outPoly, inPoly, VertexData[i], VertexData[(i + 1) % VertexData.size()]))
            return point;
    return std::nullopt;
}

std::optional<Vec2> Boundary::GetIntersectionPt(const Vec2& outPoly, const Vec2& inPoly) const {
    constexpr float nearEnd = 1;  // feet
    for (std::size_t i = 0; i < VertexData.size(); ++i) {
        auto point =
            GetSegmentsIntersectionPoint(outPoly, inPoly, VertexData[i], VertexData[(i + 1) % VertexData.size()]);
        if (point && glm::length(*point - outPoly) > nearEnd && glm::length(*point - inPoly) > nearEnd) return point;
    }
    return std::nullopt;
}

float Boundary::CalculateDistanceToSegment(const Vec2& point, const Vec2& seg0, const Vec2& seg1, Vec2& pointOnSeg) {
    Vec2 v = point - seg0, s = seg1 - seg0;
    float along = glm::dot(v, s);
    if (along < 0 || glm::dot(s, s) == 0) {
        pointOnSeg = seg0;
        return glm::length(v);
    }
    if (glm::dot(point - seg1, seg0 - seg1) < 0) {
        pointOnSeg = seg1;
        return glm::length(point - seg1);
    }
    float length = glm::length(s);
    pointOnSeg = seg0 + normalized(s) * (along / length);
    // The cross product is the area spanned with the edge, so dividing by the edge's length leaves
    // the height. For (1, 3) above the edge (0, 0) to (4, 0), that is 12 / 4 = 3, with (1, 0) as
    // the nearest point.
    return std::abs(Cross2D(v, s)) / length;
}

Vec2 Boundary::GetNearestBoundaryPoint(const Vec2& point) const {
    Vec2 nearest;
    float smallest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < VertexData.size(); ++i) {
        Vec2 onEdge;
        float distance =
            CalculateDistanceToSegment(point, VertexData[i], VertexData[(i + 1) % VertexData.size()], onEdge);
        // On equal distances the earlier edge keeps its point.
        if (distance < smallest) smallest = distance, nearest = onEdge;
    }
    return nearest;
}

std::vector<Vec2> Boundary::GetCenterline() const {
    constexpr Vec2 chord{1000, 0};  // feet to the right, else to the left
    std::vector<Vec2> middles;
    for (const Vec2& v : VertexData) {
        auto other = GetIntersectionPt(v, v + chord);
        if (!other) other = GetIntersectionPt(v, v - chord);
        if (other) middles.push_back((v + *other) * 0.5f);
    }
    // Points on both sides can yield the same middle. The sort runs by y alone, so the pass after
    // it compares whole points and drops exact repeats.
    std::stable_sort(middles.begin(), middles.end(), [](const Vec2& a, const Vec2& b) { return a.y < b.y; });
    std::vector<Vec2> line;
    for (const Vec2& middle : middles)
        if (std::find(line.begin(), line.end(), middle) == line.end()) line.push_back(middle);
    return line;
}

// The outer outline is the one field not marked optional, yet the methods here still check that it
// is set.
void BoundaryManager::describe(Fields<BoundaryManager>& f) {
    f("OuterBoundary", &BoundaryManager::OuterBoundary);
    f.optional("PlayableFairway", &BoundaryManager::PlayableFairway);
    f.optional("cameraBoundary", &BoundaryManager::cameraBoundary);
    f.optional("Hazards", &BoundaryManager::Hazards);
    f.optional("NonPlayableGreens", &BoundaryManager::NonPlayableGreens);
    f.optional("NEAREST_BOUNDARY_POINT_OFFSET", &BoundaryManager::NEAREST_BOUNDARY_POINT_OFFSET);
    f.optional("RenderBounds", &BoundaryManager::RenderBounds);
}

void BoundaryManager::started() {
    // An empty outline would divide by zero below, so the centre is left as it was.
    if (!OuterBoundary || OuterBoundary->VertexData.empty()) return;
    Vec2 sum;
    for (const Vec2& v : OuterBoundary->VertexData) sum += v;
    // The mean of the corners, not of the area: closely spaced corners pull it to their side.
    OuterBoundarCenter = sum / float(OuterBoundary->VertexData.size());
}

// Where outlines overlap, the lowest index wins. Entries that are not set are passed over, and -1
// means that none holds the point.
int BoundaryManager::firstWith(const std::vector<Ref<Boundary>>& outlines, const Vec2& point) {
    for (std::size_t i = 0; i < outlines.size(); ++i)
        if (outlines[i] && outlines[i]->IsPointInPolygon(point)) return int(i);
    return -1;
}

bool BoundaryManager::isPointInHazard(const Vec3& pos, Boundary** hazard) const {
    // The out parameter may be null; otherwise it is written in both cases, and cleared when no
    // hazard holds the point.
    int index = CheckPointInHazard(pos);
    if (hazard) *hazard = index < 0 ? nullptr : Hazards[std::size_t(index)].get();
    return index >= 0;
}

int BoundaryManager::NearestHazard(const Vec3& pos) const {
    int nearest = -1;
    float least = INFINITY;
    for (std::size_t i = 0; i < Hazards.size(); ++i) {
        if (!Hazards[i] || Hazards[i]->VertexData.empty()) continue;
        // Measured to the outline, so a point deep inside a large hazard can be nearer to another
        // one.
        const float distance = glm::distance(Hazards[i]->GetNearestBoundaryPoint(flat(pos)), flat(pos));
        if (distance < least) least = distance, nearest = int(i);
    }
    return nearest;
}

Vec2 BoundaryManager::GetBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly,
                                                   const Boundary& boundary) const {
    // A result of (0, 0) can also mean that nothing was crossed. The relocate methods ask
    // findCrossing instead, to tell the two apart.
    return boundary.GetIntersectionPoint(flat(outPoly), flat(inPoly));
}
Vec2 BoundaryManager::GetOuterBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly) const {
    return OuterBoundary ? GetBoundaryIntersectionPoint(outPoly, inPoly, *OuterBoundary) : Vec2();
}
Vec2 BoundaryManager::GetCameraBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly) const {
    return cameraBoundary ? GetBoundaryIntersectionPoint(outPoly, inPoly, *cameraBoundary) : Vec2();
}

Vec2 BoundaryManager::GetOuterBoundaryRelocatePoint(const Vec3& outPoly, const Vec3& inPoly,
                                                    float point2BoundaryDist) const {
    auto crossing = OuterBoundary ? OuterBoundary->findCrossing(flat(outPoly), flat(inPoly)) : std::nullopt;
    if (!crossing) return flat(outPoly);
    // Moves on from the crossing towards inPoly. Going from (0, 0) to (10, 0) with a crossing at
    // (4, 0) and a distance of 2, the result is (6, 0).
    return *crossing + normalized(flat(inPoly) - flat(outPoly)) * point2BoundaryDist;
}

Vec2 BoundaryManager::GetBoundaryRelocatePoint(const Vec3& outPoly, const Vec3& inPoly, const Boundary& boundary,
                                               float distToBoundary) const {
    auto crossing = boundary.findCrossing(flat(outPoly), flat(inPoly));
    if (!crossing) return flat(outPoly);
    // Moves the opposite way, back towards outPoly: the same numbers give (2, 0).
    return *crossing + normalized(flat(outPoly) - flat(inPoly)) * distToBoundary;
}

// The hazard or green around a point that is out of play, or none.
static const Boundary* outOfPlayAt(const BoundaryManager& hole, const Vec2& point) {
    // Hazards are asked before greens, so a point in both is moved off the hazard.
    if (const int hazard = hole.CheckPointInHazard(point); hazard >= 0) return hole.Hazards[std::size_t(hazard)].get();
    const int green = hole.CheckPointInNonplayableGreen(point);
    return green >= 0 ? hole.NonPlayableGreens[std::size_t(green)].get() : nullptr;
}

Vec2 BoundaryManager::GetValidBallRelocatePoint(const Vec3& startPos, const Vec3& stopPos,
                                                const Boundary& boundary) const {
    // Backs off from the boundary towards the start, then from each hazard or green it lands in.
    // With an offset of 5 and a boundary 80 feet along the path, the first try is at 75; if a
    // hazard spans 60 to 78, the next is at 55.
    Vec2 point = GetBoundaryRelocatePoint(startPos, stopPos, boundary, BALL_RELOCATE_DIST_TO_BOUNDARY);
    for (int i = 0; i < BALL_RELOCATE_RETRY_COUNT; ++i) {
        const Boundary* around = outOfPlayAt(*this, point);
        if (!around) return point;
        // The path now ends at the rejected point, so each retry looks only at the stretch between
        // the start and there. If it crosses nothing, the start itself is tried next.
        point = GetBoundaryRelocatePoint(startPos, {point.x, 0, point.y}, *around, BALL_RELOCATE_DIST_TO_BOUNDARY);
    }
    // With the retries used up, the ball goes back to where it was played from, without a check of
    // that place.
    return flat(startPos);
}

Vec2 BoundaryManager::GetNearestBoundaryPoint(const Vec3& pos, const Boundary& boundary,
                                              float point2BoundaryDist) const {
    Vec2 nearest = boundary.GetNearestBoundaryPoint(flat(pos));
    // Steps past the outline, away from pos. From (0, 0) with the nearest point at (3, 0) and a
    // distance of 2, it gives (5, 0), so a position outside is brought in, and one inside is put
    // out.
    return nearest + normalized(nearest - flat(pos)) * point2BoundaryDist;
}
Vec2 BoundaryManager::GetOuterBoundNearestPoint(const Vec3& pos, float dist) const {
    return OuterBoundary ? GetNearestBoundaryPoint(pos, *OuterBoundary, dist) : flat(pos);
}
Vec2 BoundaryManager::GetCameraBoundaryNearestPoint(const Vec3& pos, float dist) const {
    return cameraBoundary ? GetNearestBoundaryPoint(pos, *cameraBoundary, dist) : flat(pos);
}

std::vector<Vec2> BoundaryManager::GetOuterBoundaryCenterline() const {
    return OuterBoundary ? OuterBoundary->GetCenterline() : std::vector<Vec2>();
}

}
