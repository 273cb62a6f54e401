#include "engine/picture/Mesh.h"

namespace engine {

void Mesh::measure() {
    low = high = points.empty() ? Vec3(0) : points[0];
    for (const Vec3& point : points) low = glm::min(low, point), high = glm::max(high, point);
}

void Mesh::makeNormals() {
    normals.assign(points.size(), Vec3(0));
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vec3 &a = points[corners[i]], &b = points[corners[i + 1]], &c = points[corners[i + 2]];
        Vec3 turned = glm::cross(b - a, c - a);  // as long as the triangle is large
        for (std::size_t corner = 0; corner < 3; ++corner) normals[corners[i + corner]] += turned;
    }
    for (Vec3& normal : normals) normal = normalized(normal);
}

}
