#pragma once
#include <optional>
#include <vector>

#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// A closed outline on the ground, seen from above: its points are the (x, z) of the world.
class Boundary : public Component {
public:
    Boundary() = default;
    explicit Boundary(std::vector<Vec2> vertexData) : VertexData(std::move(vertexData)) {}

    std::vector<Vec2> VertexData;  // the last connects back to the first
    // The box around them, stored with the course. Until it has been computed, the outline contains no point.
    float minX = std::numeric_limits<float>::max(), maxX = -std::numeric_limits<float>::max();
    float minY = std::numeric_limits<float>::max(), maxY = -std::numeric_limits<float>::max();

    void ResetBoundingBox();
    bool IsOutsideBoundingBox(const Vec2& point) const {
        return point.x < minX || point.x > maxX || point.y < minY || point.y > maxY;
    }
    bool IsPointInPolygon(const Vec2& point) const;

    // Where the way from one point to another crosses the outline: the first edge in the order of the points.
    std::optional<Vec2> findCrossing(const Vec2& outPoly, const Vec2& inPoly) const;
    // The same, but (0, 0) when they do not cross. To tell that from a crossing, ask findCrossing.
    Vec2 GetIntersectionPoint(const Vec2& outPoly, const Vec2& inPoly) const {
        return findCrossing(outPoly, inPoly).value_or(Vec2());
    }
    // The same without crossings within a foot of either end.
    std::optional<Vec2> GetIntersectionPt(const Vec2& outPoly, const Vec2& inPoly) const;
    Vec2 GetNearestBoundaryPoint(const Vec2& point) const;
    // The middles of the chords along x through each point, by their y.
    std::vector<Vec2> GetCenterline() const;

    static std::optional<Vec2> GetSegmentsIntersectionPoint(const Vec2& p1, const Vec2& p2, const Vec2& p3,
                                                            const Vec2& p4);
    static float CalculateDistanceToSegment(const Vec2& point, const Vec2& seg0, const Vec2& seg1, Vec2& pointOnSeg);
    static float Cross2D(const Vec2& a, const Vec2& b) { return a.x * b.y - a.y * b.x; }

    static void describe(auto& f) {
        f("vertexData", &Boundary::VertexData);
        f("minX", &Boundary::minX);
        f("maxX", &Boundary::maxX);
        f("minY", &Boundary::minY);
        f("maxY", &Boundary::maxY);
    }
};

// Answers where a place lies on the hole: in bounds, in a hazard, on a green that is not in play. Callers pass places
// in the world, of which only x and z count; answers are points (x, z).
class BoundaryManager : public Component {
public:
    static constexpr int BALL_RELOCATE_RETRY_COUNT = 3;
    static constexpr float BALL_RELOCATE_DIST_TO_BOUNDARY = 5;  // feet

    Ref<Boundary> OuterBoundary;    // the limit of play
    Ref<Boundary> PlayableFairway;  // what belongs to this hole; may be missing
    Ref<Boundary> cameraBoundary;   // may be missing
    std::vector<Ref<Boundary>> Hazards, NonPlayableGreens;
    float NEAREST_BOUNDARY_POINT_OFFSET = 20;  // kept with the hole
    bool RenderBounds = false;                 // for the class that draws the course
    Vec2 OuterBoundarCenter;                   // the mean of the outer boundary's points

    bool IsOutOfBound(const Vec3& pos) const { return !OuterBoundary || !OuterBoundary->IsPointInPolygon(flat(pos)); }
    bool IsOutsideOutermostBoundingBox(const Vec3& pos) const {
        return OuterBoundary && OuterBoundary->IsOutsideBoundingBox(flat(pos));
    }
    bool isOutOfCameraBound(const Vec3& pos) const {
        return cameraBoundary && !cameraBoundary->IsPointInPolygon(flat(pos));
    }
    bool IsOutOfCurrentHole(const Vec3& pos) const {
        return PlayableFairway && !PlayableFairway->IsPointInPolygon(flat(pos));
    }

    // The first one that contains the point, or -1.
    int CheckPointInHazard(const Vec3& pos) const { return CheckPointInHazard(flat(pos)); }
    int CheckPointInHazard(const Vec2& pos) const { return firstWith(Hazards, pos); }
    int CheckPointInNonplayableGreen(const Vec3& pos) const { return CheckPointInNonplayableGreen(flat(pos)); }
    int CheckPointInNonplayableGreen(const Vec2& pos) const { return firstWith(NonPlayableGreens, pos); }
    bool isPointInHazard(const Vec3& pos, Boundary** hazard = nullptr) const;
    int NearestHazard(const Vec3& pos) const;  // by its outline; -1 for a hole without any

    // (0, 0) where the two places have no outline between them.
    Vec2 GetOuterBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly) const;
    Vec2 GetCameraBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly) const;
    Vec2 GetBoundaryIntersectionPoint(const Vec3& outPoly, const Vec3& inPoly, const Boundary& boundary) const;

    // The crossing of the outer boundary, moved towards inPoly; outPoly itself when nothing is crossed.
    Vec2 GetOuterBoundaryRelocatePoint(const Vec3& outPoly, const Vec3& inPoly, float point2BoundaryDist) const;
    // The crossing of the outline, moved back towards outPoly; outPoly itself when nothing is crossed.
    Vec2 GetBoundaryRelocatePoint(const Vec3& outPoly, const Vec3& inPoly, const Boundary& boundary,
                                  float distToBoundary) const;
    // A place in front of the outline that lies in no hazard and on no green out of play; the start when there is none
    // near.
    Vec2 GetValidBallRelocatePoint(const Vec3& startPos, const Vec3& stopPos, const Boundary& boundary) const;

    // The nearest point of the outline, moved further away from the place.
    Vec2 GetNearestBoundaryPoint(const Vec3& pos, const Boundary& boundary, float point2BoundaryDist) const;
    Vec2 GetOuterBoundNearestPoint(const Vec3& pos, float dist) const;
    Vec2 GetCameraBoundaryNearestPoint(const Vec3& pos, float dist) const;

    Vec2 GetOuterBoundaryCenter() const { return OuterBoundarCenter; }
    std::vector<Vec2> GetOuterBoundaryCenterline() const;

    static void describe(Fields<BoundaryManager>& f);

private:
    static Vec2 flat(const Vec3& pos) { return {pos.x, pos.z}; }
    static int firstWith(const std::vector<Ref<Boundary>>& outlines, const Vec2& point);
    void started() override;
};

// What balls and shots ask about the hole being played. A part of the world: the course manager fills it when a hole is
// ready and empties it when the hole goes.
struct CurrentHole {
    Ref<Object> hole;
    Ref<BoundaryManager> boundaryManager;
    std::vector<Vec3> pinPositions;
    Vec3 pinsCenter;
};

}
