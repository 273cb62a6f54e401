#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/physics/PhysicsScene.h"
#include "models/PhysicsTuningData.h"
#include "physics/ground/Cup.h"

namespace Game {

// Units, ground queries in the current world, and small geometry that physics, aim and effects share.
struct GolfPhysicsUtils {
    static constexpr float MPH_TO_FPS = 1.466667f, FPS_TO_MPH = 0.681818f;
    static constexpr float FEET_TO_YARDS = 1.0f / 3, YARDS_TO_FEET = 3;
    static constexpr float ONE_INCH = 1.0f / 12, FOOT_TO_INCH = 12;
    static constexpr float CUP_DIAMETER = 2 * Cup::radius;
    static constexpr float ONE_TENTH_OF_A_FOOT = 0.1f;
    static constexpr float BALL_HEIGHT_ERROR_OFFSET = 0.005f;
    static constexpr float RPM_TO_OMEGA = 0.10471976f, OMEGA_TO_RMP = 9.549296f;  // turns a minute, radians a second
    // Feet that a sweep starts higher, off the ground it rests on.
    static constexpr float PHYSX_SHPERECAST_OFFSET = 0.1f;

    // --- what lies where. A material's name begins with the name of its terrain type. When its first word names no
    // type, the default of the first caller who asked for that word stays in force for the whole process.
    static TerrainType GetTerrainType(std::string_view physicMaterialName, TerrainType defaultValue);
    static TerrainType GetTerrainType(const ColliderHit& hit, TerrainType defaultValue);
    static TerrainType GetTerrainBelowPosition(const Vec3& position);  // Tee where nothing is
    static bool GetTerrainHeight(const Vec3& position, float& height);
    // Below 0 when the ball lies under the ground; the distance to a wall where there is no ground; 0 where nothing is.
    static float GetBallHeightAboveGround(const Vec3& ballPosition);
    static bool isInTheCup(const Vec3& position);
    static const PhysicMaterial* getSafePhysicsMaterial(const Collider* collider) {
        return collider ? collider->material : nullptr;
    }
    static std::string_view getSafePhysicsMaterialName(const Collider* collider);  // empty without a material

    // --- normals. The smooth normal of a mesh where the sphere touches it; of other colliders, the hit's own.
    static Vec3 GetSphereCastHitSurfaceNormal(const ColliderHit& hit);
    static Vec3 GetMeshColliderNormal(const ColliderHit& hit);
    // The flat normal of the triangle that was hit; other colliders are asked again from close by.
    static Vec3 RepairHitSurfaceNormal(ColliderHit& hit, LayerMask layerMask);

    // --- numbers and vectors
    static constexpr float RPMToOmega(float rpm) { return rpm * RPM_TO_OMEGA; }
    static constexpr float OmegaToRPM(float angularVel) { return angularVel * OMEGA_TO_RMP; }
    static constexpr float MapRange(float srcVal, float srcMin, float srcMax, float targetMin, float targetMax) {
        return (srcVal - srcMin) * (targetMax - targetMin) / (srcMax - srcMin) + targetMin;  // not clamped
    }
    // At most 2^maxDeltaBits floats lie between them.
    static bool AlmostEqual2sComplement(float a, float b, int maxDeltaBits);
    // The launch velocity that reaches the target without air, at an elevation in radians.
    static Vec3 RangeImpulse(float theta, float grav, const Vec3& originToTarget);
    static Vec3 Tangent(const Vec3& direction, const Vec3& normal) {
        return glm::cross(glm::cross(direction, normal), normal);
    }
    static Vec3 Project(const Vec3& vector, const Vec3& onto_normal) {
        return onto_normal * glm::dot(vector, onto_normal);
    }
    static Vec3 RotateInXZBySignedAngle(const Vec3& vector, float angleInRadians);  // to the left, seen from above
    static float SignedAngle(const Vec3& a, const Vec3& b);                         // degrees
    static float BiLerp(float f00, float f01, float f10, float f11, float lerpx, float lerpy);
    static float TriLerp(float f000, float f001, float f010, float f011, float f100, float f101, float f110, float f111,
                         float lerpx, float lerpy, float lerpz);
    // Where the segment crosses the circle, seen from above. None when its whole line misses the circle, and for an
    // upright segment.
    static std::optional<std::vector<Vec3>> FindSegmentCircleIntersetions2D(const Vec3& point1, const Vec3& point2,
                                                                            const Vec3& center, float radius);

    // --- for logs
    static std::string vec3Str(const Vec3& v);
    static std::string getDebugInfo(const Vec3& position, float radius);
    static std::string getCollidersInfo(const std::vector<const Collider*>& colliders);

    // Colliders that a sphere touches; -1 for more than 1024.
    static int getNumCollisions(const Vec3& position, float radius, LayerMask layerMask);
};

}
