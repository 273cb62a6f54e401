/*
 * Answers geometric questions about a closed outline: whether it holds a point, where a path
 * crosses it, which of its points is nearest and where its middle runs. Edges are walked in point
 * order, with the last joined to the first. The containment test relies on the stored box, so
 * ResetBoundingBox must run after the points change; the crossing and distance methods read the
 * points alone.
 */
#include "physics/ground/Boundary.h"

namespace Game {

static const ComponentClass<Boundary> boundaryClass("Boundary");

void Boundary::describe(Fields<Boundary>& f) {
    f("vertexData", &Boundary::VertexData);
    f("minX", &Boundary::minX);
    f("maxX", &Boundary::maxX);
    f("minY", &Boundary::minY);
    f("maxY", &Boundary::maxY);
}

void Boundary::ResetBoundingBox() {
    // Starting from reversed extremes lets the first point set all four sides. An empty outline
    // keeps the reversed box, which holds no point.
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
        // Counts the edges crossed on the way to the right; an odd number means inside. In the
        // square from (0, 0) to (4, 4), point (1, 1) passes only the edge at x = 4.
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
    // Parallel segments have no single crossing, even when they overlap, and would divide by zero.
    if (std::abs(den) <= std::numeric_limits<float>::denorm_min()) return std::nullopt;
    float u = (d.y * (p3.x - p1.x) - d.x * (p3.y - p1.y)) / den;
    float t = ((p3.x - p1.x) * e.y - (p3.y - p1.y) * e.x) / den;
    if (!(u >= 0 && u <= 1 && t >= 0 && t <= 1)) return std::nullopt;
    return p1 + t * d;
}

std::optional<Vec2> Boundary::findCrossing(const Vec2& outPoly, const Vec2& inPoly) const {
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
        // Leaving out the ends lets GetCenterline start at a point of the outline without finding
        // that same point again.
        if (point && glm::length(*point - outPoly) > nearEnd && glm::length(*point - inPoly) > nearEnd) return point;
    }
    return std::nullopt;
}

float Boundary::CalculateDistanceToSegment(const Vec2& point, const Vec2& seg0, const Vec2& seg1, Vec2& pointOnSeg) {
    Vec2 v = point - seg0, s = seg1 - seg0;
    float along = glm::dot(v, s);
    // A point behind seg0 takes seg0 itself, and so does an edge of no length, which could not be
    // divided by below.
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
    return std::abs(Cross2D(v, s)) / length;
}

Vec2 Boundary::GetNearestBoundaryPoint(const Vec2& point) const {
    Vec2 nearest;
    float smallest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < VertexData.size(); ++i) {
        Vec2 onEdge;
        float distance =
            CalculateDistanceToSegment(point, VertexData[i], VertexData[(i + 1) % VertexData.size()], onEdge);
        if (distance < smallest) smallest = distance, nearest = onEdge;
    }
    return nearest;
}

std::vector<Vec2> Boundary::GetCenterline() const {
    constexpr Vec2 chord{1000, 0};  // feet to the right, else to the left
    std::vector<Vec2> middles;
    for (const Vec2& v : VertexData) {
        // A chord from (0, 5) that meets the far side at (40, 5) gives the middle (20, 5).
        auto other = GetIntersectionPt(v, v + chord);
        if (!other) other = GetIntersectionPt(v, v - chord);
        if (other) middles.push_back((v + *other) * 0.5f);
    }
    std::stable_sort(middles.begin(), middles.end(), [](const Vec2& a, const Vec2& b) { return a.y < b.y; });
    std::vector<Vec2> line;
    for (const Vec2& middle : middles)
        if (std::find(line.begin(), line.end(), middle) == line.end()) line.push_back(middle);
    return line;
}

}
