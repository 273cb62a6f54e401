#include "physics/ground/BoundaryManager.h"

namespace Game {

static const ComponentClass<BoundaryManager> boundaryManagerClass("BoundaryManager");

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
    if (!OuterBoundary || OuterBoundary->VertexData.empty()) return;
    Vec2 sum;
    for (const Vec2& v : OuterBoundary->VertexData) sum += v;
    OuterBoundarCenter = sum / float(OuterBoundary->VertexData.size());
}

int BoundaryManager::firstWith(const std::vector<Ref<Boundary>>& outlines, const Vec2& point) {
    for (std::size_t i = 0; i < outlines.size(); ++i)
        if (outlines[i] && outlines[i]->IsPointInPolygon(point)) return int(i);
    return -1;
}

bool BoundaryManager::isPointInHazard(const Vec3& pos, Boundary** hazard) const {
    int index = CheckPointInHazard(pos);
    if (hazard) *hazard = index < 0 ? nullptr : Hazards[std::size_t(index)].get();
    return index >= 0;
}

int BoundaryManager::NearestHazard(const Vec3& pos) const {
    int nearest = -1;
    float least = INFINITY;
    for (std::size_t i = 0; i < Hazards.size(); ++i) {
        if (!Hazards[i] || Hazards[i]->VertexData.empty()) continue;
        const float distance = glm::distance(Hazards[i]->GetNearestBoundaryPoint(flat(pos)), flat(pos));
        if (distance < least) least = distance, nearest = int(i);
    }
    return nearest;
}

Vec2 BoundaryManager::GetBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly,
                                                   const Boundary& boundary) const {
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
    return *crossing + normalized(flat(inPoly) - flat(outPoly)) * point2BoundaryDist;
}

Vec2 BoundaryManager::GetBoundaryRelocatePoint(const Vec3& outPoly, const Vec3& inPoly, const Boundary& boundary,
                                               float distToBoundary) const {
    auto crossing = boundary.findCrossing(flat(outPoly), flat(inPoly));
    if (!crossing) return flat(outPoly);
    return *crossing + normalized(flat(outPoly) - flat(inPoly)) * distToBoundary;
}

// The hazard or green around a point that is out of play, or none.
static const Boundary* outOfPlayAt(const BoundaryManager& hole, const Vec2& point) {
    if (const int hazard = hole.CheckPointInHazard(point); hazard >= 0) return hole.Hazards[std::size_t(hazard)].get();
    const int green = hole.CheckPointInNonplayableGreen(point);
    return green >= 0 ? hole.NonPlayableGreens[std::size_t(green)].get() : nullptr;
}

Vec2 BoundaryManager::GetValidBallRelocatePoint(const Vec3& startPos, const Vec3& stopPos,
                                                const Boundary& boundary) const {
    Vec2 point = GetBoundaryRelocatePoint(startPos, stopPos, boundary, BALL_RELOCATE_DIST_TO_BOUNDARY);
    for (int i = 0; i < BALL_RELOCATE_RETRY_COUNT; ++i) {
        const Boundary* around = outOfPlayAt(*this, point);
        if (!around) return point;
        point = GetBoundaryRelocatePoint(startPos, {point.x, 0, point.y}, *around, BALL_RELOCATE_DIST_TO_BOUNDARY);
    }
    return flat(startPos);
}

Vec2 BoundaryManager::GetNearestBoundaryPoint(const Vec3& pos, const Boundary& boundary,
                                              float point2BoundaryDist) const {
    Vec2 nearest = boundary.GetNearestBoundaryPoint(flat(pos));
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
