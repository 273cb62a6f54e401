#include "engine/physics/CollisionMesh.h"

namespace engine {

namespace {

float square(const Vec3& v) { return glm::dot(v, v); }

// Solves |offset - motion * t| = radius for the first t, in the form that loses no digits when the sphere nearly
// touches already or only grazes. `offset` leads from the sphere to the point, or to a line seen from its end.
bool meet(const Vec3& offset, const Vec3& motion, float radius, float reach, float& distance) {
    float approach = glm::dot(offset, motion), gap = square(offset) - radius * radius;
    float depth = radius * radius * square(motion) - square(glm::cross(offset, motion));
    if (approach <= 0 || depth < 0) return false;  // moves away, or passes by
    distance = gap <= 0 ? 0 : gap / (approach + std::sqrt(depth));
    return distance <= reach;
}

bool sweepPoint(const Vec3& point, const Vec3& direction, float radius, float reach, Touch& touch) {
    float distance;
    if (!meet(point, direction, radius, reach, distance)) return false;
    touch = {distance, point, normalized(direction * distance - point)};
    return true;
}

// A segment that the sphere does not touch yet.
bool sweepEdge(const Vec3& from, const Vec3& to, const Vec3& direction, float radius, float reach, Touch& touch) {
    Vec3 way = to - from;
    float length = square(way);
    if (!(length > 0)) return sweepPoint(from, direction, radius, reach, touch);
    Vec3 offset = from - way * (glm::dot(from, way) / length);
    Vec3 motion = direction - way * (glm::dot(direction, way) / length);
    if (square(offset) > radius * radius) {
        float distance;
        if (!meet(offset, motion, radius, reach, distance)) return false;
        float along = glm::dot(direction * distance - from, way) / length;
        if (along >= 0 && along <= 1) {
            Vec3 point = from + way * along;
            touch = {distance, point, normalized(direction * distance - point)};
            return true;
        }
    }
    Touch end;
    bool touched = sweepPoint(from, direction, radius, reach, touch);
    if (sweepPoint(to, direction, radius, touched ? touch.distance : reach, end)) touch = end, touched = true;
    return touched;
}

// Above 0 on the inner side of an edge; the distance from it times the edge's length.
float inward(const Corners& corners, const Vec3& normal, int edge, const Vec3& point) {
    const Vec3& from = corners[edge];
    return glm::dot(glm::cross(normal, corners[(edge + 1) % 3] - from), point - from);
}

bool inside(const Corners& corners, const Vec3& normal, const Vec3& point) {
    for (int edge = 0; edge < 3; ++edge)
        if (inward(corners, normal, edge, point) < 0) return false;
    return true;
}

// Whether a disc whose middle moves from one point to the other stays on the outer side of an edge.
bool passesBeside(const Corners& corners, const Vec3& normal, const Vec3& from, const Vec3& to, float radiusSquare) {
    for (int edge = 0; edge < 3; ++edge) {
        float nearest = std::max(inward(corners, normal, edge, from), inward(corners, normal, edge, to));
        if (nearest < 0 && nearest * nearest > radiusSquare * square(corners[(edge + 1) % 3] - corners[edge]))
            return true;
    }
    return false;
}

bool startsTouching(const Vec3& closest, const Vec3& direction, const Vec3& otherwise, Touch& touch) {
    Vec3 normal = normalized(-closest);
    if (normal == Vec3(0)) normal = glm::dot(otherwise, direction) > 0 ? -otherwise : otherwise;
    if (glm::dot(direction, normal) >= 0) return false;
    touch = {0, closest, normal};
    return true;
}

}

Vec3 closestOnSegment(const Vec3& point, const Vec3& from, const Vec3& to) {
    Vec3 way = to - from;
    float length = square(way);
    return length > 0 ? from + way * glm::clamp(glm::dot(point - from, way) / length, 0.0f, 1.0f) : from;
}

Vec3 closestOnTriangle(const Vec3& point, const Corners& corners) {
    Vec3 normal = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    float size = square(normal);
    if (size > 0 && inside(corners, normal, point))
        return point - normal * (glm::dot(point - corners[0], normal) / size);
    Vec3 best = closestOnSegment(point, corners[0], corners[1]);
    for (int i = 1; i < 3; ++i) {
        Vec3 other = closestOnSegment(point, corners[i], corners[(i + 1) % 3]);
        if (square(other - point) < square(best - point)) best = other;
    }
    return best;
}

bool sweepSegment(const Vec3& from, const Vec3& to, const Vec3& direction, float radius, float reach, Touch& touch) {
    Vec3 closest = closestOnSegment(Vec3(0), from, to);
    if (square(closest) <= radius * radius) return startsTouching(closest, direction, -direction, touch);
    return sweepEdge(from, to, direction, radius, reach, touch);
}

bool sweepTriangle(const Corners& corners, const Vec3& normal, const Vec3& direction, float radius, float reach,
                   Touch& touch) {
    if (normal != Vec3(0)) {
        float height = -glm::dot(normal, corners[0]);
        Vec3 facing = height < 0 ? -normal : normal;
        height = std::abs(height);
        if (height > radius) {
            float approach = -glm::dot(direction, facing);
            if (approach <= 0) return false;
            float distance = (height - radius) / approach;
            if (distance > reach) return false;
            Vec3 point = direction * distance - facing * radius;
            if (inside(corners, normal, point)) {
                touch = {distance, point, facing};
                return true;
            }
            // From here to its end the sphere cuts a disc out of the plane, never larger than this. On a flat seam it
            // has no size, and the neighbour ends here.
            float depth = std::max(height - approach * reach, 0.0f);
            float disc = (radius * radius - depth * depth) * 1.001f + 1e-9f;
            if (passesBeside(corners, normal, point, direction * reach, disc)) return false;
        } else {
            Vec3 closest = closestOnTriangle(Vec3(0), corners);
            if (square(closest) <= radius * radius) return startsTouching(closest, direction, facing, touch);
        }
    }
    bool touched = false;
    for (int i = 0; i < 3; ++i) {
        Touch edge;
        if (!sweepEdge(corners[i], corners[(i + 1) % 3], direction, radius, touched ? touch.distance : reach, edge))
            continue;
        touch = edge;
        touched = true;
    }
    return touched;
}

bool rayTriangle(const Corners& corners, const Vec3& direction, float reach, float& distance, Vec3& weights) {
    // Seen along the ray the triangle is flat. Both neighbours of an edge compute the same numbers for it, so one has
    // it.
    Vec3 size = glm::abs(direction);
    int z = size.x > size.y ? (size.x > size.z ? 0 : 2) : (size.y > size.z ? 1 : 2), x = (z + 1) % 3, y = (x + 1) % 3;
    float slopeX = direction[x] / direction[z], slopeY = direction[y] / direction[z];
    double flat[3][2];
    for (int i = 0; i < 3; ++i) {
        flat[i][0] = corners[i][x] - slopeX * corners[i][z];
        flat[i][1] = corners[i][y] - slopeY * corners[i][z];
    }
    double part[3];
    for (int i = 0; i < 3; ++i) {
        auto &from = flat[(i + 1) % 3], &to = flat[(i + 2) % 3];
        part[i] = to[0] * from[1] - to[1] * from[0];
    }
    if ((part[0] < 0 || part[1] < 0 || part[2] < 0) && (part[0] > 0 || part[1] > 0 || part[2] > 0)) return false;
    double sum = part[0] + part[1] + part[2];
    if (sum == 0) return false;
    weights = Vec3(part[0] / sum, part[1] / sum, part[2] / sum);
    float depth = weights.x * corners[0][z] + weights.y * corners[1][z] + weights.z * corners[2][z];
    distance = depth / direction[z];
    return distance >= 0 && distance <= reach;
}

}
