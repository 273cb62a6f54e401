/*
 * Builds the collision triangles of a cup from a ring of corners around the middle of the lid.
 * wall joins the ring to a copy that lies depth lower, with two triangles to a side, and floor
 * fans out from the middle of that lower ring. Both take their corners from rim, so their edges
 * meet.
 */
#include "physics/simulation/CupMesh.h"

#include "engine/math/Functions.h"

namespace Game {

Vec3 CupMesh::rim(int corner) {
    float angle = 2 * pi * float(corner % sides) / sides;
    return {cosine(angle) * radius, 0, sine(angle) * radius};
}

std::shared_ptr<const CollisionMesh> CupMesh::wall(const Vec3& lid) {
    std::vector<Vec3> points;
    std::vector<std::uint32_t> corners;
    for (std::uint32_t i = 0; i < sides; ++i) {
        points.push_back(lid + rim(int(i)));
        points.push_back(lid + rim(int(i)) - up * depth);
        // The last side closes the ring: for i = 23, top is 46 and next is 0.
        std::uint32_t top = i * 2, next = (i + 1) % sides * 2;
        corners.insert(corners.end(), {top, top + 1, next, next, top + 1, next + 1});
    }
    return std::make_shared<CollisionMesh>(std::move(points), std::move(corners));
}

std::shared_ptr<const CollisionMesh> CupMesh::floor(const Vec3& lid) {
    std::vector<Vec3> points{lid - up * depth};
    std::vector<std::uint32_t> corners;
    for (std::uint32_t i = 0; i < sides; ++i) {
        points.push_back(lid + rim(int(i)) - up * depth);
        corners.insert(corners.end(), {0, (i + 1) % sides + 1, i + 1});
    }
    return std::make_shared<CollisionMesh>(std::move(points), std::move(corners));
}

}
