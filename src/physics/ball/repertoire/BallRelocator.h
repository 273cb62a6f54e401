#pragma once
#include <optional>
#include <vector>

#include "engine/physics/PhysicsScene.h"
#include "physics/ball/repertoire/Quadtree.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

// Finds a safe place for a ball near another: off obstacles and hazards, in bounds, on level ground. Points on the
// ground are the (x, z) of the world. Feet.
class BallRelocator {
public:
    // Obstacles are the active nodes on these layers. Without a boundary manager there are no safe places beside them.
    BallRelocator(World& world, BoundaryManager* boundaries, LayerMask avoidableObjectsLayers,
                  LayerMask terrainRaycastLayers);

    LayerMask AvoidableObjectsLayers, TerrainRaycastLayers;
    float AvoidanceDistance = 8;
    float RelocationPointRejectionDistance = 2;  // between two safe places
    float TerrainHeightDifferenceLimit = 1.5f;
    unsigned TerrainRadialScanSteps = 8;
    float TerrainScanRadius = 3;
    std::vector<float> JumpBackDistances{3, 15};  // towards the last launch, while the ball's own place is not level
    std::vector<Vec2> AvoidancePoints, RelocationPoints;

    void CalculateInitialState();  // again when the hole changes
    // The ball's place when it is fine, another one, or none. The caller finds the ground there: the height is 0.
    std::optional<Vec3> QueryRelocationPoint(const Vec3& ballPosition, const Vec3& lastLaunchPosition) const;
    std::optional<Vec2> QueryRelocationPoint(const Vec2& ballPosition, const Vec2& lastLaunchPosition) const;

    bool IsOnUnevenTerrain(const Vec2& point) const;
    // Looks at a ring of places. The ring's centre lies beside the point by its radius.
    static bool IsOnUnevenTerrain(PhysicsScene& scene, const Vec2& point, unsigned steps, float radius,
                                  float difference, LayerMask layerMask);

    // Points at the very same place do not count.
    static std::vector<Vec2> FindPointsInRange(const Vec2& point, float range, const std::vector<Vec2>& points);
    static std::vector<Vec2> FindPointsInRange(const Vec2& point, float range, const Quadtree& points);
    static bool IsNearPoints(const Vec2& point, float range, const std::vector<Vec2>& points);
    static bool IsNearPoints(const Vec2& point, float range, const Quadtree& points);
    static std::optional<Vec2> FindNearestPoint(const Vec2& point, const std::vector<Vec2>& points);
    static std::optional<Vec2> FindNearestPoint(const Vec2& point, const Quadtree& points);

    static bool IsInHazard(const Vec2& point, const std::vector<Ref<Boundary>>& hazards);
    static bool IsNearOrInHazard(const Vec2& point, float range, const std::vector<Ref<Boundary>>& hazards);

    static Vec2 PerpendicularDirection(const Vec2& pointA, const Vec2& pointB);  // not of length 1
    static std::array<Vec2, 2> PerpendicularPoints(const Vec2& pointA, const Vec2& pointB, float distance);
    // From A on, a point each step; B only when the steps meet it.
    static std::vector<Vec2> ResampleLineSegment(const Vec2& a, const Vec2& b, float stepSize);
    static std::vector<Vec2> ResampleCurve(const std::vector<Vec2>& verts, float stepSize);  // closed
    static Vec2 ToVector2(const Vec3& vector) { return {vector.x, vector.z}; }
    static Vec3 ToVector3(const Vec2& vector) { return {vector.x, 0, vector.y}; }

    void DrawAvoidanceData(DebugShapes& shapes) const;
    void DrawRelocationData(DebugShapes& shapes) const;
    void DrawRelocNearest(DebugShapes& shapes, const Vec2& point) const;

private:
    void CalculateAvoidancePoints();
    void CalculateRelocationPoints();
    bool isSafe(const Vec2& point) const;

    World& world;
    Ref<BoundaryManager> boundaries;
};

}
