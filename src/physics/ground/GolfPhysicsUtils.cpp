/*
 * Answers what lies around a point by casting rays or overlapping spheres in the physics scene of
 * the current world, and does the geometry that goes with it. Ground queries get their scene from
 * currentScene and choose what to meet by a mask from GolfGameLayers. A hit leads to its collider,
 * from there to the collider's material, and the first word of the material's name gives the
 * terrain type. The only state kept between calls is the table of those words.
 */
#include "physics/ground/GolfPhysicsUtils.h"

#include <bit>
#include <mutex>

#include "core/text/NumberExtensions.h"
#include "engine/math/Functions.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/GolfGameLayers.h"

namespace Game {

namespace {

// Maps the first word of a material's name to its terrain type. It starts with the names of the
// enum and grows with each unknown word, so even a lookup may write and has to hold the mutex.
struct TerrainNames {
    std::mutex mutex;
    std::unordered_map<std::string, TerrainType> types;

    TerrainNames() {
        for (auto& entry : enumTable<TerrainType>()) types.emplace(entry.name, TerrainType(entry.value));
    }
};

// Queries take the scene from here rather than from the world, so that refresh has run before they
// cast.
PhysicsScene& currentScene() {
    auto& scene = World::current().part<PhysicsScene>();
    scene.refresh();
    return scene;
}

float within01(float value) { return glm::clamp(value, 0.0f, 1.0f); }

}

TerrainType GolfPhysicsUtils::GetTerrainType(std::string_view name, TerrainType defaultValue) {
    static TerrainNames known;
    // Leaves before the table is touched, so an empty name never fixes a default for later
    // callers.
    if (name.empty()) return defaultValue;
    std::lock_guard lock(known.mutex);
    // The name is cut at its first space: "Tee Box" is looked up as "Tee", and a name without a
    // space is taken whole. emplace leaves an existing entry alone and returns it, so defaultValue
    // is stored only for a new word.
    return known.types.emplace(std::string(name.substr(0, name.find(' '))), defaultValue).first->second;
}

TerrainType GolfPhysicsUtils::GetTerrainType(const ColliderHit& hit, TerrainType defaultValue) {
    auto* material = getSafePhysicsMaterial(hit.collider);
    // The caller's default counts only where there is no material. A material with an unknown
    // first word is asked for with Tee instead.
    return material ? GetTerrainType(material->name, TerrainType::Tee) : defaultValue;
}

TerrainType GolfPhysicsUtils::GetTerrainBelowPosition(const Vec3& position) {
    ColliderHit hit;
    // Starts 500 feet higher so that ground above the position is found too. The first surface
    // from the top wins, which may be one that hangs over the position.
    currentScene().rayCast(position + up * 500.0f, -up, INFINITY, GolfGameLayers::terrain(), hit);
    return GetTerrainType(hit, TerrainType::Tee);
}

bool GolfPhysicsUtils::GetTerrainHeight(const Vec3& position, float& height) {
    ColliderHit hit;
    // Set before the cast, so that a miss returns false with the position's own height.
    height = position.y;
    if (!currentScene().rayCast(position, -up, INFINITY, GolfGameLayers::terrain(), hit)) return false;
    height = hit.point.y;
    return true;
}

float GolfPhysicsUtils::GetBallHeightAboveGround(const Vec3& position) {
    auto& scene = currentScene();
    // The first direction that hits decides, not the nearest surface, so the order matters: down,
    // then up, then the sides. Ground 2 feet overhead with none below gives -2.
    for (auto& direction : {-up, up, forward, -right, right, -forward}) {
        ColliderHit hit;
        if (scene.rayCast(position, direction, INFINITY, GolfGameLayers::terrain(), hit))
            return direction == up ? -hit.distance : hit.distance;
    }
    return 0;
}

bool GolfPhysicsUtils::isInTheCup(const Vec3& position) {
    ColliderHit hit;
    // Only the nearest collider within 100 feet counts. The mask also holds the flag and trunks,
    // so one of those in between makes the answer false. The word may stand anywhere in the name.
    return currentScene().rayCast(position, -up, 100, GolfGameLayers::ballRayCast(), hit) &&
           getSafePhysicsMaterialName(hit.collider).find("CupBottom") != std::string_view::npos;
}

// The view points into the material's name, so it must not outlive the material.
std::string_view GolfPhysicsUtils::getSafePhysicsMaterialName(const Collider* collider) {
    auto* material = getSafePhysicsMaterial(collider);
    return material ? std::string_view(material->name) : std::string_view();
}

// The sphere touches the mesh first where it was hit, so a ray from its centre finds that very point: no need to cast
// one.
Vec3 GolfPhysicsUtils::GetSphereCastHitSurfaceNormal(const ColliderHit& hit) { return GetMeshColliderNormal(hit); }

Vec3 GolfPhysicsUtils::GetMeshColliderNormal(const ColliderHit& hit) {
    auto* mesh = hit.collider ? hit.collider->mesh() : nullptr;
    // Without a mesh or a triangle index there is nothing to interpolate, and the normal of the
    // hit itself is used.
    return mesh && hit.triangle >= 0 ? mesh->smoothNormal(hit.triangle, hit.point) : hit.normal;
}

Vec3 GolfPhysicsUtils::RepairHitSurfaceNormal(ColliderHit& hit, LayerMask layerMask) {
    auto* mesh = hit.collider ? hit.collider->mesh() : nullptr;
    if (mesh && hit.triangle >= 0) return mesh->faceNormal(hit.triangle);
    // Starts 0.01 in front of the surface and ends 0.001 behind it, so that hardly anything but
    // this surface can answer. The result goes into the caller's hit, not just into the returned
    // normal.
    currentScene().rayCast(hit.point + hit.normal * 0.01f, -hit.normal, 0.011f, layerMask, hit);
    return hit.normal;
}

bool GolfPhysicsUtils::AlmostEqual2sComplement(float a, float b, int maxDeltaBits) {
    auto ordered = [](float value) {
        std::int64_t bits = std::bit_cast<std::int32_t>(value);
        // Negative floats grow in magnitude as their bits count up, so they are mirrored to put
        // all floats on one rising scale. -0.0 becomes 0, the same as +0.0, and the smallest
        // negative float becomes -1. 64 bits keep the difference of the two from overflowing.
        return bits < 0 ? std::int64_t(std::numeric_limits<std::int32_t>::min()) - bits : bits;
    };
    return std::abs(ordered(a) - ordered(b)) <= std::int64_t(1) << maxDeltaBits;
}

Vec3 GolfPhysicsUtils::RangeImpulse(float theta, float grav, const Vec3& originToTarget) {
    Vec3 flat(originToTarget.x, 0, originToTarget.z);
    float distance = glm::length(flat), height = originToTarget.y;
    float sine = engine::sine(theta), cosine = engine::cosine(theta);
    // Solves the drag-free parabola for its speed. At 45 degrees, with gravity 32 and a level
    // target 100 away, it gives about 56.6. The target must lie below the line of launch, distance
    // * sine > height * cosine, or there is no finite speed.
    float speed = distance * std::sqrt(std::abs(grav) / cosine) / std::sqrt(2 * (distance * sine - height * cosine));
    Vec3 direction = normalized(flat);
    // The angle is turned into degrees for rotation; the axis is level and at right angles to the
    // shot.
    return rotation(theta * 57.29578f, glm::cross(direction, up)) * direction * speed;
}

Vec3 GolfPhysicsUtils::RotateInXZBySignedAngle(const Vec3& v, float angle) {
    float cosine = engine::cosine(angle), sine = engine::sine(angle);
    return {v.x * cosine - v.z * sine, v.y, v.x * sine + v.z * cosine};
}

float GolfPhysicsUtils::SignedAngle(const Vec3& a, const Vec3& b) {
    // The sign comes from the y part of the cross product a x b: from +z to +x is +90.
    // RotateInXZBySignedAngle turns the other way for a positive angle, and takes radians, so
    // negate and convert before passing this on.
    return a.z * b.x - a.x * b.z >= 0 ? angleBetween(a, b) : -angleBetween(a, b);
}

float GolfPhysicsUtils::BiLerp(float f00, float f01, float f10, float f11, float x, float y) {
    // The first digit of a corner's name belongs to x, the second to y: f10 is the value at x = 1,
    // y = 0. Weights outside 0 to 1 give the value at the edge.
    return lerp(lerp(f00, f01, within01(y)), lerp(f10, f11, within01(y)), within01(x));
}

float GolfPhysicsUtils::TriLerp(float f000, float f001, float f010, float f011, float f100, float f101, float f110,
                                float f111, float x, float y, float z) {
    // Blends the faces at x = 0 and x = 1. BiLerp clamps y and z itself, so only x is clamped
    // here.
    return lerp(BiLerp(f000, f001, f010, f011, y, z), BiLerp(f100, f101, f110, f111, y, z), within01(x));
}

std::optional<std::vector<Vec3>> GolfPhysicsUtils::FindSegmentCircleIntersetions2D(const Vec3& point1,
                                                                                   const Vec3& point2,
                                                                                   const Vec3& center, float radius) {
    float dx = point2.x - point1.x, dz = point2.z - point1.z, fx = point1.x - center.x, fz = point1.z - center.z;
    // Puts point1 + t * (point2 - point1) into the circle's equation, a quadratic in t. From x = 0
    // to 10 with the centre at 5 and radius 3, t is 0.8 and 0.2, so the points are at 8 and 2, the
    // farther one first.
    float a = dx * dx + dz * dz, b = 2 * (dx * fx + dz * fz), c = fx * fx + fz * fz - radius * radius;
    float depth = b * b - 4 * a * c;
    if (a <= 1e-5f || depth < 0) return std::nullopt;
    std::vector<Vec3> points;
    auto add = [&](float t) {
        // Only t from 0 to 1 lies on the segment. When the line crosses the circle beyond both
        // ends, the result is an empty list, not nullopt. The points have height 0.
        if (t >= 0 && t <= 1) points.push_back({point1.x + t * dx, 0, point1.z + t * dz});
    };
    add((-b + std::sqrt(depth)) / (2 * a));
    // A line that just touches has one root, which must not be added twice.
    if (depth > 0) add((-b - std::sqrt(depth)) / (2 * a));
    return points;
}

std::string GolfPhysicsUtils::vec3Str(const Vec3& v) {
    return "(" + toCulturalInvariantString(v.x) + ", " + toCulturalInvariantString(v.y) + ", " +
           toCulturalInvariantString(v.z) + ")";
}

std::string GolfPhysicsUtils::getDebugInfo(const Vec3& position, float radius) {
    bool holeExists = bool(World::current().part<CurrentHole>().hole);
    return "HoleExists: " + std::string(holeExists ? "True" : "False") + ", Position: " + vec3Str(position) +
           " and radius: " + numberText(radius) + " and collision info: " +
           getCollidersInfo(currentScene().overlapping(position, radius, GolfGameLayers::ballRayCast()));
}

std::string GolfPhysicsUtils::getCollidersInfo(const std::vector<const Collider*>& colliders) {
    if (colliders.empty()) return "is not overlapping with anything";
    std::string text = "Collided With: ";
    for (auto* collider : colliders) {
        // An owner that is no Component has no node to ask, so the text shows position 0 and scale
        // 1 for it.
        auto* component = dynamic_cast<Component*>(collider->owner.get());
        text += collider->name + " + Position: " + vec3Str(component ? component->node().position() : Vec3(0)) + ", ";
        if (auto* mesh = collider->mesh())
            text += std::string("is a mesh collider and Convex: ") + (mesh->isConvex() ? "True" : "False");
        else
            text += "is not mesh collider";
        text += ",  localScale: " + vec3Str(component ? component->node().localScale() : Vec3(1));
    }
    return text;
}

int GolfPhysicsUtils::getNumCollisions(const Vec3& position, float radius, LayerMask layerMask) {
    std::size_t count = currentScene().overlapping(position, radius, layerMask).size();
    return count > 1024 ? -1 : int(count);
}

}
