#pragma once
#include "engine/math/Vector.h"
#include "engine/physics/BoxTree.h"

namespace engine {

// The exact meetings of a moving sphere with triangles and capsules. All points are relative to where the sphere
// starts, which keeps them small and floats exact to about a millionth of a foot.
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

// Four triangles side by side: one look discards those that a sweep cannot touch.
struct TrianglePacket {
    Float4 corner[3][3];  // [corner][axis]
    Float4 normal[3];     // length 1, or 0 for a triangle without a surface
    BoxTree::Leaf triangle{BoxTree::noItem, BoxTree::noItem, BoxTree::noItem, BoxTree::noItem};

    void set(int place, int number, const Vec3& a, const Vec3& b, const Vec3& c);
    void clear(int place);
    void take(int place, const TrianglePacket& from, int fromPlace);
    int near(const Box& box) const;                    // one bit each
    int ahead(const Sweep& sweep, float reach) const;  // those whose plane the sphere touches on its way
    void cornersFrom(const Vec3& origin, int place, Corners& corners) const {
        for (int i = 0; i < 3; ++i)
            for (int axis = 0; axis < 3; ++axis) corners[i][axis] = corner[i][axis][place] - origin[axis];
    }
};

// Triangles that balls and rays can hit, from both sides. Never changes once made: any number of threads may ask, and
// many colliders may share one. Making it takes some 0.2 ms for each 1000 triangles and may happen on a worker thread.
class CollisionMesh {
public:
    struct Hit {
        float distance;
        int triangle;
        Vec3 point, normal;  // the normal of the triangle or edge itself, towards where the query came from
    };

    // `triangles`: three vertices each. `normals`: one for each vertex, for smooth ground; without them they are made
    // from the triangles. A closed convex mesh is solid for `overlaps`, all others are only a skin. Throws
    // std::invalid_argument when a triangle names a vertex that does not exist or a vertex is no finite point.
    CollisionMesh(std::vector<Vec3> vertices, std::vector<std::uint32_t> triangles, std::vector<Vec3> normals = {},
                  bool isConvex = false);
    static std::shared_ptr<const CollisionMesh> box(const Vec3& centre, const Vec3& size);
    // The same mesh elsewhere.
    std::shared_ptr<const CollisionMesh> placed(const Mat4& place) const;

    // Look for a hit nearer than `hit.distance`, or just as near on a triangle with a smaller number: which one wins
    // never depends on the order of the search. Return whether they found one.
    bool sweep(const Sweep& sweep, Hit& hit) const;
    bool cast(const Sweep& ray, Hit& hit) const;
    bool overlaps(const Vec3& centre, float radius) const;

    const Box& bounds() const { return around; }
    bool isConvex() const { return convex; }
    const std::vector<Vec3>& vertices() const { return points; }
    const std::vector<std::uint32_t>& triangles() const { return indices; }
    // The blend of the corners' normals at a point of the triangle; length 1.
    Vec3 smoothNormal(int triangle, const Vec3& point) const;
    // (B - A) x (C - B), length 1
    Vec3 faceNormal(int triangle) const;

    // Packets with at least one triangle near the box.
    template <class Visit>
    void within(const Box& box, Visit&& visit) const {
        tree.within(box, ~0u, [&](int leaf) { return visit(packets[leaf]), false; });
    }

private:
    void addNormals();

    std::vector<Vec3> points, pointNormals;
    std::vector<std::uint32_t> indices;
    bool convex;
    Box around;
    Vec3 middle;
    BoxTree tree;
    std::vector<TrianglePacket> packets;  // one for each leaf of the tree
};

// Takes the touch when it is nearer, or as near on a triangle with a smaller number.
bool sweepPacket(const TrianglePacket& packet, int places, const Sweep& sweep, CollisionMesh::Hit& hit);

}
