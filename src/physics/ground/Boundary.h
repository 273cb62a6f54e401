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

    static void describe(Fields<Boundary>& f);
};

}
