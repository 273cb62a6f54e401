#pragma once
#include "engine/math/Vector.h"

// The exact meetings of a moving sphere with triangles and capsules. All points are relative to where the sphere
// starts, which keeps them small and floats exact to about a millionth of a foot.
namespace engine {

struct Touch {
    float distance;  // along the way
    Vec3 point;      // touched
    Vec3 normal;     // from there towards the sphere
};

using Corners = Vec3[3];

Vec3 closestOnTriangle(const Vec3& point, const Corners& corners);
Vec3 closestOnSegment(const Vec3& point, const Vec3& from, const Vec3& to);

// Where a sphere that sets out from 0 first meets the triangle, from either side, within `reach`. One that touches it
// already meets it at distance 0, unless it moves away: a resting ball does not stick.
// `normal` is the triangle's own, of length 1, or 0 for one without a surface.
bool sweepTriangle(const Corners& corners, const Vec3& normal, const Vec3& direction, float radius, float reach,
                   Touch& touch);
// The same for all points within `radius` of a segment.
bool sweepSegment(const Vec3& from, const Vec3& to, const Vec3& direction, float radius, float reach, Touch& touch);

// A ray from 0 against a triangle, from either side. No ray slips through between two triangles that share an edge.
// `weights`: how much each corner counts at the point that is hit.
bool rayTriangle(const Corners& corners, const Vec3& direction, float reach, float& distance, Vec3& weights);

}
