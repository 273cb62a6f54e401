/*
 * Holds triangles in packets of four, one packet for each leaf of a box tree, and tests moving
 * balls, rays and resting balls against them. The constructor checks its input, fills in normals
 * and builds tree and packets; after that the queries only read. A query walks the tree to its
 * leaves, picks places in a packet and works with corners relative to its own start. Sweeps and
 * rays keep the best hit in the caller's Hit, whose distance limits the triangle tests that
 * follow. The last part finds meshes by path in .glb files.
 */
#include "engine/physics/CollisionMesh.h"

#include "engine/files/Content.h"
#include "engine/physics/ColliderComponents.h"
#include "engine/picture/Mesh.h"
#include "engine/world/World.h"

namespace engine {

void TrianglePacket::set(int place, int number, const Vec3& a, const Vec3& b, const Vec3& c) {
    Vec3 flat = glm::cross(b - a, c - a);
    float size = std::sqrt(glm::dot(flat, flat));
    // A triangle without a surface keeps the normal 0. It passes ahead, since height and approach
    // are then 0 too, and sweepTriangle decides.
    if (size > 0) flat /= size;
    for (int axis = 0; axis < 3; ++axis) {
        corner[0][axis][place] = a[axis];
        corner[1][axis][place] = b[axis];
        corner[2][axis][place] = c[axis];
        normal[axis][place] = flat[axis];
    }
    triangle[place] = number;
}

void TrianglePacket::clear(int place) {
    for (int axis = 0; axis < 3; ++axis) {
        for (auto& point : corner) point[axis][place] = INFINITY;  // near nothing
        normal[axis][place] = 0;
    }
    triangle[place] = BoxTree::noItem;
}

// Copies the number along with the corners and the normal, so a hit on the copy still names the
// same triangle of the mesh.
void TrianglePacket::take(int place, const TrianglePacket& from, int fromPlace) {
    for (int axis = 0; axis < 3; ++axis) {
        for (int i = 0; i < 3; ++i) corner[i][axis][place] = from.corner[i][axis][fromPlace];
        normal[axis][place] = from.normal[axis][fromPlace];
    }
    triangle[place] = from.triangle[fromPlace];
}

// height is the distance of the start from each plane, approach how much of it one unit of the way
// uses up. With height 5, approach 1, reach 4 and radius 0.5 the ball's centre is still 1 away at
// the end, more than 0.50051, and the triangle is dropped; with reach 4.6 only 0.4 is left and it
// stays. A ball that moves away counts with its height at the start.
int TrianglePacket::ahead(const Sweep& sweep, float reach) const {
    Float4 height = all(0.0f), approach = all(0.0f);
    for (int axis = 0; axis < 3; ++axis) {
        height += (all(sweep.origin[axis]) - corner[0][axis]) * normal[axis];
        approach -= all(sweep.direction[axis]) * normal[axis];
    }
    // Seen from behind the plane both signs turn. approach goes first, because it needs the sign
    // that height loses on the next line.
    approach = height < 0 ? -approach : approach;
    height = height < 0 ? -height : height;
    return bits(height - larger(approach, all(0.0f)) * reach <= all(sweep.radius * 1.001f + 1e-5f));
}

// Compares the box around each triangle, so a set bit means only that the two may meet; callers
// still test the triangle itself.
int TrianglePacket::near(const Box& box) const {
    Int4 touches = all(-1);
    for (int axis = 0; axis < 3; ++axis) {
        Float4 low = smaller(smaller(corner[0][axis], corner[1][axis]), corner[2][axis]);
        Float4 high = larger(larger(corner[0][axis], corner[1][axis]), corner[2][axis]);
        touches &= (low <= all(box.max[axis])) & (high >= all(box.min[axis]));
    }
    return bits(touches);
}

bool sweepPacket(const TrianglePacket& packet, int places, const Sweep& sweep, CollisionMesh::Hit& hit) {
    bool found = false;
    if (places) places &= packet.ahead(sweep, hit.distance);
    // Takes the lowest set bit each time and then clears it: 0b1010 gives place 1, then place 3,
    // then ends.
    for (; places; places &= places - 1) {
        int place = std::countr_zero(unsigned(places));
        Corners corners;
        packet.cornersFrom(sweep.origin, place, corners);
        Vec3 normal(packet.normal[0][place], packet.normal[1][place], packet.normal[2][place]);
        Touch touch;
        if (!sweepTriangle(corners, normal, sweep.direction, sweep.radius, hit.distance, touch)) continue;
        // Equally near hits go to the smaller triangle number, so the order of packets does not
        // show in the result.
        if (touch.distance == hit.distance && packet.triangle[place] >= hit.triangle) continue;
        hit = {touch.distance, packet.triangle[place], sweep.origin + touch.point, touch.normal};
        found = true;
    }
    return found;
}

CollisionMesh::CollisionMesh(std::vector<Vec3> vertices, std::vector<std::uint32_t> triangles,
                             std::vector<Vec3> normals, bool isConvex)
    : points(std::move(vertices)), pointNormals(std::move(normals)), indices(std::move(triangles)), convex(isConvex) {
    // One infinite or undefined coordinate makes the whole sum so, which lets a single test cover
    // all three.
    for (auto& point : points)
        if (!std::isfinite(point.x + point.y + point.z))
            throw std::invalid_argument("a vertex of a collision mesh is no point");
    for (auto index : indices)
        if (index >= points.size())
            throw std::invalid_argument("a triangle of a collision mesh names a missing vertex");
    // Has to come before addNormals, which reads the indices three at a time.
    if (indices.size() % 3) throw std::invalid_argument("a triangle of a collision mesh lacks a corner");
    // Given normals whose count does not match the vertices are replaced as well.
    if (pointNormals.size() != points.size()) addNormals();

    std::vector<Box> boxes(indices.size() / 3);
    for (std::size_t i = 0; i < indices.size(); ++i) boxes[i / 3].add(points[indices[i]]);
    for (auto& box : boxes) around.add(box);
    for (auto& point : points) middle += point / float(points.size());
    tree = BoxTree(boxes);
    // Packets follow the order of the leaves, so the leaf number that the tree hands to a query is
    // also the index of its packet.
    packets.reserve(tree.leaves().size());
    for (auto& leaf : tree.leaves()) {
        TrianglePacket& packet = packets.emplace_back();
        for (int place = 0; place < 4; ++place) {
            if (leaf[place] == BoxTree::noItem) {
                packet.clear(place);
                continue;
            }
            const std::uint32_t* corner = &indices[std::size_t(leaf[place]) * 3];
            packet.set(place, leaf[place], points[corner[0]], points[corner[1]], points[corner[2]]);
        }
    }
}

void CollisionMesh::addNormals() {
    pointNormals.assign(points.size(), Vec3(0));
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        const Vec3 &a = points[indices[i]], &b = points[indices[i + 1]], &c = points[indices[i + 2]];
        Vec3 weighted = glm::cross(b - a, c - a);  // a large triangle counts more
        for (int corner = 0; corner < 3; ++corner) pointNormals[indices[i + corner]] += weighted;
    }
    for (auto& normal : pointNormals) {
        float length = std::sqrt(glm::dot(normal, normal));
        // Vertices that no triangle uses, or whose triangles cancel each other out, have no
        // direction of their own and get up.
        normal = length > 0 ? normal / length : up;
    }
}

std::shared_ptr<const CollisionMesh> CollisionMesh::box(const Vec3& centre, const Vec3& size) {
    std::vector<Vec3> vertices;
    // The bits of i choose the side on x, y and z: 5 is 101 in binary, so with centre 0 and size 2
    // it becomes (1, -1, 1).
    for (int i = 0; i < 8; ++i) vertices.push_back(centre + size * (Vec3(i & 1, i >> 1 & 1, i >> 2) - 0.5f));
    // For a positive size the corners of each triangle run so that (B - A) x (C - A) points
    // outwards, and so do the normals that the constructor makes from them.
    return std::make_shared<CollisionMesh>(
        std::move(vertices), std::vector<std::uint32_t>{0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                                                        2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5},
        std::vector<Vec3>(), true);
}

std::shared_ptr<const CollisionMesh> CollisionMesh::placed(const Mat4& place) const {
    // Normals need the inverse transpose to stay upright on the surface when the scale is uneven.
    // Stretched by 2 along x, the slope (1, -1, 0) becomes (2, -1, 0) and its normal (1, 1, 0)
    // becomes (0.5, 1, 0), still at a right angle.
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    std::vector<Vec3> moved, turned;
    for (auto& point : points) moved.push_back(Vec3(place * Vec4(point, 1)));
    for (auto& normal : pointNormals) turned.push_back(normalized(turn * normal));
    return std::make_shared<CollisionMesh>(std::move(moved), indices, std::move(turned), convex);
}

bool CollisionMesh::sweep(const Sweep& sweep, Hit& hit) const {
    bool found = false;
    // Covers only the part of the way that can still bring a better hit; the small margin makes up
    // for rounding.
    Box way = sweep.box(std::min(sweep.length, hit.distance)).grown(1e-4f);
    tree.along(sweep, ~0u, hit.distance,
               [&](int leaf) { found |= sweepPacket(packets[leaf], packets[leaf].near(way), sweep, hit); });
    return found;
}

bool CollisionMesh::cast(const Sweep& ray, Hit& hit) const {
    bool found = false;
    tree.along(ray, ~0u, hit.distance, [&](int leaf) {
        const TrianglePacket& packet = packets[leaf];
        // The first empty place ends the loop, so a leaf has to hold its triangles in front.
        for (int place = 0; place < 4 && packet.triangle[place] != BoxTree::noItem; ++place) {
            Corners corners;
            packet.cornersFrom(ray.origin, place, corners);
            float distance;
            Vec3 weights;
            if (!rayTriangle(corners, ray.direction, hit.distance, distance, weights)) continue;
            int triangle = packet.triangle[place];
            if (distance == hit.distance && triangle >= hit.triangle) continue;
            Vec3 normal = faceNormal(triangle);
            if (glm::dot(normal, ray.direction) > 0) normal = -normal;
            const std::uint32_t* corner = &indices[std::size_t(triangle) * 3];
            // Blended from the corners instead of stepped along the ray, so the point stays close
            // to the triangle however long the ray is.
            Vec3 point = points[corner[0]] * weights.x + points[corner[1]] * weights.y + points[corner[2]] * weights.z;
            hit = {distance, triangle, point, normal};
            found = true;
        }
    });
    return found;
}

bool CollisionMesh::overlaps(const Vec3& centre, float radius) const {
    Box box = Box{centre, centre}.grown(radius);
    if (!box.overlaps(around)) return false;
    bool touches = tree.within(box, ~0u, [&](int leaf) {
        const TrianglePacket& packet = packets[leaf];
        for (int near = packet.near(box); near; near &= near - 1) {
            Corners corners;
            packet.cornersFrom(centre, std::countr_zero(unsigned(near)), corners);
            Vec3 closest = closestOnTriangle(Vec3(0), corners);
            if (glm::dot(closest, closest) <= radius * radius) return true;
        }
        return false;
    });
    // For a mere skin the faces are all there is. A ball wholly inside a solid touches no face and
    // needs the test that follows.
    if (touches || !convex) return touches;
    // Inside a convex body the point lies on the same side of every face.
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        const Vec3& a = points[indices[i]];
        Vec3 normal = glm::cross(points[indices[i + 1]] - a, points[indices[i + 2]] - a);
        // A negative product means that centre and middle lie on opposite sides of this face. A
        // face without a surface gives 0 and rules out nothing.
        if (glm::dot(normal, middle - a) * glm::dot(normal, centre - a) < 0) return false;
    }
    return true;
}

// At corner A the vector a is 0, so the weights of B and C vanish and A's normal comes out alone.
// A point slightly outside the triangle would give a negative weight, which is cut to 0.
Vec3 CollisionMesh::smoothNormal(int triangle, const Vec3& point) const {
    const std::uint32_t* corner = &indices[std::size_t(triangle) * 3];
    Vec3 a = points[corner[0]] - point, b = points[corner[1]] - point, c = points[corner[2]] - point;
    Vec3 face = glm::cross(b - a, c - a);
    // Each corner counts as much as the part of the triangle opposite to it.
    Vec3 weights = glm::max(
        Vec3(glm::dot(face, glm::cross(b, c)), glm::dot(face, glm::cross(c, a)), glm::dot(face, glm::cross(a, b))),
        0.0f);
    return normalized((pointNormals[corner[0]] * weights.x + pointNormals[corner[1]] * weights.y +
                       pointNormals[corner[2]] * weights.z) /
                      std::max(weights.x + weights.y + weights.z, 1e-30f));
}

// Using C - B in place of C - A gives the same product, as the two differ by B - A. A triangle
// without a surface gives 0, so callers can't count on length 1 there.
Vec3 CollisionMesh::faceNormal(int triangle) const {
    const std::uint32_t* corner = &indices[std::size_t(triangle) * 3];
    const Vec3 &a = points[corner[0]], &b = points[corner[1]], &c = points[corner[2]];
    Vec3 normal = glm::cross(b - a, c - b);
    float length = std::sqrt(glm::dot(normal, normal));
    return length > 0 ? normal / length : Vec3(0);
}

namespace {

// The meshes of the file read last: a hole takes a dozen colliders from one.
struct LastMeshFile {
    std::string path;
    std::vector<Mesh> meshes;
};

// The result points into the one shared entry. Opening another file or running the posted job ends
// its contents, so callers must use it at once.
const std::vector<Mesh>* openMeshFile(World& world, const std::string& path) {
    auto& last = world.part<LastMeshFile>();
    if (last.path == path) return &last.meshes;
    auto data = world.part<Content>().read("meshes/" + path + ".glb");
    if (!data) return nullptr;
    last = {path, readMeshes(*data)};
    world.post([&last] { last = {}; });
    return &last.meshes;
}

}

// "flag/pole" is the one mesh of flag/pole.glb, or the mesh "pole" of flag.glb.
CollisionMeshes::CollisionMeshes(World& world) {
    // For "flag/pole" this tries flag/pole.glb first. Only if that can't be read does it open
    // flag.glb and look for a mesh named "pole"; if several have that name, the last one counts.
    load = [&world](const std::string& path, bool isConvex) -> std::shared_ptr<const CollisionMesh> {
        const Mesh* found = nullptr;
        if (const auto* meshes = openMeshFile(world, path)) {
            if (!meshes->empty()) found = &meshes->front();
        } else if (const auto slash = path.rfind('/'); slash != std::string::npos) {
            const std::string name = path.substr(slash + 1);
            if (const auto* file = openMeshFile(world, path.substr(0, slash)))
                for (const Mesh& mesh : *file)
                    if (mesh.name == name) found = &mesh;
        }
        if (!found) return nullptr;
        // The vectors are copied, so the new mesh does not depend on the file entry.
        return std::make_shared<CollisionMesh>(found->points, found->corners, found->normals, isConvex);
    };
}

}
